#pragma once

#include "engine/render/material.h"
#include "engine/render/model.h"

#include <functional>

namespace client {

// Gives the bytes of a file beside the one being read, or throws.
using FileReader = std::function<std::string(const std::string& name)>;

// Reads a glTF model (.glb, or .gltf with what it refers to): one mesh with one sub-mesh and one material for
// each of the file's materials. With skins or animations in it, or "hasBones" among its extras, its nodes
// become bones. An animation goes round unless its extras name another wrap mode, as in {"wrap": "ONCE"}.
// Throws std::runtime_error with the model's name.
ModelPtr LoadModel(const std::string& name, std::string_view bytes, const FileReader& readFile = {});

} // namespace client
