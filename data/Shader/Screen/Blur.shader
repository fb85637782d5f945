# Softens a camera's picture. Pass 0 makes it smaller, 1 and 2 blur it upright and across, 3 and 4 do so with fewer
# steps, and 5 tints it. _Parameter.x and .y are how far it is spread to either side, in pixels.
texture _MainTex black
vector _Parameter 1 -1 0 0
color _ColorCorrection 1 1 1 1
depth off
fog off
fragment
vec4 Fragment() { // each pixel of the smaller picture from four places
    vec2 quarter = 0.5 / vec2(textureSize(_MainTex, 0));
    return (texture(_MainTex, uv + quarter) + texture(_MainTex, uv - quarter) +
            texture(_MainTex, uv + quarter * vec2(1, -1)) + texture(_MainTex, uv + quarter * vec2(-1, 1))) * 0.25;
}
pass
depth off
fog off
fragment
vec4 Along(vec2 way, float count) {
    vec2 pixel = way / vec2(textureSize(_MainTex, 0));
    vec4 sum = texture(_MainTex, uv) * 0.25;
    float total = 0.25;
    for (float i = 1.0; i <= count; ++i) {
        float weight = 0.25 * exp(-i * i / (count * count) * 2.0);
        sum += texture(_MainTex, uv + pixel * (_Parameter.x * i / count)) * weight;
        sum += texture(_MainTex, uv + pixel * (_Parameter.y * i / count)) * weight;
        total += weight * 2.0;
    }
    return sum / total;
}
vec4 Fragment() { return Along(vec2(0, 1), 3.0); }
pass
depth off
fog off
fragment
vec4 Along(vec2 way, float count) {
    vec2 pixel = way / vec2(textureSize(_MainTex, 0));
    vec4 sum = texture(_MainTex, uv) * 0.25;
    float total = 0.25;
    for (float i = 1.0; i <= count; ++i) {
        float weight = 0.25 * exp(-i * i / (count * count) * 2.0);
        sum += texture(_MainTex, uv + pixel * (_Parameter.x * i / count)) * weight;
        sum += texture(_MainTex, uv + pixel * (_Parameter.y * i / count)) * weight;
        total += weight * 2.0;
    }
    return sum / total;
}
vec4 Fragment() { return Along(vec2(1, 0), 3.0); }
pass
depth off
fog off
fragment
vec4 Along(vec2 way, float count) {
    vec2 pixel = way / vec2(textureSize(_MainTex, 0));
    vec4 sum = texture(_MainTex, uv) * 0.25;
    float total = 0.25;
    for (float i = 1.0; i <= count; ++i) {
        float weight = 0.25 * exp(-i * i / (count * count) * 2.0);
        sum += texture(_MainTex, uv + pixel * (_Parameter.x * i / count)) * weight;
        sum += texture(_MainTex, uv + pixel * (_Parameter.y * i / count)) * weight;
        total += weight * 2.0;
    }
    return sum / total;
}
vec4 Fragment() { return Along(vec2(0, 1), 2.0); }
pass
depth off
fog off
fragment
vec4 Along(vec2 way, float count) {
    vec2 pixel = way / vec2(textureSize(_MainTex, 0));
    vec4 sum = texture(_MainTex, uv) * 0.25;
    float total = 0.25;
    for (float i = 1.0; i <= count; ++i) {
        float weight = 0.25 * exp(-i * i / (count * count) * 2.0);
        sum += texture(_MainTex, uv + pixel * (_Parameter.x * i / count)) * weight;
        sum += texture(_MainTex, uv + pixel * (_Parameter.y * i / count)) * weight;
        total += weight * 2.0;
    }
    return sum / total;
}
vec4 Fragment() { return Along(vec2(1, 0), 2.0); }
pass
depth off
fog off
fragment
vec4 Fragment() { return texture(_MainTex, uv) * _ColorCorrection; }
