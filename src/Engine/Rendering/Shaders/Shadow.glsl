#ifdef SHADOWS
uniform sampler2DShadow ShadowMap;

// Four smoothed samples on a turned square: soft, and cheap where the processor draws.
float Sunlight(vec3 place) {
    const float near = 0.6, far = 1.7;
    vec2 texel = 1.0 / vec2(textureSize(ShadowMap, 0));
    float lit = texture(ShadowMap, vec3(place.xy + texel * vec2(near, far), place.z))
        + texture(ShadowMap, vec3(place.xy + texel * vec2(far, -near), place.z))
        + texture(ShadowMap, vec3(place.xy + texel * vec2(-near, -far), place.z))
        + texture(ShadowMap, vec3(place.xy + texel * vec2(-far, near), place.z));
    return mix(1.0, lit * 0.25, SunDirection.w);
}
#endif
