#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"

#include <functional>

namespace client {

// Gives the bytes of a file beside the one being read, or throws.
using FileReader = std::function<std::string(const std::string& name)>;

// Reads a glTF model (.glb, or .gltf with what it refers to) as it stands: one mesh with one sub-mesh and one
// material for each of the file's materials. Throws std::runtime_error with the model's name.
MeshPtr LoadModel(const std::string& name, std::string_view bytes, const FileReader& readFile = {});

} // namespace client
