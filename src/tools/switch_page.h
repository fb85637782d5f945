#pragma once

#include "engine/scene/node.h"

#include <functional>
#include <string>
#include <vector>

namespace client {

class UILabel;

// A page of the developers' console, whose buttons tell a state and change it.
class SwitchPage : public Component {
    CLIENT_COMPONENT(SwitchPage, Component)
public:
    Ref<Node> m_Button; // copied for each; the grid above it places them

    // For tests too: presses the button whose text begins so. False when there is none.
    bool Press(std::string_view text);

    void Start() override;
    void Update() override;

protected:
    struct Switch {
        std::function<std::string()> text;
        std::function<void()> press;
        std::function<bool()> isThere; // none: always
    };
    virtual std::vector<Switch> Switches() { return {}; }

    static std::string OnOff(std::string_view name, bool isOn, const char* on = "On",
                             const char* off = "Off") {
        return std::string(name) + (isOn ? on : off);
    }

private:
    struct Shown {
        Switch entry;
        Ref<Node> node;
        Ref<UILabel> label;
    };
    void Make();
    std::vector<Shown> m_Shown;
    bool m_IsMade = false;
};

} // namespace client
