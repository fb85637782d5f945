# Ground that is about to hurt. Its stripes go on from one area into the next, so that several are one; and so does
# their rim, since an area hides what lies just below it.
color _Color 1 0.49 0.04 0.5
color _StripeColor 1 0.78 0.4 0.5
queue 2994
blend alpha
cull off
fog off
fragment
vec4 Fragment() {
    float across = (position.x + position.z) * 0.8;
    float beyond = abs(fract(across) - 0.5) - 0.2; // two fifths are striped
    return mix(_Color, _StripeColor, clamp(0.5 - beyond / fwidth(across), 0.0, 1.0));
}
pass
queue 2995
blend alpha
depth write
cull off
fog off
fragment
vec4 Fragment() { return vec4(0); }
