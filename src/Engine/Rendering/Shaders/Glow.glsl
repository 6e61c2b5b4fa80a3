#ifdef VERTEX
out vec4 Surface;
out vec2 Spot;
uniform vec4 _Color;
uniform float _Height, _Radius, _Flicker;

void main() {
    mat4 model = Model();
    Spot = Uv * 2.0 - 1.0;
    vec3 middle = (model * vec4(0.0, _Height, 0.0, 1.0)).xyz;
    // No two burn in step: each has a rhythm of its own, after its place.
    float own = dot(middle.xz, vec2(37.0, 71.0));
    float flicker = sin(Time.x * 6.1 + own) * sin(Time.x * 3.7 + own * 1.7);
    Surface = Colour * _Color * vec4(1.0, 1.0, 1.0, 1.0 + _Flicker * flicker);

    vec4 place = model * vec4(Position, 1.0);
    if (_Radius > 0.0) {
        // Light in the air is turned to the eye; that on the ground lies there.
        vec3 towards = normalize(Eye.xyz - middle);
        vec3 right = normalize(cross(vec3(0.0, 1.0, 0.0), towards)), up = cross(towards, right);
        place.xyz = middle + (right * Spot.x + up * Spot.y) * length(model[0].xyz) * _Radius;
    }
    gl_Position = Place(place);
}
#else
in vec4 Surface;
in vec2 Spot;
out vec4 Pixel;

void main() {
    float fall = max(0.0, 1.0 - length(Spot));
    Pixel = vec4(Surface.rgb, Surface.a * fall * fall * Coverage());
}
#endif
