// The placed pieces of a picture, and the ring of light that runs over them.
// Corners: number, layer and "placed" in the normal, the piece's middle in uv0.
uniform vec4 _Source;     // where the ring starts
uniform float _Progress;  // how far it has come
uniform mat4 _WorldToClip;
uniform mat4 _ObjectToWorld;

#ifdef VERTEX
in vec3 position;
in vec3 normal;
in vec4 color;
in vec2 uv0;
out vec4 tint;

const float WaveMax = 1131.3708, RingWidth = 70.0;

void main() {
    float away = (distance(uv0, _Source.xy) - _Progress) / RingWidth;
    float ring = exp(-away * away) * smoothstep(0.0, 60.0, _Progress) * (1.0 - smoothstep(0.75, 0.96, _Progress / WaveMax));
    tint = vec4(mix(color.rgb, vec3(1.0), ring * 0.55), color.a);
    vec2 place = mix(position.xy, uv0 + (position.xy - uv0) * 1.12, ring);
    gl_Position = normal.z > 0.5 ? _WorldToClip * _ObjectToWorld * vec4(place, 0.0, 1.0) : vec4(2.0, 2.0, 2.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec4 tint;
out vec4 result;
void main() { result = tint; }
#endif
