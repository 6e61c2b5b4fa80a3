#ifdef VERTEX
out vec4 Surface;
out vec2 TexturePoint;
out vec3 Seen;
uniform vec4 _Color, _MainTex_ST;

void main() {
    mat4 model = Model();
    Surface = Colour * _Color;
    // The pattern keeps its size in metres, however large the wall is.
    TexturePoint = Uv * vec2(length(model[0].xyz), length(model[1].xyz)) * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = Place(model * vec4(Position, 1.0));
    Seen = gl_Position.xyw;
}
#else
in vec4 Surface;
in vec2 TexturePoint;
in vec3 Seen;
uniform sampler2D _Main;
uniform sampler2D _EnvironmentDepth;    // metres
uniform mat4 _DisplayTransform;
uniform float _LeavesGaps;
out vec4 Pixel;

// The place goes on this much farther back where the wall has a window or a door.
const float Gap = 0.25;

void main() {
    vec2 point = (_DisplayTransform * vec4(Seen.xy / Seen.z * 0.5 + 0.5, 0.0, 1.0)).xy;
    if (_LeavesGaps > 0.5 && texture(_EnvironmentDepth, point).r > Seen.z + Gap) discard;
    Pixel = Surface * texture(_Main, fract(TexturePoint));
}
#endif
