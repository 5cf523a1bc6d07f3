// Draws meshes that cover what is behind them, lit evenly. Depth goes first, so nothing hidden is coloured.
#pragma queue 2000
#pragma pass DepthOnly color=off
#pragma pass SRPDefaultUnlit

#ifdef VERTEX
uniform mat4 engine_ViewProjection;
in vec3 Position;
in vec2 TexCoord0;
in vec4 Color;
in mat4 ObjectToWorld;
out vec2 uv;
out vec4 tint;

void main()
{
    uv = TexCoord0;
    tint = Color;
    gl_Position = engine_ViewProjection * ObjectToWorld * vec4(Position, 1.0);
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
