// Marks the place of a piece: a soft tint, and a band of light that crosses it.
uniform vec4 _Color; // = 1 0.35 0.48 1
uniform float _Alpha;
uniform float _Offset; // = -1.5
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
    float band = 1.0 - smoothstep(0.0, 0.3, abs(place.x + place.y - _Offset));
    result = vec4(mix(_Color.rgb, vec3(1.0), band * 0.6), (0.3 + 0.4 * band) * _Alpha);
}
#endif
