#ifdef VERTEX
out vec4 Surface;
out vec3 WorldPoint;
out vec3 WorldNormal;
out vec2 TexturePoint;
uniform vec4 _BaseColor;

void main() {
    mat4 model = Model();
    vec4 world = model * vec4(Position, 1.0);
    Surface = Colour * _BaseColor;
    WorldPoint = world.xyz;
    WorldNormal = TurnNormal(model, Normal);
    TexturePoint = Uv;
    gl_Position = Place(world);
}
#else
in vec4 Surface;
in vec3 WorldPoint;
in vec3 WorldNormal;
in vec2 TexturePoint;
uniform sampler2D _MainTex;
uniform vec4 _OutlineColor;
uniform float _OutlineStrength;
out vec4 Pixel;

void main() {
    vec3 view = mix(-Forward.xyz, normalize(Eye.xyz - WorldPoint), Eye.w);
    float facing = abs(dot(normalize(WorldNormal), view));
    float edge = _OutlineStrength * 0.5, soft = clamp(fwidth(facing) * 0.7, 0.02, 0.45);
    float rim = 1.0 - smoothstep(edge - soft, edge + soft, facing);
    vec4 surface = Surface * texture(_MainTex, TexturePoint);
    surface.rgb *= 0.8 + 0.2 * facing;
    Pixel = vec4(mix(surface.rgb, _OutlineColor.rgb, rim * _OutlineColor.a * step(0.001, _OutlineStrength)), surface.a);
}
#endif
