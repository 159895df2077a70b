// Outlines that keep their width at every zoom, and numbers that show once they are large enough to be read.
// _CurrentLayerIndex names the layer whose numbers show: -1 for all layers, -2 for none.
// uv0 is the place in the glyph texture, or (2, 2) for outlines, whose normals say where to push the corner, or from
// (3, 3) to (5, 5) for the plate below a number.
// Small numbers grow until they can be read, as far as the others leave room: in the tangent, their middle, the greatest
// scale and half their width at scale 1; in the normal's y and z, the way that they have stepped aside by then.
uniform sampler2D _MainTex; // = white
uniform float _LineWidth; // = 1.5
uniform float _MinFontScale;
uniform float _MaxFontScale;
uniform float _FontScaleThreshold; // = 0.085
uniform float _CurrentLayerIndex; // = -2
uniform float _CurrentLayerShown; // = 1
uniform float _FontAlphaMultiplier; // = -1
uniform float _CurrentPolygonIdx; // = -2
uniform vec4 _CurrentColor; // = 1 0.788 0.251 1
uniform vec4 _MarkedNumber;  // its middle, its scale and half its width at scale 1; no scale without one
uniform float _IsMark;       // this is its second drawing, above the placed pieces
uniform float _DigitHeight;  // at scale 1
uniform vec4 _PlateColor; // = 0.976 0.976 0.988 1
uniform float _OtherLayersAlpha; // = 0.45
uniform vec2 _TargetSize; // in pixels
uniform mat4 _WorldToClip;
uniform mat4 _ObjectToWorld;

#ifdef VERTEX
in vec3 position;
in vec3 normal;
in vec4 color;
in vec2 uv0;
in vec2 uv1;
in vec2 uv2;
in vec4 tangent;
out vec4 tint;
out vec2 place;

// Pixels, and units of the world for screens whose pixels are tiny.
const vec2 Readable = vec2(12.0, 18.0), Sought = vec2(15.0, 28.0), Margin = vec2(1.2, 2.0);

// The scale at which digits have that height.
float scaleOf(vec2 height) {
    return max(height.x * 2.0 / (_WorldToClip[0][0] * _TargetSize.x), height.y) / (_DigitHeight * length(_ObjectToWorld[0].xyz));
}

void main() {
    bool isPlate = uv0.x > 2.5, isNumber = uv0.x < 1.5 || isPlate;
    bool isOther = abs(_CurrentLayerIndex + 1.0) > 0.5 && abs(uv2.x - _CurrentLayerIndex) > 0.5;
    float scale = uv1.x, shown = 1.0;
    vec2 corner = position.xy, middle = tangent.xy;
    if (isNumber) {
        float grown = max(scale, min(tangent.z, max(_FontScaleThreshold, scaleOf(Readable)))), sought = max(_MarkedNumber.z, scaleOf(Sought));
        middle += normal.yz * clamp((grown - scale) / max(tangent.z - scale, 1e-6), 0.0, 1.0);
        // What has that size anyway needs no mark, and what lies below a whole one isn't seen.
        float mark = _MarkedNumber.z > 0.0 ? smoothstep(1.0, 1.1, sought / _MarkedNumber.z) : 0.0;
        if (_IsMark > 0.5) {
            grown = sought;
            shown = mark;
        } else {
            vec2 gap = abs(middle - _MarkedNumber.xy) - vec2(tangent.w, _DigitHeight * 0.5) * grown - vec2(_MarkedNumber.w, _DigitHeight * 0.5) * sought;
            float below = 1.0 - smoothstep(-0.1, 0.0, max(gap.x, gap.y) / (_DigitHeight * sought));
            shown = smoothstep(_FontScaleThreshold * 0.65, _FontScaleThreshold * 0.8, grown) * (1.0 - below * floor(mark));
        }
        corner = middle + (corner - tangent.xy) * (grown / scale);
        if (isPlate) corner = middle + (uv0 - 4.0) * (vec2(tangent.w, _DigitHeight * 0.5) * grown + scaleOf(Margin) * _DigitHeight);
    }
    vec4 world = _ObjectToWorld * vec4(corner, 0.0, 1.0);
    tint = isPlate ? _PlateColor : color;
    place = uv0;
    if (isNumber) {
        if (isPlate && abs(normal.x - _CurrentPolygonIdx) < 0.5) tint = _CurrentColor; // its place is lit
        tint.a *= isOther ? 0.0 : shown * _CurrentLayerShown * (_FontAlphaMultiplier < 0.0 ? 1.0 : _FontAlphaMultiplier);
    } else {
        // Thinner than a pixel, it would be dashed.
        world.xy += normal.xy * max(_LineWidth, 2.0 / (_WorldToClip[0][0] * _TargetSize.x));
        tint.a *= isOther ? _OtherLayersAlpha : mix(_OtherLayersAlpha, 1.0, _CurrentLayerShown);
    }
    gl_Position = tint.a > 0.0 && uv0.x > -1e30 ? _WorldToClip * world : vec4(2.0, 2.0, 2.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec4 tint;
in vec2 place;
out vec4 result;
void main() {
    float cover = letterCover(_MainTex, place, 0.25);
    if (place.x > 2.5) {
        vec2 way = (place - 4.0) * (place - 4.0);
        cover = 1.0 - smoothstep(0.6, 1.0, dot(way, way));
    } else if (place.x > 1.5) {
        cover = 1.0;
    }
    // Lines keep away from the digits.
    float around = place.x < 1.5 ? letterCover(_MainTex, place, 1.5) : cover;
    result = vec4(mix(_PlateColor.rgb, tint.rgb, cover / max(around, 0.001)), tint.a * around);
}
#endif
