// The paper on which the board lies, a little lighter in the middle, with the soft shadow of the placed pieces.
#pragma edges soft
uniform sampler2D _Shadow; // = white
uniform vec4 _Color; // = 0.985 0.985 0.995 1
uniform vec4 _EdgeColor; // = 0.915 0.912 0.962 1
uniform vec4 _ShadowColor; // = 0.25 0.22 0.5 1
uniform float _ShadowOpacity;
uniform mat4 _WorldToClip;
uniform mat4 _ObjectToWorld;

#ifdef VERTEX
in vec3 position;
in vec2 uv0;
out vec2 place;
void main() {
    place = uv0;
    gl_Position = _WorldToClip * _ObjectToWorld * vec4(position, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 place;
out vec4 result;

void main() {
    vec3 paper = mix(_Color.rgb, _EdgeColor.rgb, smoothstep(0.15, 0.85, length((place - vec2(0.5, 0.56)) * vec2(1.0, 1.25)) * 1.25));
    float shadow = texture(_Shadow, place).a * _ShadowOpacity;
    result = vec4(mix(paper, _ShadowColor.rgb, shadow), 1.0);
}
#endif
