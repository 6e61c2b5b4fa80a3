#ifdef VERTEX
out vec3 ShadowPlace;

void main() {
    mat4 model = Model();
    vec4 world = model * vec4(Position, 1.0);
    ShadowPlace = (ShadowMatrix * vec4(world.xyz + TurnNormal(model, Normal) * Time.w, 1.0)).xyz;
    gl_Position = Place(world);
}
#else
in vec3 ShadowPlace;
uniform vec4 _Color;
out vec4 Pixel;

void main() {
#ifdef SHADOWS
    Pixel = vec4(_Color.rgb, _Color.a * (1.0 - Sunlight(ShadowPlace)));
#else
    discard;
#endif
}
#endif
