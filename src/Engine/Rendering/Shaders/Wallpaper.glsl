#ifdef VERTEX
out vec4 Surface;
out vec2 TexturePoint;
uniform vec4 _Color, _MainTex_ST;

void main() {
    mat4 model = Model();
    Surface = Colour * _Color;
    // The pattern keeps its size in metres, however large the wall is.
    TexturePoint = Uv * vec2(length(model[0].xyz), length(model[1].xyz)) * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = Place(model * vec4(Position, 1.0));
}
#else
in vec4 Surface;
in vec2 TexturePoint;
uniform sampler2D _Main;
out vec4 Pixel;
void main() { Pixel = Surface * texture(_Main, fract(TexturePoint)); }
#endif
