#ifdef VERTEX
out vec4 Surface;
out vec2 TexturePoint;
uniform vec4 _Color, _MainTex_ST;
#ifdef TINTED
uniform vec4 _TintColor;
#endif

void main() {
    Surface = Paint() * _Color;
#ifdef TINTED
    Surface *= _TintColor;
#endif
    TexturePoint = Part(Uv) * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = Place(Model() * vec4(Position, 1.0));
}
#else
in vec4 Surface;
in vec2 TexturePoint;
#ifdef TEXTURED
uniform sampler2D _MainTex;
#endif
#ifdef _ALPHATEST_ON
uniform float _Cutoff;
#endif
#ifdef _EMISSION
uniform vec4 _EmissionColor;
#endif
out vec4 Pixel;

void main() {
    vec4 surface = Surface;
#ifdef TEXTURED
    surface *= texture(_MainTex, TexturePoint);
#endif
#ifdef _ALPHATEST_ON
    if (surface.a < _Cutoff) discard;
#endif
#ifdef _EMISSION
    surface.rgb += _EmissionColor.rgb;
#endif
#ifdef TINTED
    // The back of a picture lies in its own shade.
    if (!gl_FrontFacing) surface.rgb *= 0.72;
#endif
    surface.a *= Coverage();
    Pixel = surface;
}
#endif
