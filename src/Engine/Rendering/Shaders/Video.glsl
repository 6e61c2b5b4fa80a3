#ifdef VERTEX
out vec4 Surface;
out vec2 TexturePoint;
uniform vec4 _Color, _TintColor, _MainTex_ST;

void main() {
    Surface = Paint() * _Color * _TintColor;
    TexturePoint = Part(Uv) * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = Place(Model() * vec4(Position, 1.0));
}
#else
in vec4 Surface;
in vec2 TexturePoint;
uniform sampler2D _MainTex;
uniform vec4 _BackColor;
out vec4 Pixel;

void main() {
    vec2 point = TexturePoint;
#ifdef STEREO_LEFT_RIGHT
    // One eye is enough for a flat screen: the left one.
    point.x *= 0.5;
#endif
#ifdef ALPHA_PACKED
    // The colours lie in the left half, their opacity in the right; half a pixel keeps the halves apart.
    float edge = 0.5 / float(textureSize(_MainTex, 0).x);
    point.x = clamp(point.x * 0.5, edge, 0.5 - edge);
    vec4 picture = vec4(texture(_MainTex, point).rgb, texture(_MainTex, point + vec2(0.5, 0.0)).r);
#else
    vec4 picture = texture(_MainTex, point);
#endif
    // From behind the picture shines through a ground of its own, turned round and a little darker.
    if (!gl_FrontFacing) picture *= vec4(_BackColor.rgb * 0.7, _BackColor.a);
    picture *= Surface;
    picture.a *= Coverage();
    Pixel = picture;
}
#endif
