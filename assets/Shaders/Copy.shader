// The main texture as it is.
#pragma blend none
uniform sampler2D _MainTex; // = white
uniform mat4 _WorldToClip;

#ifdef VERTEX
in vec3 position;
in vec2 uv0;
out vec2 place;
void main() {
    place = uv0;
    gl_Position = _WorldToClip * vec4(position, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 place;
out vec4 result;
void main() { result = texture(_MainTex, place); }
#endif
