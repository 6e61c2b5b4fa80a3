#ifdef FRAGMENT
uniform sampler2D _Luma, _BlueDifference, _RedDifference;
uniform vec4 _Matrix[3];

// Video comes as one bright and two half-sized colour planes, top row first.
void main() {
    vec2 point = vec2(TexturePoint.x, 1.0 - TexturePoint.y);
    vec4 planes = vec4(texture(_Luma, point).r, texture(_BlueDifference, point).r, texture(_RedDifference, point).r, 1.0);
    Pixel = vec4(dot(_Matrix[0], planes), dot(_Matrix[1], planes), dot(_Matrix[2], planes), 1.0);
}
#endif
