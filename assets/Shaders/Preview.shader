// A picture in small: placed pieces in their colour, open ones pale. A light may run over some pieces.
// uv0 is the place within the picture, uv1.x marks the pieces that shine.
#pragma moves whole
uniform vec4 _ShinePosDir; // = -1 -1 1 0
uniform float _ShineDistance;
uniform float _OpenPaleness; // = 0.3
uniform float _Alpha; // = 1
uniform float _Corner; // the corners' radius, as a part of the picture's width
uniform mat4 _WorldToClip;
uniform mat4 _ObjectToWorld;

#ifdef VERTEX
in vec3 position;
in vec3 normal;
in vec4 color;
in vec2 uv0;
in vec2 uv1;
out vec4 tint;
out vec2 place;
out float shines;
void main() {
    tint = normal.z > 0.5 ? color : vec4(mix(color.rgb, vec3(1.0), _OpenPaleness), color.a);
    tint.a *= _Alpha;
    place = uv0;
    shines = uv1.x;
    gl_Position = _WorldToClip * _ObjectToWorld * vec4(position.xy, 0.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec4 tint;
in vec2 place;
in float shines;
out vec4 result;
void main() {
    float away = abs(dot(place - _ShinePosDir.xy, _ShinePosDir.zw)) / max(_ShineDistance, 0.0001);
    float shine = _ShineDistance > 0.0 ? shines * (1.0 - smoothstep(0.0, 1.0, away)) : 0.0;
    // The straight edges are those of the triangles.
    vec2 inside = abs(place - 0.5) - 0.5 + _Corner;
    float width = max(length(vec2(dFdx(place.x), dFdy(place.y))) * 0.7071, 0.0001);
    float cover = min(inside.x, inside.y) > 0.0 ? clamp(0.5 - (length(inside) - _Corner) / width, 0.0, 1.0) : 1.0;
    result = vec4(mix(tint.rgb, vec3(1.0), shine * 0.7), tint.a * cover);
}
#endif
