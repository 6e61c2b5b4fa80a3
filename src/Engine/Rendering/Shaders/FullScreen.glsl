#ifdef VERTEX
out vec2 TexturePoint;

void main() {
    TexturePoint = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(TexturePoint * 2.0 - 1.0, 1.0, 1.0);
}
#else
in vec2 TexturePoint;
uniform sampler2D _MainTex;
uniform vec4 _MainTex_ST;
out vec4 Pixel;
vec2 SourcePoint() { return TexturePoint * _MainTex_ST.xy + _MainTex_ST.zw; }
#endif
