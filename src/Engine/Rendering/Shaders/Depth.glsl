#ifdef VERTEX
out vec2 TexturePoint;
void main() {
    TexturePoint = Uv;
    gl_Position = ViewProjection * Model() * vec4(Position, 1.0);
}
#else
in vec2 TexturePoint;
out vec4 Pixel;     // for those who want the shape rather than the distance
#ifdef _ALPHATEST_ON
uniform sampler2D _MainTex;
uniform float _Cutoff;
#endif
void main() {
#ifdef _ALPHATEST_ON
#ifdef ALPHA_PACKED
    float there = texture(_MainTex, TexturePoint * vec2(0.5, 1.0) + vec2(0.5, 0.0)).r;
#else
    float there = texture(_MainTex, TexturePoint).a;
#endif
    if (there < _Cutoff) discard;
#endif
    Pixel = vec4(1.0);
}
#endif
