// Draws baked skeletons. Every texture has a row for each frame:
//   _AnimTex       _ANIM_VERTEXT: a point for each vertex. _ANIM_BONE: for each bone its two axes, then a point, which
//                  together take a vertex from where the mesh has it to where it is in the frame.
//   _UVTex         a point for each vertex.
//   _VertColorTex  a block of 4 x 4 texels for each attachment (TexCoord1.x): its premultiplied colour, or zero if hidden.
// A point is xy + zw, as one 16-bit float would miss the texel of a large picture. _BLEND cross-fades between animations.
#pragma queue 3000
#pragma keywords _ANIM_VERTEXT _ANIM_BONE _VERTEX_COLOR_ANIM _UV_ANIM _BLEND
#pragma default PreAnimIndex -1
#pragma default TransitionProgress 1
#pragma default FlipX 1
#pragma pass SRPDefaultUnlit blend=premultiplied depth=test

#ifdef VERTEX
uniform mat4 engine_ViewProjection;
uniform sampler2D _AnimTex;
uniform sampler2D _UVTex;
uniform sampler2D _VertColorTex;
in vec3 Position;
in vec4 Color;
in vec2 TexCoord0;
in vec2 TexCoord1;
in vec4 BoneWeights;
in vec4 BoneIndices;
in mat4 ObjectToWorld;
in float FrameIndex;
in float PreAnimIndex;
in float TransitionProgress;
in float FlipX;
out vec2 uv;
out vec4 tint;

// The colour pass must compute exactly the depth that the depth-only shader wrote.
invariant gl_Position;

int rowOf(float frame)
{
    return clamp(int(frame), 0, textureSize(_AnimTex, 0).y - 1);
}

vec4 poseAt(int column, float frame)
{
    vec4 before = texelFetch(_AnimTex, ivec2(column, rowOf(frame)), 0);
    vec4 after = texelFetch(_AnimTex, ivec2(column, rowOf(frame + 1.0)), 0);
    return mix(before, after, fract(frame));
}

vec2 point(vec4 texel)
{
    return texel.xy + texel.zw;
}

vec2 positionAt(float frame)
{
#if defined(_ANIM_BONE)
    vec2 position = vec2(0.0);
    for (int i = 0; i < 4 && BoneWeights[i] > 0.0; i++)
    {
        int column = 2 * int(BoneIndices[i]);
        position += BoneWeights[i] * (mat2(poseAt(column, frame)) * Position.xy + point(poseAt(column + 1, frame)));
    }
    return position;
#elif defined(_ANIM_VERTEXT)
    return point(poseAt(gl_VertexID, frame));
#else
    return Position.xy;
#endif
}

// Showing and hiding are instant: colours are mixed only if the attachment is visible in both frames.
vec4 mixShown(vec4 color, vec4 other, float share)
{
    return color == vec4(0.0) || other == vec4(0.0) ? color : mix(color, other, share);
}

vec4 colorAt(float frame)
{
#ifdef _VERTEX_COLOR_ANIM
    vec4 before = texelFetch(_VertColorTex, 4 * ivec2(TexCoord1.x, rowOf(frame)), 0);
    vec4 after = texelFetch(_VertColorTex, 4 * ivec2(TexCoord1.x, rowOf(frame + 1.0)), 0);
    return mixShown(before, after, fract(frame));
#else
    return Color;
#endif
}

void main()
{
    vec2 position = positionAt(FrameIndex);
    tint = colorAt(FrameIndex);
#ifdef _BLEND
    if (PreAnimIndex >= 0.0)
    {
        float share = 1.0 - clamp(TransitionProgress, 0.0, 1.0);
        position = mix(position, positionAt(PreAnimIndex), share);
        tint = mixShown(tint, colorAt(PreAnimIndex), share);
    }
#endif
#ifdef _UV_ANIM
    uv = point(texelFetch(_UVTex, ivec2(gl_VertexID, rowOf(FrameIndex)), 0));
#else
    uv = TexCoord0;
#endif
    // Hidden attachments shrink to a point, and cost no pixels.
    position = tint == vec4(0.0) ? vec2(0.0) : vec2(position.x * FlipX, position.y);
    gl_Position = engine_ViewProjection * (ObjectToWorld * vec4(position, Position.z, 1.0));
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;
out vec4 color;

void main()
{
    color = texture(_MainTex, uv) * tint;
#ifdef PASS_DepthOnly
    // What is behind a soft edge must still be drawn, or the edge would show the empty screen.
    if (color.a < 0.98)
    {
        discard;
    }
#endif
}
#endif
