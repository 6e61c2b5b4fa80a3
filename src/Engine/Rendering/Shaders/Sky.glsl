#ifdef FRAGMENT
uniform mat4 FromClip;      // clip space to a direction in the world
uniform vec4 Above, Horizon;

void main() {
    vec4 far = FromClip * vec4(TexturePoint * 2.0 - 1.0, 1.0, 1.0);
    float height = normalize(far.xyz / far.w).y;
    Pixel = vec4(mix(Horizon.rgb, Above.rgb, 1.0 - exp(-3.5 * max(height, 0.0))), 1.0);
}
#endif
