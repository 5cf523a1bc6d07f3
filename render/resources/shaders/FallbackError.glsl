// A colour that no artist would choose: the object's own shader doesn't fit the pipeline.
#pragma queue 2000
#pragma pass Error

#ifdef VERTEX
uniform mat4 engine_ViewProjection;
in vec3 Position;
in mat4 ObjectToWorld;

void main()
{
    gl_Position = engine_ViewProjection * ObjectToWorld * vec4(Position, 1.0);
}
#endif

#ifdef FRAGMENT
out vec4 color;

void main()
{
    color = vec4(1.0, 0.0, 1.0, 1.0);
}
#endif
