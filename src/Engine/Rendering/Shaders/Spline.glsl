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

void main() {
    vec3 way = _endNodePosition.xyz - _startNodePosition.xyz;
    float metres = max(length(way), 0.0001);
    float done = clamp(dot(WorldPoint - _startNodePosition.xyz, way) / (metres * metres), 0.0, 1.0);
    float fade = smoothstep(0.0, max(_FadeIn, 0.0001), done) * smoothstep(0.0, max(_FadeOut, 0.0001), 1.0 - done);
    float stripe = fract(done * metres / _StripeLength - _StripeOffset);
    float soft = fwidth(done) * metres / _StripeLength;
    float lit = smoothstep(0.0, soft, stripe) * (1.0 - smoothstep(0.55, 0.55 + soft, stripe));
    Pixel = Surface * vec4(1.0, 1.0, 1.0, fade * mix(0.25, 1.0, lit));
}
#endif
