#pragma once

#include "engine/render/material.h"
#include "engine/scene/node.h"

namespace client {

// How a node's material looked when it was taken down. What the material lacks is none or zero.
struct MaterialData {
    Ref<Node> Transform;
    std::shared_ptr<client::Material> Material;
    bool IsShow = false; // the node's own setting, whatever stands above it
    std::shared_ptr<client::Shader> Shader;
    std::shared_ptr<client::Texture> Texture;
    client::Color Color, CampColor, OutlineColor, ShadowColor;
    float Brightness = 0, Saturation = 0, Contrast = 0;
};

namespace Utils {

// A new texture with each of the four channels converted, alpha too.
std::shared_ptr<Texture2D> ConvertTextureGammaToLinear(const std::shared_ptr<Texture2D>& texture);
std::shared_ptr<Texture2D> ConvertTextureLinearToGamma(const std::shared_ptr<Texture2D>& texture);

MaterialData InitMaterialInfo(Node* trans, const std::shared_ptr<Material>& material);

// So far to the right and ahead on the ground, as the scene's camera looks. Zero without one.
Vector3 GetSceneOffsetPosByUI(float offsetX, float offsetY);

} // namespace Utils

} // namespace client
