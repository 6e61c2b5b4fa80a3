#ifdef VERTEX
out vec4 Surface;
out vec2 TexturePoint;
uniform vec4 _Color;

void main() {
    Surface = Colour * _Color;
    TexturePoint = Uv;
    gl_Position = Place(Model() * vec4(Position, 1.0));
}
#else
in vec4 Surface;
in vec2 TexturePoint;
uniform sampler2D _Tex;
uniform vec4 _Offset;
uniform float _Radius;
out vec4 Pixel;

// A round piece of the picture, cut out around its offset.
void main() {
    vec2 fromCentre = TexturePoint - 0.5;
    float distance = length(fromCentre) * 2.0, soft = fwidth(distance);
    vec4 picture = texture(_Tex, _Offset.xy + 0.5 + fromCentre * _Radius);
    Pixel = Surface * vec4(picture.rgb, picture.a * (1.0 - smoothstep(1.0 - soft, 1.0, distance)));
}
#endif
