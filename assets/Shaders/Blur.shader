// What is opaque in the main texture, with wide soft edges.
#pragma blend none
uniform sampler2D _MainTex; // = white

#ifdef VERTEX
in vec3 position;
in vec2 uv0;
out vec2 place;
void main() {
    place = uv0;
    gl_Position = vec4(position, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 place;
out vec4 result;

void main() {
    vec2 reach = 5.0 / vec2(textureSize(_MainTex, 0));
    float sum = 0.0;
    for (int i = 0; i < 12; i++) {
        float turn = float(i) * 2.39996, away = sqrt((float(i) + 0.5) / 12.0);
        sum += texture(_MainTex, place + vec2(cos(turn), sin(turn)) * away * reach).a;
    }
    result = vec4(1.0, 1.0, 1.0, sum / 12.0);
}
#endif
