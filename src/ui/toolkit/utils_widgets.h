#pragma once

#include "ui/toolkit/ui_picture.h"

#include <algorithm>
#include <optional>

// The operations on nodes that know of widgets; engine/scene/utils_nodes.h has the others.
namespace client::Utils {

// A copy of the template at the parent's place; none when either is missing. Its widgets lie `resetUIDepth`
// above the template's. Without a name it keeps that of a copy.
Node* BindObjToParent(const Node* resObject, Node* parentObject, std::optional<std::string> name = {},
                      int32_t resetUIDepth = 0);

// Puts a copy's widgets `offsetDepth` above the template's. Without a widget on both nodes themselves nothing
// changes; when one has more widgets below than the other, those keep their depths.
void ResetBindDepth(const Node* resObject, const Node* newObj, int32_t offsetDepth);
// For many copies in a frame: the caller's lists are filled anew, so that nothing is allocated.
void ResetBindDepthNoGC(const Node* resObject, const Node* newObj, int32_t offsetDepth,
                        std::vector<UIWidget*>& resChildren, std::vector<UIWidget*>& objChildren);

// Fits a picture of texWidth by texHeight into the space and keeps its proportions: it fills the width, a
// tall one the height. With `fitTexture` one that fits is shown as large as it is, but not below the minimum.
void UpdateTextureSize(UITexture& textureComponent, int32_t width, int32_t height, int32_t texWidth,
                       int32_t texHeight, bool fitTexture, Vector2 fitTextureMinSize);

// The place, or as far that way as the radius allows: a knob in its ring.
inline Vector2 HeldWithin(Vector2 place, Vector2 centre, float radius) {
    return Distance(place, centre) <= radius ? place : centre + Normalized(place - centre) * radius;
}

// What one cell of a row shows of a share that fills them one after the other, from 0 to 1.
inline float ShareOfCell(float share, int32_t cell, int32_t count) {
    return std::clamp(share * static_cast<float>(count) - static_cast<float>(cell), 0.0f, 1.0f);
}

// Where a place in the scene shows in the interface's space. Zero while either camera is missing.
Vector3 WorldPosToUIPos(const Vector3& origin);
// The current touch beside `trans`, in its parent's space as long as the node is neither turned nor scaled.
// Zero without a touch.
Vector3 GetTouchPosInverseToTransPos(const Node* trans);

} // namespace client::Utils
