layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec4 colour;      // alpha holds the kind of surface

uniform mat4 view;                        // world to clip space
uniform mat4 place;                       // for what moves: own space to world
uniform mat4 wideSun;                     // world to the wide shadow map, 0 to 1
uniform mat4 nearSun;                     // the same for the sharp one around the eye
uniform vec3 eye;

out vec3 spot;
out vec3 facing;
out vec3 tint;
out vec3 pattern;                         // where in which pattern
out vec3 inWide;
out vec3 inNear;
flat out int stuff;

const float scales[12] = float[12](0.31, 0.5, 0.23, 0.42, 0.21, 0.4, 0.5, 0.62, 0.5, 1.0, 0.05, 0.4);

void main() {
    vec4 world = place * vec4(position, 1.0);
    spot = world.xyz;
    facing = mat3(place) * normal.xyz;
    tint = colour.rgb * colour.rgb;
    stuff = int(colour.a * 255.0 + 0.5);

    vec2 at = spot.xz;
    if (abs(facing.y) < 0.9) {
        vec2 across = normalize(vec2(facing.z, -facing.x) + 1e-5);
        at = vec2(dot(spot.xz, across), spot.y / max(sqrt(1.0 - facing.y * facing.y), 0.3));
    }
    pattern = vec3(at * scales[stuff], float(stuff));
    inWide = (wideSun * vec4(spot + facing * 0.25, 1.0)).xyz;
    inNear = (nearSun * vec4(spot + facing * 0.07, 1.0)).xyz;
#ifdef FOOTSHADOW
    pattern = vec3(position.xz, 0.0);
#endif
    gl_Position = view * world;
}
