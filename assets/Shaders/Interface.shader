// Everything flat: pictures, letters and soft shapes side by side in one mesh. SHAPES says that there are only shapes,
// HARD that some triangles end without a soft edge.
#pragma keywords SHAPES HARD
#pragma edges soft
uniform sampler2D _MainTex; // = white
uniform sampler2D _FontTex; // = white
uniform mat4 _WorldToClip;
uniform mat4 _ObjectToWorld;

#ifdef VERTEX
in vec3 position;
in vec4 color;
in vec2 uv0;
in vec2 uv1;
in vec2 uv2;
in vec4 tangent;
out vec4 tint;
out vec2 place;
out vec2 kind;
out vec2 halfSize;
out vec2 edge;
void main() {
    tint = color;
    place = uv0;
    kind = uv1;
    halfSize = uv2;
    edge = tangent.xy;
    gl_Position = _WorldToClip * _ObjectToWorld * vec4(position, 1.0);
}
#endif

#ifdef FRAGMENT
in vec4 tint;
in vec2 place;
in vec2 kind;
in vec2 halfSize;
in vec2 edge;
out vec4 result;

void main() {
    // Both are read before any branch, as derivatives need it.
#ifndef SHAPES
    vec4 picture = texture(_MainTex, place);
    float letter = letterCover(_FontTex, place);
#endif
    vec2 inside = abs(place) - halfSize + kind.y;
    float outside = length(max(inside, 0.0)) + min(max(inside.x, inside.y), 0.0) - kind.y;
    float shapeWidth = max(length(vec2(dFdx(place.x), dFdy(place.y))) * 0.7071, 0.0001);

#ifndef SHAPES
    if (kind.x < 0.5) {
        result = picture * tint;
    } else if (kind.x < 1.5) {
        result = vec4(tint.rgb, tint.a * letter);
    } else
#endif
    {
        if (edge.y > 0.0) outside = abs(outside + edge.y * 0.5) - edge.y * 0.5;
        float cover = edge.x > 0.0 ? 1.0 - smoothstep(-edge.x, edge.x, outside) : clamp(0.5 - outside / shapeWidth, 0.0, 1.0);
        result = vec4(tint.rgb, tint.a * cover);
    }
}
#endif
