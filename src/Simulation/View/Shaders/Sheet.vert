layout(location = 0) in vec3 position;
layout(location = 1) in vec2 at;
uniform mat4 view;
out vec2 where;
void main() {
    where = at;
    gl_Position = view * vec4(position, 1.0);
}
