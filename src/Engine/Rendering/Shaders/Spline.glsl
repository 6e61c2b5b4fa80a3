#ifdef VERTEX
out vec4 Surface;
out vec3 WorldPoint;
out vec2 TexturePoint;
uniform vec4 _Color;

void main() {
    vec4 world = Model() * vec4(Position, 1.0);
    Surface = Colour * _Color;
    WorldPoint = world.xyz;
    TexturePoint = Uv;
    gl_Position = Place(world);
}
#else
in vec4 Surface;
in vec3 WorldPoint;
in vec2 TexturePoint;
uniform vec4 _startNodePosition, _endNodePosition;
uniform float _FadeIn, _FadeOut, _StripeOffset, _StripeLength;
out vec4 Pixel;

// Both ends of the visible stretch are soft.
const float Soft = 0.12;

float Passed(float done, float end) {
    float edge = end * (1.0 + Soft);
    return smoothstep(edge - Soft, edge, done);
}

// Round spots that wander along the way, each in a faint shade that keeps it visible on pale ground.
void main() {
    vec3 way = _endNodePosition.xyz - _startNodePosition.xyz;
    float metres = max(length(way), 0.0001);
    float done = clamp(dot(WorldPoint - _startNodePosition.xyz, way) / (metres * metres), 0.0, 1.0);
    float shown = Passed(done, _FadeOut) * (1.0 - Passed(done, _FadeIn));
    vec2 place = vec2(fract(done * metres / _StripeLength - _StripeOffset) * 2.0 - 1.0, TexturePoint.y * 2.0 - 1.0);
    float radius = length(place * vec2(2.4, 1.0));
    float soft = max(fwidth(radius), 0.02);
    float spot = 1.0 - smoothstep(0.7 - soft, 0.7 + soft, radius);
    float shade = 0.22 * (1.0 - smoothstep(0.6, 1.0, radius));
    float covered = spot + shade * (1.0 - spot);
    Pixel = Surface * vec4(vec3(spot / max(covered, 0.001)), covered * shown);
}
#endif
