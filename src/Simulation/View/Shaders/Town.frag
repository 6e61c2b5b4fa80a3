in vec3 spot;
in vec3 facing;
in vec3 tint;
in vec3 pattern;
in vec3 inWide;
in vec3 inNear;
flat in int stuff;

uniform vec3 eye;
uniform vec3 toSun;
uniform vec3 sunlight;
uniform vec3 skylight;                    // from above
uniform vec3 groundlight;                 // from below
uniform vec4 haze;                        // colour, and density per metre
uniform float lamps;                      // 0 off to 1 lit
uniform float time;
uniform float perMetre;                   // 1 / side of the openness map
uniform sampler2DArray patterns;
uniform sampler2DArrayShadow shadows;
uniform vec2 layers;                      // of the wide shadows, and of the sharp ones around the eye
uniform sampler2D openness;               // how much sky the ground sees; how much light of lamps
#ifdef SHINY
uniform sampler2D sky;
#endif

layout(location = 0) out vec4 pixel;
layout(location = 1) out float metres;

const int GLASS = 1, LEAVES = 8, LIGHT = 9, WATER = 10;

// Two variants: SHINY for glass, water and lamps, which need more sums; FAST where the processor draws.

#ifdef SHINY
vec3 skyTowards(vec3 way, float blur) {
    vec2 at = vec2(atan(way.x, way.z) * 0.15915494 + 0.5, max(way.y, 0.012));
    vec3 c = textureLod(sky, at, blur).rgb;
    return c * c;
}
#endif

float sunReaching() {
    bool near = max(abs(inNear.x - 0.5), abs(inNear.y - 0.5)) < 0.497;
    vec4 at = near ? vec4(inNear.xy, layers.y, inNear.z) : vec4(inWide.xy, layers.x, inWide.z);
#ifdef FAST
    vec2 half_ = 0.45 / vec2(textureSize(shadows, 0).xy);
    return 0.5 * (texture(shadows, at + vec4(half_.x, half_.y, 0.0, 0.0)) + texture(shadows, at - vec4(half_.x, half_.y, 0.0, 0.0)));
#else
    vec2 texel = vec2(near ? 0.9 : 0.6) / vec2(textureSize(shadows, 0).xy);
    float lit = texture(shadows, at + vec4(texel.x, texel.y * 0.4, 0.0, 0.0));
    lit += texture(shadows, at + vec4(-texel.x * 0.4, texel.y, 0.0, 0.0));
    lit += texture(shadows, at + vec4(-texel.x, -texel.y * 0.4, 0.0, 0.0));
    lit += texture(shadows, at + vec4(texel.x * 0.4, -texel.y, 0.0, 0.0));
    return lit * 0.25;
#endif
}

#ifdef FOOTSHADOW
// What somebody's shadow leaves of the light on the ground, soft towards its rim.
void main() {
    float rim = length(pattern.xy);
    float dark = (1.0 - smoothstep(0.45, 1.0, rim)) * sunReaching() * 0.42 * min(dot(sunlight, vec3(1.0)), 1.0);
    pixel = vec4(vec3(1.0 - dark) + vec3(0.0, 0.02, 0.05) * dark, 1.0);
    metres = 1.0; // multiplied like the colour, so the ground keeps its distance
}
#else
void main() {
    vec3 n = normalize(facing);
    vec3 fromEye = spot - eye;
    float far = length(fromEye);
    vec3 way = fromEye / far;

    vec3 paint = tint * (texture(patterns, pattern).r * 2.0);

    vec2 around = texture(openness, (spot.xz + n.xz * 0.7) * perMetre + 0.5).rg;
    float open = mix(around.r, 1.0, clamp(spot.y * 0.07, 0.0, 0.85));
    float lit = sunReaching();
    float slant = dot(n, toSun);
    slant = stuff == LEAVES ? slant * 0.62 + 0.34 : slant * smoothstep(0.02, 0.2, slant);   // grazing light would show the shadow map's grain
    vec3 light = sunlight * (max(slant, 0.0) * lit);
    light += mix(groundlight, skylight, n.y * 0.5 + 0.5) * open;
    light += vec3(1.25, 0.78, 0.36) * (around.g * lamps * (0.55 + 0.45 * abs(n.y)) * clamp(1.25 - spot.y * 0.13, 0.0, 1.0));
    vec3 colour = paint * light;

#ifdef SHINY
    if (stuff == GLASS) {
        vec3 back = reflect(way, n);
        float edge = 0.14 + 0.7 * pow(1.0 - abs(dot(way, n)), 4.0);
        colour = mix(colour * 0.55, skyTowards(back, 3.0), edge);
        float home = fract(sin(dot(floor(spot * vec3(0.55, 0.36, 0.55)), vec3(12.98, 78.2, 37.7))) * 4375.5);
        colour += vec3(1.0, 0.62, 0.26) * (step(0.58, home) * lamps * 0.75);
    } else if (stuff == WATER) {
        float calm = clamp(1.0 - far * 0.006, 0.12, 1.0);
        vec2 ripple = vec2(sin(spot.x * 0.9 + spot.z * 0.4 + time * 0.9) + sin(spot.x * 2.3 - spot.z * 1.7 - time * 1.3) * 0.6,
                           sin(spot.z * 1.2 - spot.x * 0.3 + time * 0.8) + sin(spot.z * 2.9 + spot.x * 1.3 + time * 1.1) * 0.6);
        n = normalize(vec3(ripple.x * 0.022 * calm, 1.0, ripple.y * 0.022 * calm));
        vec3 back = reflect(way, n);
        float edge = 0.05 + 0.95 * pow(1.0 - max(dot(-way, n), 0.0), 4.0);
        vec3 deep = tint * 0.55 * (sunlight * max(toSun.y, 0.0) * (0.35 + 0.65 * lit) + skylight);
        colour = mix(deep, skyTowards(back, 1.5), clamp(edge, 0.0, 0.92));
        colour += sunlight * (pow(max(dot(back, toSun), 0.0), 180.0) * 1.6 * lit);
    } else if (stuff == LIGHT) {
        colour = mix(paint * light, vec3(1.6, 1.15, 0.62), lamps);
    }
#endif

    float veil = 1.0 - exp(-far * haze.a);
    colour = mix(colour, haze.rgb, veil);
    colour = colour * (1.0 + colour * 0.12) / (1.0 + colour * 0.3);   // soft shoulder
    pixel = vec4(sqrt(max(colour, 0.0)), 1.0);
    metres = 1.0 / gl_FragCoord.w;
    metres += 0.03 + metres * metres * 0.0012;                          // what lies on the floor must not sink into it
}
#endif
