// Copies a texture over the whole viewport.
#pragma queue 4000
#pragma pass Blit depth=off

#ifdef VERTEX
uniform vec4 _BlitScaleBias;
in vec3 Position;
out vec2 uv;

void main()
{
    uv = (Position.xy * 0.5 + 0.5) * _BlitScaleBias.xy + _BlitScaleBias.zw;
    gl_Position = vec4(Position.xy, 0.0, 1.0);
}
#endif

#ifdef FRAGMENT
uniform sampler2D _BlitTexture;
in vec2 uv;
out vec4 color;

void main()
{
    color = texture(_BlitTexture, uv);
}
#endif
