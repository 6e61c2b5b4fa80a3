#ifdef FRAGMENT
// Drawing on nothing leaves colours already multiplied by their opacity; files and pickers want them plain, on white.
void main() {
    vec4 colour = texture(_MainTex, SourcePoint());
    Pixel = vec4(colour.a > 0.0 ? min(colour.rgb / colour.a, 1.0) : vec3(1.0), colour.a);
}
#endif
