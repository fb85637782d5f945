#pragma once

#include "application_fixture.h"

#include "app/client_data.h"
#include "core/clock.h"

namespace client {

// An application that stands in the lobby, with the game's own data. All its frames take equally long.
class LaunchedFixture : public ApplicationFixture {
protected:
    explicit LaunchedFixture(float delta = 1.0f / 30) { Clock::SetFixedDelta(delta); } // seconds
    ~LaunchedFixture() override { Clock::SetFixedDelta(0); }

    void SetUp() override {
        ClientData::PrepareScripts();
        ApplicationFixture::SetUp();
        ASSERT_TRUE(Launch());
    }
};

} // namespace client
