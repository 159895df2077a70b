// Letters from a texture of distances: sharp at every size. 0.5 is the letter's edge.
// With SCALE they grow as they become visible, with ARISE too one after the other. Then normals hold the way from the letter's
// middle, and its number.
#pragma keywords SCALE ARISE
#pragma edges soft
uniform sampler2D _MainTex; // = white
uniform vec4 _Color; // = 1 1 1 1
uniform mat4 _WorldToClip;
uniform mat4 _ObjectToWorld;

#ifdef VERTEX
in vec3 position;
in vec4 color;
in vec2 uv0;
#ifdef SCALE
in vec3 normal;
#endif
out vec4 tint;
out vec2 place;
void main() {
    tint = color * _Color;
    place = uv0;
    vec3 corner = position;
#ifdef SCALE
    float size = _Color.a;
#ifdef ARISE
    float delay = 1.0 - 1.0 / (1.0 + normal.z * 0.3);
    size = clamp(size * 3.0 - delay * 2.0, 0.0, 1.0);
#endif
    corner.xy -= normal.xy * (1.0 - size);
#endif
    gl_Position = _WorldToClip * _ObjectToWorld * vec4(corner, 1.0);
}
#endif

#ifdef FRAGMENT
in vec4 tint;
in vec2 place;
out vec4 result;
void main() {
    result = vec4(tint.rgb, tint.a * letterCover(_MainTex, place));
}
#endif
