#ifdef FRAGMENT
uniform vec4 _Direction;

// Nine weights of a bell curve in five smoothed samples.
void main() {
    vec2 point = SourcePoint(), pixel = _Direction.xy / vec2(textureSize(_MainTex, 0));
    vec2 near = pixel * 1.384615, far = pixel * 3.230769;
    Pixel = texture(_MainTex, point) * 0.227027
        + (texture(_MainTex, point + near) + texture(_MainTex, point - near)) * 0.316216
        + (texture(_MainTex, point + far) + texture(_MainTex, point - far)) * 0.070270;
}
#endif
