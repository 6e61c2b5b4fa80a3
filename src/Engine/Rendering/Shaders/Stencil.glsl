#ifdef VERTEX
out vec4 Surface;
out vec2 TexturePoint;
uniform vec4 _TintColorValue, _MainTex_ST;
uniform float _TintColor;

void main() {
    Surface = Colour * _TintColorValue * vec4(1.0, 1.0, 1.0, _TintColor);
    TexturePoint = Uv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = Place(Model() * vec4(Position, 1.0));
}
#else
in vec4 Surface;
in vec2 TexturePoint;
uniform sampler2D _MainTex;
uniform float _AlphaClip, _Cutoff;
out vec4 Pixel;

void main() {
    vec4 surface = Surface * texture(_MainTex, TexturePoint);
    if (_AlphaClip > 0.5 && surface.a < _Cutoff) discard;
    Pixel = surface;
}
#endif
