// Pixels of the target's own, laid over what is there.
#pragma blend premultiplied
uniform vec4 _Corner; // of the picture in the target
uniform sampler2D _MainTex; // = white

#ifdef VERTEX
in vec3 position;
void main() { gl_Position = vec4(position, 1.0); }
#endif

#ifdef FRAGMENT
out vec4 result;
void main() { result = texelFetch(_MainTex, ivec2(gl_FragCoord.xy - _Corner.xy), 0); }
#endif
