// A band of light that crosses a triangle, and a glow over all of it.
uniform float _Offset; // = -1
uniform float _Shine;
uniform mat4 _WorldToClip;
uniform mat4 _ObjectToWorld;

#ifdef VERTEX
in vec3 position;
in vec2 uv0;
out vec2 place;
void main() {
    place = uv0;
    gl_Position = _WorldToClip * _ObjectToWorld * vec4(position.xy, 0.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 place;
out vec4 result;
void main() {
    float band = 1.0 - smoothstep(0.0, 0.25, abs(place.x + place.y * 0.5 - 0.75 - _Offset));
    result = vec4(1.0, 1.0, 1.0, max(band * 0.7, _Shine * 0.45));
}
#endif
