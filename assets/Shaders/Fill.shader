// One colour, whatever was there before.
#pragma blend none
uniform vec4 _Color; // = 1 1 1 1

#ifdef VERTEX
in vec3 position;
void main() { gl_Position = vec4(position, 1.0); }
#endif

#ifdef FRAGMENT
out vec4 result;
void main() { result = _Color; }
#endif
