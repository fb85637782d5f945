#pragma once

#include "ui/toolkit/ui_picture.h"

namespace client {

class ImpactAction;

// What works on the player and for how long: harm first, then what ends soonest. The setting
// BuffIconLimintCount says how many show at most.
class BuffIconBar : public Component {
    CLIENT_COMPONENT(BuffIconBar, Component)
public:
    std::vector<Ref<Node>> m_Places;      // each with "Icon", and its time in "Bad/Time" and "Good/Time"
    std::vector<std::string> m_HarmIcons; // pictures of what harms

    void Update() override;

private:
    struct Buff {
        std::string_view icon;
        bool isHarm = false;
        int32_t left = 0; // milliseconds
        float part = 1;   // of its time that is left
    };
    void Collect();
    void Add(const ImpactAction& impact);
    static void Show(Node& place, const Buff& buff);

    std::vector<Buff> m_Buffs; // in the order in which they show
};

} // namespace client
