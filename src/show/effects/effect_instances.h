#pragma once

#include "engine/render/material.h"
#include "engine/scene/node.h"

#include <vector>

namespace client {

// Effects that belong to something else than the players of effects: made from their rows, and theirs to
// keep.
namespace EffectInstances {

// Below the parent, placed and turned as the row says. None, and a line in the log, where it can't be made.
Node* Create(int32_t effectId, Node* parent);
// One that is only copied from, hidden below a node shared by all that ask for it.
Node* Template(int32_t effectId);
void GiveBack(Ref<Node>& effect);

std::vector<MaterialPtr> OwnMaterials(const Node* effect); // of all that is drawn below
// As many of the usual names of a colour as the material knows.
void SetColor(Material& material, const Color& color);

} // namespace EffectInstances

} // namespace client
