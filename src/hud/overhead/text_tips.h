#pragma once

#include "event/event_records.h"
#include "event/listening.h"
#include "ui/toolkit/copy_pool.h"
#include "ui/toolkit/ui_label.h"

namespace client {

// News of the own tribe, in the middle of the screen for two seconds each, and the wave of a challenge.
class TextTips : public Component {
    CLIENT_COMPONENT(TextTips, Component)
public:
    Ref<Node> m_TextTipRes; // copied; its tweens let it rise and fade
    Ref<Node> m_WaveNumItem;
    Ref<UILabel> m_WaveNumLabel;

    void Awake() override;
    void Update() override;
    void ShowCommonTextInfo(const std::string& text);

private:
    void Listen();
    static void Raise(Node& tip, float height);
    void OnOpenEmptyHeap(std::string text) { ShowCommonTextInfo(text); }
    void OnShowCommmonTextTip(std::string text) { ShowCommonTextInfo(text); }
    void OnMainPlayerMainWeaponLevelUp(Events::WeaponLevelUp event);
    void OnMainPlayerSubWeaponUnlock(int32_t nameId);
    void OnMainPlayerSubWeaponPick(int32_t nameId);
    void OnMainPlayerSubWeaponPickAgain(int32_t nameId, bool isInHand);
    void ShowTribeWaveNum(std::string text);

    CopyPool m_Pool;
    std::vector<std::pair<Ref<Node>, float>> m_Shown; // with the time when each goes
    Listening m_Listening;
};

} // namespace client
