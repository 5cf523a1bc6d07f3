// Lays a picture of the UI over the whole viewport: at the depth of its canvas, or above everything.
#pragma queue 3000
#pragma pass SRPDefaultUnlit blend=premultiplied depth=test
#pragma pass Overlay blend=premultiplied depth=off

#ifdef VERTEX
uniform mat4 engine_ViewProjection;
uniform vec4 _BlitScaleBias;
in vec3 Position;
in mat4 ObjectToWorld;
out vec2 uv;

void main()
{
    uv = (Position.xy * 0.5 + 0.5) * _BlitScaleBias.xy + _BlitScaleBias.zw;
#ifdef PASS_Overlay
    gl_Position = vec4(Position.xy, 0.0, 1.0);
#else
    vec4 center = engine_ViewProjection * ObjectToWorld[3];
    gl_Position = vec4(Position.xy, center.z / center.w, 1.0);
#endif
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
