#pragma once

#include "application_fixture.h"

#include "app/client_data.h"
#include "core/clock.h"
#include "engine/platform/screen.h"
#include "engine/platform/window.h"

namespace client {

// The application with the game's own data, to be steered by fingers on its screen of 1280 by 720.
class SteeredFixture : public ApplicationFixture {
protected:
    SteeredFixture() {
        Clock::SetFixedDelta(1.0f / 30);
        Engine::SetDisplay(&m_Display);
    }
    ~SteeredFixture() override {
        Engine::SetDisplay(nullptr);
        Clock::SetFixedDelta(0);
    }

    void SetUp() override {
        Screen::SetSize(1280, 720);
        ClientData::PrepareScripts();
        ApplicationFixture::SetUp();
        ASSERT_TRUE(Launch());
    }

    HeadlessDisplay m_Display;
};

} // namespace client
