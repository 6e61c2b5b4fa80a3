#ifdef VERTEX
out vec4 Surface;
out vec2 TexturePoint;
uniform vec4 _Color, _MainTex_ST;
uniform float _alpha;

void main() {
    Surface = Colour * _Color * vec4(1.0, 1.0, 1.0, _alpha);
    TexturePoint = Uv * _MainTex_ST.xy + _MainTex_ST.zw;
    // A dome lies behind everything else.
    gl_Position = Place(Model() * vec4(Position, 1.0));
    gl_Position.z = gl_Position.w * 0.99999;
}
#else
in vec4 Surface;
in vec2 TexturePoint;
uniform sampler2D _MainTex;
out vec4 Pixel;
void main() { Pixel = Surface * texture(_MainTex, TexturePoint); }
#endif
