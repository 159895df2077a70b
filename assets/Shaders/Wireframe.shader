// Outlines that keep their width at every zoom, and numbers that show once they are large enough to be read.
// _CurrentLayerIndex names the layer whose numbers show: -1 for all layers, -2 for none.
// uv0 is the place in the glyph texture, or (2, 2) for outlines, whose normals say where to push the corner.
uniform sampler2D _MainTex; // = white
uniform float _LineWidth; // = 1.5
uniform float _MinFontScale;
uniform float _MaxFontScale;
uniform float _FontScaleThreshold; // = 0.085
uniform float _CurrentLayerIndex; // = -2
uniform float _FontAlphaMultiplier; // = -1
uniform float _CurrentPolygonIdx; // = -2
uniform vec4 _CurrentColor; // = 0.93 0.27 0.42 1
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
out vec4 tint;
out vec2 place;

void main() {
    bool isNumber = uv0.x < 1.5;
    bool isOther = abs(_CurrentLayerIndex + 1.0) > 0.5 && abs(uv2.x - _CurrentLayerIndex) > 0.5;
    vec4 world = _ObjectToWorld * vec4(position.xy, 0.0, 1.0);
    tint = color;
    place = uv0;
    if (isNumber) {
        bool isCurrent = !isOther && abs(normal.x - _CurrentPolygonIdx) < 0.5;
        if (isCurrent) tint = _CurrentColor;
        float shown = isCurrent ? 1.0 : smoothstep(_FontScaleThreshold * 0.8, _FontScaleThreshold, uv1.x);
        tint.a *= isOther ? 0.0 : shown * (_FontAlphaMultiplier < 0.0 ? 1.0 : _FontAlphaMultiplier);
    } else {
        // Thinner than a pixel, it would be dashed.
        world.xy += normal.xy * max(_LineWidth, 2.0 / (_WorldToClip[0][0] * _TargetSize.x));
        if (isOther) tint.a *= _OtherLayersAlpha;
    }
    gl_Position = tint.a > 0.0 && uv0.x > -1e30 ? _WorldToClip * world : vec4(2.0, 2.0, 2.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec4 tint;
in vec2 place;
out vec4 result;
void main() {
    float cover = letterCover(_MainTex, place);
    result = vec4(tint.rgb, place.x > 1.5 ? tint.a : tint.a * cover);
}
#endif
