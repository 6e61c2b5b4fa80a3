#ifdef VERTEX
out vec3 ShadowPlace;

void main() {
    vec4 world = Model() * vec4(Position, 1.0);
    ShadowPlace = (ShadowMatrix * world).xyz;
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
