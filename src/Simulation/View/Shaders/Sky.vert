uniform mat4 back;                        // clip space to directions
out vec3 towards;
void main() {
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    vec4 far = back * vec4(corner, 1.0, 1.0);
    towards = far.xyz / far.w;
    gl_Position = vec4(corner, 1.0, 1.0);
}
