// A single piece. The triangle is drawn a little larger than it is, and every pixel knows how far it lies from the edges:
// so the edge is smooth at every size, and shadow and tint follow it exactly.
// A small number grows until it can be read. Where it reaches beyond the piece it is dark, as on paper; a dark piece swells
// below its white number instead.
// tangent: distances to the three edges and the inradius; w is -1 for the border, 0 for plain triangles.
#pragma keywords DRAW_SHADOW
uniform sampler2D _MainTex; // = white
uniform sampler2D _TriangleTex; // = white
uniform vec4 _ShadowOffset;
uniform float _ShadowSize;
uniform float _ShadowOpacity;
uniform vec4 _ShadowColor; // = 0.004 0 0.133 1
uniform vec4 _FadeColor;
uniform float _FadeSize;
uniform float _FadeWeight;
uniform float _BorderWidth; // = 2
uniform float _NumberHeight; // on the board
uniform float _NumberWidth;  // there, if it is white
uniform float _NumberRoom;   // the height that fits into the piece
uniform vec4 _Heights; // of the triangle, above each edge
uniform vec2 _TargetSize; // in pixels
uniform mat4 _WorldToClip;
uniform mat4 _ObjectToWorld;

#ifdef VERTEX
in vec3 position;
in vec3 normal;
in vec4 color;
in vec2 uv0;
in vec4 tangent;
out vec4 tint;
out vec2 place;
out vec3 edges;   // world units, positive inside
out vec3 tips;    // the same, from lines through the corners along the opposite edges
out vec2 worldPlace;
out vec2 beside;       // from the number's middle, in world units
flat out vec2 swollen; // half the size of what carries a number that is too large for the piece
out float kind;   // 0 triangle with edges, 1 plain colour, 2 digit

void main() {
    float scale = length(_ObjectToWorld[0].xyz);
    vec2 corner = position.xy;
    tint = color;
    place = uv0;
    edges = vec3(1.0);
    kind = 1.0;
    // Ten pixels, and more where those are tiny. On a small piece it is as large as on the board, if it finds room.
    float pixel = 2.0 / (_WorldToClip[0][0] * _TargetSize.x), room = _NumberRoom * scale;
    float height = max(_NumberHeight * scale, max(min(room, _NumberHeight), max(10.0 * pixel, 40.0)));
    swollen = vec2(0.0);
    if (_NumberWidth > 0.0 && height > 0.9 * room)
        swollen = (vec2(_NumberWidth / _NumberHeight, 1.0) * height * 0.5 + 2.0 * pixel) * min((height / room - 0.9) * 6.0, 1.0);
    if (normal.y < -0.5) {
        float growth = height / (_NumberHeight * scale);
        corner *= growth;
        edges = (tangent.w + (tangent.xyz - tangent.w) * growth) * scale;
        kind = 2.0;
    } else if (tangent.w > 0.0) {
        // Growing about the incentre moves all three edges by the same distance.
        float margin = 1.5 + length(swollen);
#ifdef DRAW_SHADOW
        if (_ShadowOpacity > 0.0) margin += _ShadowSize + length(_ShadowOffset.xy);
#endif
        float growth = 1.0 + margin / (tangent.w * scale);
        corner *= growth;
        edges = (tangent.w + (tangent.xyz - tangent.w) * growth) * scale;
        kind = 0.0;
    } else if (tangent.w < 0.0) {
        tint.a *= 0.4; // beside the pieces that have none it is hardly noticed
        corner += uv0 * max(_BorderWidth, 3.0 / (_WorldToClip[0][0] * _TargetSize.x)) / scale;
    }
    beside = corner * scale;
    tips = _Heights.xyz * scale - edges;
    vec4 world = _ObjectToWorld * vec4(corner, 0.0, 1.0);
    worldPlace = world.xy;
    gl_Position = _WorldToClip * world;
}
#endif

#ifdef FRAGMENT
in vec4 tint;
in vec2 place;
in vec3 edges;
in vec3 tips;
in vec2 worldPlace;
in vec2 beside;
flat in vec2 swollen;
in float kind;
out vec4 result;

float nearest(vec3 distances) { return min(distances.x, min(distances.y, distances.z)); }

void main() {
    // Everything with derivatives comes before the branches.
    float letter = letterCover(_MainTex, place, 0.25);
    vec2 step = vec2(dFdx(worldPlace.x), dFdy(worldPlace.y));
    vec3 slopeX = dFdx(edges), slopeY = dFdy(edges);
    float pixel = max(abs(step.x), 0.0001);

    float inside = nearest(edges), radius = min(swollen.x, swollen.y);
    if (radius > 0.0) inside = max(inside, radius - length(max(abs(beside) - swollen + radius, 0.0)));
    float cover = clamp(inside / pixel + 0.5, 0.0, 1.0);
    if (kind > 1.5) {
        result = vec4(mix(_ShadowColor.rgb, tint.rgb, cover), tint.a * letter);
        return;
    }
    if (kind > 0.5) {
        result = tint;
        return;
    }
    vec3 shown = tint.rgb;
    if (_FadeSize > 0.0) shown = mix(shown, _FadeColor.rgb, _FadeColor.a * _FadeWeight * (1.0 - smoothstep(0.0, _FadeSize, inside)));
    // A line along the edges, so that a pale piece is seen on a pale ground. The others have their shadow.
    float pale = smoothstep(0.75, 0.95, min(tint.r, min(tint.g, tint.b))), line = mix(0.25, 0.42, pale), shadow = 0.0;
#ifdef DRAW_SHADOW
    vec2 offset = _ShadowOffset.xy / step;
    vec3 shift = slopeX * offset.x + slopeY * offset.y;
    vec3 depths = clamp((edges - shift) / max(_ShadowSize, 0.001) * 0.5 + 0.5, 0.01, 0.99);
    // The texture says how the shadow falls off across an edge, from outside to inside; all three together round its corners.
    shadow = texture(_TriangleTex, vec2(depths.x, 0.5)).a * texture(_TriangleTex, vec2(depths.y, 0.5)).a * texture(_TriangleTex, vec2(depths.z, 0.5)).a * _ShadowOpacity;
    // Beyond a sharp corner it would go on, since both edges are near there.
    shadow *= smoothstep(-1.0, 0.0, nearest(tips + shift) / max(_ShadowSize, 0.001));
    line *= pale;
#endif
    shown = mix(shown, _ShadowColor.rgb, line * clamp((max(1.5 * pixel, 4.0) - inside) / pixel + 0.5, 0.0, 1.0));
    float alpha = cover + shadow * (1.0 - cover);
    result = vec4(mix(_ShadowColor.rgb, shown, cover / max(alpha, 0.0001)), alpha * tint.a);
}
#endif
