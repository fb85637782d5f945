#pragma once

#include "engine/scene/world.h"
#include "support/error_lines.h"

#include <gmock/gmock.h>

namespace client {

// Every test starts and ends with an empty world.
class SceneTest : public testing::Test {
protected:
    SceneTest() { World::Clear(); }
    ~SceneTest() override { World::Clear(); }
};

} // namespace client
