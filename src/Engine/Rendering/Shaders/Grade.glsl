#ifdef FRAGMENT
uniform sampler2D Glow;
uniform vec4 Filter;        // colour with exposure
uniform vec4 Look;          // contrast, saturation, strength of the glow

void main() {
    vec4 picture = texture(_MainTex, SourcePoint());
    vec3 colour = picture.rgb;
#ifdef GLOWING
    colour += texture(Glow, TexturePoint).rgb * Look.z;
#endif
    colour *= Filter.rgb;
    colour = (colour - 0.5) * Look.x + 0.5;
    colour = mix(vec3(dot(colour, vec3(0.2126, 0.7152, 0.0722))), colour, Look.y);
    Pixel = vec4(clamp(colour, 0.0, 1.0), picture.a);
}
#endif
