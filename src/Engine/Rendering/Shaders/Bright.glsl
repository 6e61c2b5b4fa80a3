#ifdef FRAGMENT
uniform vec4 Threshold;
void main() {
    vec3 colour = texture(_MainTex, SourcePoint()).rgb;
    Pixel = vec4(max(colour - Threshold.x, 0.0) / max(1.0 - Threshold.x, 0.001), 1.0);
}
#endif
