in vec3 towards;
uniform sampler2D sky;
uniform vec3 toSun;
uniform vec3 sunlight;
layout(location = 0) out vec4 pixel;
layout(location = 1) out float metres;
void main() {
    vec3 way = normalize(towards);
    vec2 at = vec2(atan(way.x, way.z) * 0.15915494 + 0.5, max(way.y, 0.004));
    vec3 colour = textureLod(sky, at, 0.0).rgb;
    float near = max(dot(way, toSun), 0.0);
    colour += sunlight * (0.05 * pow(near, 24.0) + 0.9 * smoothstep(0.99965, 0.9998, near));
    pixel = vec4(colour, 1.0);
    metres = 10000.0;
}
