#ifdef VERTEX
out vec4 Surface;           // linear colour
out vec3 AmbientLight;
out vec3 SunLight;
out vec2 TexturePoint;
#ifdef SHADOWS
out vec3 ShadowPlace;
#endif
#ifdef GLOSSY
out vec3 WorldPoint;
out vec3 WorldNormal;
#ifdef _NORMALMAP
out vec4 WorldTangent;
#endif
#endif
uniform vec4 _Color;        // linear
uniform vec4 _MainTex_ST;

vec3 AmbientFrom(vec3 n) {
    vec4 v = vec4(n, 1.0), b = n.xyzz * n.yzzx;
    vec3 light = vec3(dot(Ambient[0], v), dot(Ambient[1], v), dot(Ambient[2], v));
    light += vec3(dot(Ambient[3], b), dot(Ambient[4], b), dot(Ambient[5], b));
    return max(light + Ambient[6].rgb * (n.x * n.x - n.y * n.y), 0.0);
}

void main() {
    mat4 model = Model();
    vec4 world = model * vec4(Position, 1.0);
    vec3 normal = TurnNormal(model, Normal);
    Surface = vec4(ToLinear(Colour.rgb), Colour.a) * _Color;
    TexturePoint = Uv * _MainTex_ST.xy + _MainTex_ST.zw;
    AmbientLight = AmbientFrom(normal);
    SunLight = SunColour.rgb * max(dot(normal, SunDirection.xyz), 0.0);
#ifdef SHADOWS
    ShadowPlace = (ShadowMatrix * vec4(world.xyz + normal * Time.w, 1.0)).xyz;
#endif
#ifdef GLOSSY
    WorldPoint = world.xyz;
    WorldNormal = normal;
#ifdef _NORMALMAP
    WorldTangent = vec4(mat3(model) * Tangent.xyz, Tangent.w);
#endif
#endif
    gl_Position = Place(world);
}
#else
in vec4 Surface;
in vec3 AmbientLight;
in vec3 SunLight;
in vec2 TexturePoint;
#ifdef SHADOWS
in vec3 ShadowPlace;
#endif
#ifdef TEXTURED
uniform sampler2D _MainTex;
#endif
#ifdef _ALPHATEST_ON
uniform float _Cutoff;
#endif
#ifdef _EMISSION
uniform vec4 _EmissionColor;    // linear
#ifdef EMISSIONMAP
uniform sampler2D _EmissionMap;
#endif
#endif
out vec4 Pixel;

#ifdef GLOSSY
in vec3 WorldPoint;
in vec3 WorldNormal;
uniform float _Metallic, _Roughness, _OcclusionStrength;
uniform sampler2D _MetalRoughMap, _OcclusionMap;
#ifdef _NORMALMAP
in vec4 WorldTangent;
uniform sampler2D _NormalMap;
uniform float _NormalScale;
#endif

vec3 PixelNormal() {
    vec3 normal = normalize(WorldNormal);
#ifdef _NORMALMAP
    vec3 tangent = normalize(WorldTangent.xyz);
    vec3 map = texture(_NormalMap, TexturePoint).xyz * 2.0 - 1.0;
    map.xy *= _NormalScale;
    normal = normalize(mat3(tangent, cross(normal, tangent) * WorldTangent.w, normal) * map);
#endif
    return gl_FrontFacing ? normal : -normal;
}

vec3 AmbientAt(vec3 n) {
    vec4 v = vec4(n, 1.0);
    return max(vec3(dot(Ambient[0], v), dot(Ambient[1], v), dot(Ambient[2], v)), 0.0);
}

// The usual microfacet model with one sun; what the surface mirrors is the ambient light from there.
vec3 Shade(vec3 colour, float sunlight) {
    vec3 normal = PixelNormal();
    vec3 view = mix(-Forward.xyz, normalize(Eye.xyz - WorldPoint), Eye.w);
    vec4 maps = texture(_MetalRoughMap, TexturePoint);
    float metal = _Metallic * maps.b, rough = clamp(_Roughness * maps.g, 0.05, 1.0);
    float open = mix(1.0, texture(_OcclusionMap, TexturePoint).r, _OcclusionStrength);
    vec3 diffuse = colour * (1.0 - metal), mirror = mix(vec3(0.04), colour, metal);

    vec3 sun = SunDirection.xyz, halfway = normalize(sun + view);
    float nl = max(dot(normal, sun), 0.0), nv = max(dot(normal, view), 0.001);
    float nh = max(dot(normal, halfway), 0.0), vh = max(dot(view, halfway), 0.0);
    float a = rough * rough, a2 = a * a, d = nh * nh * (a2 - 1.0) + 1.0;
    float k = a * 0.5, shape = a2 / (4.0 * d * d * (nl * (1.0 - k) + k) * (nv * (1.0 - k) + k));
    float edge = pow(1.0 - vh, 5.0), rim = pow(1.0 - nv, 5.0) * (1.0 - rough);
    vec3 direct = (diffuse + (mirror + (1.0 - mirror) * edge) * shape) * SunColour.rgb * nl * sunlight;
    vec3 around = diffuse * AmbientAt(normal) + (mirror + (1.0 - mirror) * rim) * AmbientAt(reflect(-view, normal));
    return direct + around * open;
}
#endif

void main() {
#ifdef FADING
    // Solid things stay solid while they come and go: their pixels appear one after the other.
    if (Surface.a <= fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))))) discard;
#endif
    vec4 surface = Surface;
#ifdef TEXTURED
    vec4 picture = texture(_MainTex, TexturePoint);
    surface *= vec4(ToLinear(picture.rgb), picture.a);
#endif
#ifdef _ALPHATEST_ON
    if (surface.a < _Cutoff) discard;
#endif
#ifdef SHADOWS
    float sunlight = Sunlight(ShadowPlace);
#else
    const float sunlight = 1.0;
#endif
#ifdef GLOSSY
    vec3 light = Shade(surface.rgb, sunlight);
#else
    vec3 light = surface.rgb * (AmbientLight + SunLight * sunlight);
#endif
#ifdef _EMISSION
    vec3 glow = _EmissionColor.rgb;
#ifdef EMISSIONMAP
    glow *= ToLinear(texture(_EmissionMap, TexturePoint).rgb);
#endif
    light += glow;
#endif
    Pixel = vec4(ToDisplay(light), surface.a);
}
#endif
