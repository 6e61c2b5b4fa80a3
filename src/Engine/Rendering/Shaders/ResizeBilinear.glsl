#ifdef FRAGMENT
// Shrinking takes the mean of four smoothed samples, so that thin lines don't vanish.
void main() {
    vec2 point = SourcePoint(), step = 0.25 * vec2(dFdx(point.x), dFdy(point.y));
    Pixel = 0.25 * (texture(_MainTex, point + step) + texture(_MainTex, point - step)
        + texture(_MainTex, point + vec2(step.x, -step.y)) + texture(_MainTex, point + vec2(-step.x, step.y)));
}
#endif
