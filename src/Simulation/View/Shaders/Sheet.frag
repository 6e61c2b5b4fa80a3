in vec2 where;
uniform sampler2D paper;
uniform vec3 light;
layout(location = 0) out vec4 pixel;
layout(location = 1) out float metres;
void main() {
    vec3 ink = texture(paper, where).rgb;
    pixel = vec4(min(ink * light, 1.0), 1.0);
    metres = 1.0 / gl_FragCoord.w + 0.03;
}
