#ifdef FRAGMENT
uniform vec4 Screen;    // centre and half size in window pixels
uniform vec4 Shape;     // corner radius, width of the rim, softness of the shadow, 1 to leave the surroundings alone
uniform vec4 Rim, Desk, DeskCorner, WindowSize;

float Outside(vec2 p, vec2 halfSize, float radius) {
    vec2 q = abs(p) - halfSize + radius;
    return length(max(q, 0.0)) + min(max(q.x, q.y), 0.0) - radius;
}

// A dark rim round the screen, its shadow on a warm desk, and nothing over the screen itself.
void main() {
    vec2 p = gl_FragCoord.xy - Screen.xy;
    float glass = Outside(p, Screen.zw, Shape.x);
    float body = glass - Shape.y;
    float shade = 0.13 * exp(-pow(max(Outside(p + vec2(0.0, Shape.z * 0.22), Screen.zw, Shape.x) - Shape.y, 0.0) / Shape.z, 2.0) * 2.5);
    vec3 desk = mix(Desk.rgb, DeskCorner.rgb, clamp(length(p) / length(WindowSize.xy), 0.0, 1.0));
    // A little noise keeps the slow change of colours from showing steps.
    desk += (fract(sin(dot(gl_FragCoord.xy, vec2(12.9898, 78.233))) * 43758.5453) - 0.5) / 255.0;
    vec4 behind = Shape.w > 0.5 ? vec4(0.0, 0.0, 0.0, shade) : vec4(desk * (1.0 - shade), 1.0);
    // A thin bright line where the rim catches the light.
    float edge = 0.10 * smoothstep(1.6, 0.2, abs(body + 1.2));
    vec4 rim = vec4(Rim.rgb + edge, 1.0);
    vec4 colour = mix(rim, behind, clamp(body + 0.5, 0.0, 1.0));
    Pixel = colour * clamp(glass + 0.5, 0.0, 1.0);
}
#endif
