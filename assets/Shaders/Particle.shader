// A soft dot, or the main texture where there is one with a shape of its own.
uniform sampler2D _MainTex; // = white
uniform vec4 _MainTexPlace; // = 0 0 1 1
uniform vec4 _Color; // = 1 1 1 1
uniform float _Softness; // = 1
uniform float _Opacity; // = 1
uniform mat4 _WorldToClip;
uniform mat4 _ObjectToWorld;

#ifdef VERTEX
in vec3 position;
in vec4 color;
in vec2 uv0;
out vec4 tint;
out vec2 place;
void main() {
    tint = color * _Color * vec4(1.0, 1.0, 1.0, _Opacity);
    place = uv0;
    gl_Position = _WorldToClip * _ObjectToWorld * vec4(position, 1.0);
}
#endif

#ifdef FRAGMENT
in vec4 tint;
in vec2 place;
out vec4 result;
void main() {
    float middle = 1.0 - length(place * 2.0 - 1.0);
    float round = smoothstep(0.0, max(_Softness, 0.02), middle);
    result = texture(_MainTex, place * _MainTexPlace.zw + _MainTexPlace.xy) * vec4(tint.rgb, tint.a * round);
}
#endif
