#ifdef FRAGMENT
uniform vec4 Line;      // colour
uniform vec4 Reach;     // width in texture points

// Where a ring of neighbours touches the shape but the point itself doesn't, there is its edge.
void main() {
    float inside = texture(_MainTex, TexturePoint).a, near = 0.0;
    for (int i = 0; i < 16; i++) {
        float turn = float(i) * 0.3926991;
        vec2 way = vec2(cos(turn), sin(turn)) * Reach.xy;
        near = max(near, max(texture(_MainTex, TexturePoint + way).a, texture(_MainTex, TexturePoint + way * 0.5).a));
    }
    Pixel = Line * near * (1.0 - inside);
}
#endif
