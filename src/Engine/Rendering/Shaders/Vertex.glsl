layout(location = 0) in vec3 Position;
layout(location = 1) in vec3 Normal;
layout(location = 2) in vec2 Uv;
layout(location = 3) in vec4 Colour;
layout(location = 4) in vec4 Tangent;

#ifdef SKINNED
layout(location = 5) in uvec4 Joints;
layout(location = 6) in vec4 Weights;
layout(std140) uniform Bones { vec4 BoneRows[768]; };

mat4 Bone(uint joint) {
    int row = int(joint) * 3;
    return transpose(mat4(BoneRows[row], BoneRows[row + 1], BoneRows[row + 2], vec4(0, 0, 0, 1)));
}

mat4 Model() {
    return Bone(Joints.x) * Weights.x + Bone(Joints.y) * Weights.y + Bone(Joints.z) * Weights.z + Bone(Joints.w) * Weights.w;
}
#elif defined(INSTANCED)
layout(location = 8) in mat4 InstanceWorld;
mat4 Model() { return InstanceWorld; }
#else
uniform mat4 World;
mat4 Model() { return World; }
#endif

// Right for any scale, also an uneven one.
vec3 TurnNormal(mat4 model, vec3 normal) {
    vec3 x = model[0].xyz, y = model[1].xyz, z = model[2].xyz;
    vec3 turned = mat3(cross(y, z), cross(z, x), cross(x, y)) * normal;
    return normalize(dot(cross(x, y), z) < 0.0 ? -turned : turned);
}

#ifdef UI
uniform mat4 CanvasPlace;   // canvas to world
uniform vec4 Source;        // corner and size of the part that is shown
uniform vec4 Tint;
out vec2 CanvasPoint;

vec4 Place(vec4 point) {
    CanvasPoint = point.xy;
    return ViewProjection * CanvasPlace * point;
}

vec2 Part(vec2 uv) { return Source.xy + uv * Source.zw; }
vec4 Paint() { return Colour * Tint; }
#else
vec4 Place(vec4 point) { return ViewProjection * point; }
vec2 Part(vec2 uv) { return uv; }
vec4 Paint() { return Colour; }
#endif
