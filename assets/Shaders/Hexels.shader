// A picture that comes together: pieces whose number in the normal is above the threshold are there, the newest ones still
// grow and shine.
uniform float _Value;
uniform mat4 _WorldToClip;
uniform mat4 _ObjectToWorld;

#ifdef VERTEX
in vec3 position;
in vec3 normal;
in vec4 color;
in vec2 uv0;
out vec4 tint;

void main() {
    float age = clamp((normal.x - _Value) / 20.0, 0.0, 1.0);
    tint = vec4(mix(vec3(1.0), color.rgb, age), color.a);
    vec2 place = uv0 + (position.xy - uv0) * smoothstep(0.0, 0.6, age);
    gl_Position = age > 0.0 ? _WorldToClip * _ObjectToWorld * vec4(place, 0.0, 1.0) : vec4(2.0, 2.0, 2.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec4 tint;
out vec4 result;
void main() { result = tint; }
#endif
