#ifdef FRAGMENT
uniform sampler2D Luma, BlueDifference, RedDifference;
uniform vec4 Rows[3];

// Video comes as one bright and two half-sized colour planes, top row first.
void main() {
    vec2 point = vec2(TexturePoint.x, 1.0 - TexturePoint.y);
    vec4 planes = vec4(texture(Luma, point).r, texture(BlueDifference, point).r, texture(RedDifference, point).r, 1.0);
    Pixel = vec4(dot(Rows[0], planes), dot(Rows[1], planes), dot(Rows[2], planes), 1.0);
}
#endif
