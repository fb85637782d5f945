#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"

#include <functional>

namespace client {

// Reads a glTF model (.glb, or .gltf with what it refers to) as it stands: one mesh with one sub-mesh and one
// material for each of the file's materials. `readFile` gives the bytes of a file beside it, or throws.
// Throws std::runtime_error with the model's name.
using FileReader = std::function<std::string(const std::string& name)>;
MeshPtr LoadModel(const std::string& name, std::string_view bytes, const FileReader& readFile = {});

} // namespace client
