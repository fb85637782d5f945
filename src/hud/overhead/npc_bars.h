#pragma once

#include "event/listening.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_picture.h"

#include <map>
#include <set>

namespace client {

class Obj_Npc;

// What is left of beasts and boxes: for a while after each blow, or always, as their rows say. And how many
// waves of others a beast has called.
class NpcBars : public Component {
    CLIENT_COMPONENT(NpcBars, Component)
public:
    std::vector<Ref<Node>> m_NpcInfoHeadItems; // copied; a row chooses by its place
    Ref<Node> m_NpcInfoSummonedItem;           // copied

    void Awake() override;
    void AddPresent(); // those that were there before the panel
    void UpdateForNpc();

private:
    struct NpcInfoHead {
        Ref<Node> item;
        Ref<UISprite> hpSprite, hpBgSprite; // that behind follows more slowly
        float targetFillAmount = 1;
    };

    struct NpcInfoSummoned {
        Ref<Node> item;
        Ref<UILabel> waveLabel;
        Ref<UISprite> wavePercent; // until the next one
    };

    void Listen();
    void AddNpcInfoHead(Ref<Obj_Npc> npc);
    void AddNpcInfoSummoned(Ref<Obj_Npc> npc);
    void RemoveNpcInfoHead(int32_t objId);
    void UpdateForSummoned();
    static void UpdateNpcHeadInfo(NpcInfoHead& head, const Obj_Npc& npc, bool isNewlyShown);

    std::map<int32_t, NpcInfoHead> m_Heads; // by object
    std::map<int32_t, NpcInfoSummoned> m_Summoned;
    std::set<int32_t> m_AddedAhead; // whose own news are still to come
    Listening m_Listening;
};

} // namespace client
