#ifdef FRAGMENT
uniform mat4 _DisplayTransform;
uniform sampler2D _EnvironmentDepth;    // metres
uniform sampler2D _PeopleDepth;         // metres, 0 where nobody stands
uniform vec4 _DepthRange;               // near and far clip plane
uniform float ca_brightness, ca_contrast, ca_saturation, ca_blend_amount, ca_bypass_all;
uniform int ca_blend;
uniform vec4 ca_tint_color;

vec3 Blended(vec3 below, vec3 above) {
    if (ca_blend == 1) return below * above;
    if (ca_blend == 2) return 1.0 - (1.0 - below) * (1.0 - above);
    if (ca_blend == 3) return mix(2.0 * below * above, 1.0 - 2.0 * (1.0 - below) * (1.0 - above), step(0.5, below));
    return above;
}

vec3 Graded(vec3 colour) {
    // Bright places keep their drawing: nothing is pushed beyond white.
    float light = ca_brightness / 50.0;
    colour = light > 1.0 ? 1.0 - pow(1.0 - colour, vec3(light)) : colour * light;
    colour = (colour - 0.5) * (ca_contrast / 50.0) + 0.5;
    colour = clamp(mix(vec3(dot(colour, vec3(0.2126, 0.7152, 0.0722))), colour, ca_saturation / 50.0), 0.0, 1.0);
    return mix(colour, Blended(colour, ca_tint_color.rgb), ca_blend_amount / 100.0);
}

void main() {
    vec2 point = (_DisplayTransform * vec4(TexturePoint, 0.0, 1.0)).xy;
    vec3 colour = texture(_MainTex, point).rgb;
#ifdef GRADED
    if (ca_bypass_all < 0.5) colour = Graded(colour);
#endif
    Pixel = vec4(colour, 1.0);
#if defined(ENVIRONMENT_DEPTH) || defined(PEOPLE_DEPTH)
    float metres = _DepthRange.y;
#ifdef ENVIRONMENT_DEPTH
    metres = texture(_EnvironmentDepth, point).r;
#endif
#ifdef PEOPLE_DEPTH
    float person = texture(_PeopleDepth, point).r;
    if (person > 0.0) metres = min(metres, person);
#endif
    float near = _DepthRange.x, far = _DepthRange.y;
    gl_FragDepth = metres <= near ? 1.0 : clamp(far * (metres - near) / (metres * (far - near)), 0.0, 1.0);
#endif
}
#endif
