// A sheet of the target's own size, laid over what is there.
#pragma blend premultiplied
uniform sampler2D _MainTex; // = white

#ifdef VERTEX
in vec3 position;
void main() { gl_Position = vec4(position, 1.0); }
#endif

#ifdef FRAGMENT
out vec4 result;
void main() { result = texelFetch(_MainTex, ivec2(gl_FragCoord.xy), 0); }
#endif
