#ifdef VERTEX
out vec4 Ink;
out vec2 TexturePoint;

void main() {
    Ink = Paint();
    TexturePoint = Part(Uv);
    gl_Position = Place(Model() * vec4(Position, 1.0));
}
#else
in vec4 Ink;
in vec2 TexturePoint;
uniform sampler2D _MainTex;     // red: letters, green: letters with their outline
uniform vec4 _FaceColor, _OutlineColor;
out vec4 Pixel;

void main() {
    vec2 cover = texture(_MainTex, TexturePoint).rg;
    vec4 face = _FaceColor * Ink;
    float line = cover.g * _OutlineColor.a * Ink.a, letter = cover.r * face.a;
    float all = letter + line * (1.0 - letter);
    vec3 colour = (face.rgb * letter + _OutlineColor.rgb * line * (1.0 - letter)) / max(all, 0.001);
    Pixel = vec4(colour, all * Coverage());
}
#endif
