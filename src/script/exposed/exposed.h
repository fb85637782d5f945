#pragma once

// What the lower layers show to the scripts. Higher layers expose their own classes themselves.
namespace client {

void ExposeFoundations();
void ExposeSettings();
void ExposeTables();
void ExposeByteBuffer();

inline void ExposeLowerLayers() {
    ExposeFoundations();
    ExposeSettings();
    ExposeTables();
    ExposeByteBuffer();
}

} // namespace client
