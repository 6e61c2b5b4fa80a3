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

// A part of the picture, half as wide and high as all of it. It opens from the middle; at 1.5 the corners are there, too.
void main() {
    float distance = length(TexturePoint - 0.5) * 2.0, soft = fwidth(distance);
    vec4 picture = texture(_Tex, _Offset.xy + TexturePoint * 0.5);
    Pixel = Surface * vec4(picture.rgb, picture.a * (1.0 - smoothstep(_Radius - soft, _Radius, distance)));
}
#endif
