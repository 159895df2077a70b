// The placed pieces of a picture, and the ring of light that runs over them.
// Corners: number, layer and "placed" in the normal, the piece's middle in uv0, the light on it in uv1.
uniform vec4 _Source;     // where the ring starts
uniform float _Progress;  // how far it has come
uniform mat4 _WorldToClip;
uniform mat4 _ObjectToWorld;

#ifdef VERTEX
in vec3 position;
in vec3 normal;
in vec4 color;
in vec2 uv0;
in vec2 uv1;
out vec4 tint;

const float WaveMax = 1131.3708, RingWidth = 70.0, HalfSide = 400.0;

// Brighter in its own hue, as far as that goes, with a little warm light on it.
vec3 lit(vec3 hue, float light) {
    float gain = min(1.0 + 0.75 * light, 1.0 / max(max(hue.r, hue.g), max(hue.b, 0.01)));
    return mix(hue * gain, vec3(1.0, 0.96, 0.88), 0.18 * light);
}

void main() {
    float away = (distance(uv0, _Source.xy) - _Progress) / RingWidth;
    float ring = exp(-away * away) * smoothstep(0.0, 60.0, _Progress) * (1.0 - smoothstep(0.75, 0.96, _Progress / WaveMax));
    tint = vec4(lit(color.rgb, 0.8 * ring + uv1.x), color.a);
    vec2 grown = clamp(uv0 + (position.xy - uv0) * 1.12, -HalfSide, HalfSide), place = mix(position.xy, grown, ring);
    gl_Position = normal.z > 0.5 ? _WorldToClip * _ObjectToWorld * vec4(place, 0.0, 1.0) : vec4(2.0, 2.0, 2.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec4 tint;
out vec4 result;
void main() { result = tint; }
#endif
