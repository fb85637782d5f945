#pragma once

#include "core/math/float_types.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace client {

class Node;

// Making, placing and switching nodes. None of them minds a node that is missing where not said otherwise.
namespace Utils {

// A new empty node at the parent's own place.
Node* CreateObjToParent(Node* parentTrans, std::string name);
void CleanChildObj(Node* resObject); // destroys what stands below, at the end of the frame
// The rotation is in degrees.
void BindObjToParent(Node* resTrans, Node* parentTrans, const Vector3& localPosition,
                     const Vector3& localRotation, const Vector3& localScale);
void UnBindParentObj(Node* resObject); // it stays where it is in the world

// Of the node, which must be there, and of everything below. A layer that doesn't exist changes nothing.
void SetTransformLayer(Node& trans, std::string_view strLayer);
void SetTransformLayer(Node& trans, int32_t nLayer);
void SetTransformActive(Node* trans, bool isActive); // its direct children, not the node itself
void SetShown(Node* node, bool isShown);             // one that a template leaves out is skipped

} // namespace Utils

} // namespace client
