// Corner colours times the main texture, for sprites, interface elements and anything plain.
uniform sampler2D _MainTex; // = white
uniform vec4 _MainTexPlace; // = 0 0 1 1
uniform vec4 _Color; // = 1 1 1 1
uniform mat4 _WorldToClip;
uniform mat4 _ObjectToWorld;

#ifdef VERTEX
in vec3 position;
in vec4 color;
in vec2 uv0;
out vec4 tint;
out vec2 place;
void main() {
    tint = color * _Color;
    place = uv0 * _MainTexPlace.zw + _MainTexPlace.xy;
    gl_Position = _WorldToClip * _ObjectToWorld * vec4(position, 1.0);
}
#endif

#ifdef FRAGMENT
in vec4 tint;
in vec2 place;
out vec4 result;
void main() { result = texture(_MainTex, place) * tint; }
#endif
