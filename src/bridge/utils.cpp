/*
 * Registers the helper functions of Utils and one of TextHelper for scripts, as functions without
 * a receiver. Most entries name the C++ function directly, and two small adapters cover calls
 * whose form differs for scripts.
 */
#include "bridge/bridge.h"
#include "config/text/text_helper.h"
#include "engine/render/utils_render.h"
#include "engine/scene/utils_nodes.h"
#include "script/expose.h"
#include "ui/framework/utils_player_icon.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/utils_widgets.h"

namespace client {

namespace {

// Scripts have no lists to reuse.
void ResetBindDepthNoGC(const Node* resObject, const Node* newObj, int32_t offsetDepth, const Value&,
                        const Value&) {
    // The last two arguments are accepted and ignored, so the call does just what ResetBindDepth
    // does with the first three.
    Utils::ResetBindDepth(resObject, newObj, offsetDepth);
}

// A null label is passed over without an error.
void SetTimeDiffToLabel(UILabel* label, int32_t seconds) {
    if (label)
        label->SetText(TextHelper::GetFormatTimeHHMMSS(seconds));
}

} // namespace

// They join those of the lower layers under the same name.
void ExposeUtils() {
    // An empty local type gives Expose something to register the functions on; no object of it is
    // needed. The texts below have a tag of their own, which keeps the two tables apart.
    struct C {};
    using Vector = const Vector3&;
    // BindObjToParent and SetTransformLayer stand here twice with their signatures, since a name
    // alone can't tell which overload is meant.
    static constexpr ScriptMember members[] = {
        SCRIPT_FUNCTION(Utils, CreateObjToParent),
        SCRIPT_FUNCTION(Utils, CleanChildObj),
        SCRIPT_FUNCTION(Utils, BindObjToParent, void(Node*, Node*, Vector, Vector, Vector)),
        SCRIPT_FUNCTION(Utils, BindObjToParent,
                        Node * (const Node*, Node*, std::optional<std::string>, int32_t)),
        SCRIPT_FUNCTION(Utils, UnBindParentObj),
        SCRIPT_FUNCTION(Utils, ResetBindDepth),
        SCRIPT_CALL(C, "ResetBindDepthNoGC", &ResetBindDepthNoGC),
        SCRIPT_FUNCTION(Utils, SetTransformLayer, void(Node&, std::string_view)),
        SCRIPT_FUNCTION(Utils, SetTransformLayer, void(Node&, int32_t)),
        SCRIPT_FUNCTION(Utils, SetTransformActive),
        SCRIPT_FUNCTION(Utils, WorldPosToUIPos),
        SCRIPT_FUNCTION(Utils, GetTouchPosInverseToTransPos),
        SCRIPT_FUNCTION(Utils, GetSceneOffsetPosByUI),
        SCRIPT_FUNCTION(Utils, ConvertTextureGammaToLinear),
        SCRIPT_FUNCTION(Utils, ConvertTextureLinearToGamma),
        SCRIPT_FUNCTION(Utils, InitMaterialInfo),
        SCRIPT_FUNCTION(Utils, UpdateTextureSize),
        SCRIPT_FUNCTION(Utils, UpdatePlayerIcon),
        SCRIPT_FUNCTION(Utils, ReplacePlayerIconFromUISprite),
        SCRIPT_FUNCTION(Utils, UpdatePlayerIconFrame),
    };
    Expose<C>("Game.Utils", members);
    struct T {};
    static constexpr ScriptMember texts[] = {SCRIPT_CALL(T, "SetTimeDiffToLabel", &SetTimeDiffToLabel)};
    Expose<T>("Game.TextHelper", texts);
}

} // namespace client
