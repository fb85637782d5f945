/*
 * Holds one size, density and safe area for the whole process, with 1280 by 720 until SetSize is
 * called. SetSize drops the safe area, so SetSafeArea has to come after it; an all-zero area means
 * the whole screen.
 */
#include "engine/platform/screen.h"

namespace client {

static int32_t s_Width = 1280, s_Height = 720;
static float s_Dpi = 0;
static Screen::Area s_SafeArea; // empty: the whole screen

int32_t Screen::Width() {
    return s_Width;
}
int32_t Screen::Height() {
    return s_Height;
}
float Screen::Dpi() {
    return s_Dpi;
}

Screen::Area Screen::SafeArea() {
    return s_SafeArea == Area() ? Area{0, 0, float(s_Width), float(s_Height)} : s_SafeArea;
}

void Screen::SetSize(int32_t width, int32_t height) {
    s_Width = width;
    s_Height = height;
    s_SafeArea = {}; // it was that of another size
}

void Screen::SetDpi(float dpi) {
    s_Dpi = dpi;
}
void Screen::SetSafeArea(const Area& area) {
    s_SafeArea = area;
}

} // namespace client
