layout(std140) uniform Frame {
    mat4 ViewProjection;
    mat4 ShadowMatrix;      // world to shadow texture
    vec4 Eye;               // w: 1 with perspective
    vec4 Forward;
    vec4 SunDirection;      // towards the sun; w: strength of its shadows
    vec4 SunColour;         // linear
    vec4 Ambient[7];        // harmonics of order 2, linear
    vec4 Viewport;          // width, height and their inverses
    vec4 Time;              // seconds
};

vec3 ToLinear(vec3 c) { return c * (c * (c * 0.305306 + 0.682171) + 0.012523); }

vec3 ToDisplay(vec3 c) {
    vec3 a = sqrt(c), b = sqrt(a);
    return 0.585122 * a + 0.783140 * b - 0.368263 * sqrt(b);
}
