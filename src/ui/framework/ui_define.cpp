/*
 * Defines the constants of the panel table and finds them by name, expanding the same table first
 * into definitions and then into a chain of comparisons.
 */
#include "ui/framework/ui_define.h"

namespace client {

#define PANEL(Field, Path, Layer, IsDestroyed, IsAsync)                                                      \
    const UIPathData UIDefine::Field{Path, UITYPE::Layer, IsDestroyed, IsAsync};
UI_PANELS(PANEL)
#undef PANEL

const UIPathData* UIDefine::Find(std::string_view name) {
#define PANEL(Field, ...)                                                                                    \
    if (name == #Field)                                                                                      \
        return &Field;
    UI_PANELS(PANEL)
#undef PANEL
    auto found = UIPathData::DicUIName().find(name);
    // The pointer leads into the dictionary, so the caller doesn't own it.
    return found == UIPathData::DicUIName().end() ? nullptr : &found->second;
}

} // namespace client
