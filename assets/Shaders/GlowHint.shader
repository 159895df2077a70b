// Marks the place of a piece: lit, with a firm dark edge and a white one, so that it stands out from pieces of its own
// colour, and a band of light that crosses it. Numbers lie above it.
// tangent: distances to the three edges and the inradius, 0 for a triangle without them, which gets no edge.
uniform vec4 _Color; // = 1 0.788 0.251 1
uniform vec4 _EdgeColor; // = 0.004 0 0.133 1
uniform float _Alpha;
uniform float _Offset; // = -1.5
uniform vec2 _TargetSize; // in pixels
uniform mat4 _WorldToClip;
uniform mat4 _ObjectToWorld;

#ifdef VERTEX
in vec3 position;
in vec4 tangent;
out vec2 place;
out vec3 edges; // in widths of the edge
void main() {
    float pixel = 2.0 / (_WorldToClip[0][0] * _TargetSize.x), scale = length(_ObjectToWorld[0].xyz);
    float width = min(max(5.0, 2.5 * pixel), 0.25 * tangent.w * scale); // a small place is more than its edge
    place = position.xy * 0.005;
    edges = tangent.w > 0.0 ? tangent.xyz * scale / width : vec3(2.0);
    gl_Position = _WorldToClip * _ObjectToWorld * vec4(position.xy, 0.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 place;
in vec3 edges;
out vec4 result;
void main() {
    float band = 1.0 - smoothstep(0.0, 0.3, abs(place.x + place.y - _Offset));
    float inside = min(edges.x, min(edges.y, edges.z));
    vec3 lit = mix(_Color.rgb, vec3(1.0), max(band * 0.5, 1.0 - smoothstep(1.8, 2.2, inside)));
    result = vec4(mix(_EdgeColor.rgb, lit, smoothstep(0.8, 1.2, inside)), _Alpha);
}
#endif
