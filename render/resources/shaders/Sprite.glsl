// Draws sprites: one square, placed and textured by the values of each.
#pragma queue 3000
#pragma pass SRPDefaultUnlit blend=premultiplied depth=test

#ifdef VERTEX
uniform mat4 engine_ViewProjection;
in vec3 Position;
in mat4 ObjectToWorld;
in vec4 SpriteArea;
in vec4 SpriteTextureArea;
in vec4 SpriteColor;
out vec2 uv;
out vec4 tint;

void main()
{
    uv = SpriteTextureArea.xy + Position.xy * SpriteTextureArea.zw;
    tint = vec4(SpriteColor.rgb * SpriteColor.a, SpriteColor.a);
    gl_Position = engine_ViewProjection * ObjectToWorld * vec4(SpriteArea.xy + Position.xy * SpriteArea.zw, 0.0, 1.0);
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
}
#endif
