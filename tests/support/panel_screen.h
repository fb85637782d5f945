#pragma once

#include "config/settings/global_config.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/clock.h"
#include "core/profiler_helper.h"
#include "engine/assets/bundled_assets.h"
#include "engine/assets/resource_manager.h"
#include "engine/platform/window.h"
#include "engine/scene/coroutine_helper.h"
#include "engine/scene/node_tree.h"
#include "event/async_show_center.h"
#include "lobby/user_account_data.h"
#include "support/error_lines.h"
#include "support/whole_frames.h"
#include "ui/framework/ui_manager.h"
#include "ui/toolkit/ui_label.h"

#include <gmock/gmock.h>

#include <fstream>
#include <optional>

namespace client {

class RoutineHost : public Component {
    CLIENT_COMPONENT(RoutineHost, Component)
};

// The interface with this build's packed data, on a screen of that size. With RENDER_PICTURES=folder it is
// drawn too, and Keep saves what shows.
class PanelScreen {
public:
    PanelScreen(int32_t width, int32_t height);
    ~PanelScreen();

    void Run(int32_t frames); // of a thirtieth of a second, with their show actions
    void Keep(const std::string& name);

    // Every text that is cut off, too small to read, out of its frame or over another one, and every widget
    // that leaves the screen, a line for each.
    std::string Faults() const;

private:
    WholeFrames m_WholeFrames;
    BundledAssets m_Assets;
    std::optional<Window> m_Window;
    HeadlessDisplay m_Headless;
    int32_t m_Width, m_Height;
    Ref<Node> m_Root;
};

} // namespace client
