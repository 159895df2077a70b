// Pixels of the target's own, laid over what is there.
#pragma blend premultiplied
uniform vec4 _Area; // of the picture in the target: its corner and size
uniform vec2 _TargetSize;
uniform sampler2D _MainTex; // = white

#ifdef VERTEX
in vec2 uv0;
out vec2 place;
void main() {
    place = uv0;
    gl_Position = vec4((_Area.xy + uv0 * _Area.zw) / _TargetSize * 2.0 - 1.0, 0.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 place;
out vec4 result;
void main() { result = texture(_MainTex, place); }
#endif
