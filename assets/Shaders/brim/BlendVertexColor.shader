// Corner colours times a texture, lit by the scene's own light and by a second texture.
uniform sampler2D _MainTex; // = white
uniform vec4 _MainTexPlace; // = 0 0 1 1
uniform sampler2D _Lightmap; // = white
uniform vec4 _Color; // = 1 1 1 1
uniform vec4 _TintColor; // = 1 1 1 1
uniform vec4 _AmbientLight; // = 1 1 1 1
uniform float _Transparency; // = 1
uniform mat4 _WorldToClip;
uniform mat4 _ObjectToWorld;

#ifdef VERTEX
in vec3 position;
in vec4 color;
in vec2 uv0;
in vec2 uv1;
out vec4 tint;
out vec2 place;
out vec2 lightPlace;
void main() {
    tint = color * _Color * _TintColor * vec4(_AmbientLight.rgb, _Transparency);
    place = uv0 * _MainTexPlace.zw + _MainTexPlace.xy;
    lightPlace = uv1;
    gl_Position = _WorldToClip * _ObjectToWorld * vec4(position, 1.0);
}
#endif

#ifdef FRAGMENT
in vec4 tint;
in vec2 place;
in vec2 lightPlace;
out vec4 result;
void main() { result = texture(_MainTex, place) * tint * vec4(texture(_Lightmap, lightPlace).rgb, 1.0); }
#endif
