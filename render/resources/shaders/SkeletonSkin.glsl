// Draws a skeleton's mesh. Vertices with bone weights follow their bones from where those stood when the mesh was built;
// vertices without were posed on the processor and stay where they are.
#pragma queue 3000
#pragma pass SRPDefaultUnlit blend=premultiplied depth=test

#ifdef VERTEX
const int MaxBones = 128;

// Two vectors a bone: the rows of its matrix, and its position. Both arrays lead from the bone to the skeleton:
// _WorldToBone as it stood when the mesh was built, _BoneToWorld as it stands now.
uniform vec4 _WorldToBone[2 * MaxBones];
uniform vec4 _BoneToWorld[2 * MaxBones];
uniform mat4 engine_ViewProjection;
in vec3 Position;
in vec4 Color;
in vec2 TexCoord0;
in vec2 TexCoord1;
in vec2 TexCoord2;
in vec4 BoneWeights;
in ivec4 BoneIndices;
in mat4 ObjectToWorld;
out vec2 uv;
out vec4 light;
out vec3 dark;

vec2 follow(int bone)
{
    if (bone >= MaxBones)
    {
        return Position.xy;
    }

    // A bone built at scale 0 can't be inverted; the mesh is rebuilt when it grows again.
    vec4 built = _WorldToBone[2 * bone];
    float area = built.x * built.w - built.y * built.z;
    vec2 offset = Position.xy - _WorldToBone[2 * bone + 1].xy;
    vec2 now = _BoneToWorld[2 * bone + 1].xy;
    if (abs(area) < 1e-6)
    {
        return now + offset;
    }

    vec2 local = vec2(built.w * offset.x - built.y * offset.y, built.x * offset.y - built.z * offset.x) / area;
    return now + vec2(dot(_BoneToWorld[2 * bone].xy, local), dot(_BoneToWorld[2 * bone].zw, local));
}

void main()
{
    // Where a fifth bone was dropped, the weights add up to less than 1.
    float total = dot(BoneWeights, vec4(1.0));
    vec2 place = Position.xy;
    if (total > 0.0)
    {
        place = (follow(BoneIndices.x) * BoneWeights.x + follow(BoneIndices.y) * BoneWeights.y
            + follow(BoneIndices.z) * BoneWeights.z + follow(BoneIndices.w) * BoneWeights.w) / total;
    }

    uv = TexCoord0;
    light = Color;
    dark = vec3(TexCoord1, TexCoord2.x);
    gl_Position = engine_ViewProjection * ObjectToWorld * vec4(place, Position.z, 1.0);
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 light;
in vec3 dark;
out vec4 color;

void main()
{
    vec4 texel = texture(_MainTex, uv);
    color = texel * light + vec4((texel.a - texel.rgb) * dark, 0.0);
}
#endif
