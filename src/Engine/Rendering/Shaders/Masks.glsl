// Cuts a layer by the rounded rectangles it lies in. Each has three rows: canvas to mask space, half size, radii.
#if defined(UI) && MASKS > 0
in vec2 CanvasPoint;
uniform vec4 Masks[4 * MASKS];

float Coverage() {
    float coverage = 1.0;
    for (int i = 0; i < MASKS; i++) {
        vec4 x = Masks[4 * i], y = Masks[4 * i + 1], size = Masks[4 * i + 2], radii = Masks[4 * i + 3];
        vec2 p = vec2(dot(x.xyz, vec3(CanvasPoint, 1.0)), dot(y.xyz, vec3(CanvasPoint, 1.0)));
        float r = p.x < 0.0 ? (p.y < 0.0 ? radii.x : radii.y) : (p.y < 0.0 ? radii.w : radii.z);
        vec2 q = abs(p) - size.xy + r;
        float distance = min(max(q.x, q.y), 0.0) + length(max(q, 0.0)) - r;
        coverage *= clamp(0.5 - distance / max(fwidth(distance), 0.00001), 0.0, 1.0);
    }
    return coverage;
}
#else
float Coverage() { return 1.0; }
#endif
