#ifdef VERTEX
out vec2 TexturePoint;
out vec4 Ink;

void main() {
    TexturePoint = Part(Uv);
    Ink = Paint();
    gl_Position = Place(Model() * vec4(Position, 1.0));
}
#else
in vec2 TexturePoint;
in vec4 Ink;    // premultiplied
uniform sampler2D _MainTex;
out vec4 Pixel;

void main() {
    vec4 colour = texture(_MainTex, TexturePoint);
#ifdef STRAIGHT
    colour.rgb *= colour.a;
#endif
    Pixel = colour * Ink * Coverage();
}
#endif
