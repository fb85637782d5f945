/*
 * Shows either the words for a win or a box for a fall, with up to three lines: what happened, the
 * final place and the cause. RequestShowMessage picks one and, on a win, closes the battle's own
 * UI; ShowFall fills the lines, stacks them and fits the box to them. It also leaves the distance
 * from the lower edge in m_Above, which Update applies each frame. While m_IsWon is set,
 * LateUpdate keeps the neighbouring panels hidden.
 */
#include "hud/tips/battle_result_tip.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/modes/combat_logic_base.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/text/text_helper.h"
#include "core/utils_hex.h"
#include "hud/map/little_map_logic.h"
#include "hud/tips/battle_kill_tip.h"
#include "show/camera/camera_controller.h"
#include "show/scene/scene_show_manager.h"
#include "show/voice/voice_manager.h"
#include "ui/framework/ui_manager.h"
#include "ui/panels/message_box.h"
#include "ui/toolkit/ui_layout.h"

#include <tuple>

namespace client {

CLIENT_COMPONENT_FIELDS(BattleResultTipManager, m_Label, m_Fallen, m_FallenLabel, m_Place, m_Reason)

namespace {

void Write(UILabel& label, int32_t text, const std::string& color, const std::string& outline) {
    label.SetText(TextHelper::GetStrDicByID(text));
    label.SetColor(Utils::GetColorForHex(color));
    label.SetEffect(UITextEffect::OUTLINE, Utils::GetColorForHex(outline));
}

// How far the player has come, once nobody of his side can change it; else nothing.
std::string FinalPlace() {
    const CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    const PlayerCombatData* own = books.GetMainPlayerData();
    // In a PK mode his own elimination settles it. Elsewhere his whole team must be out, since a
    // teammate who still fights can change the rank. Without data of his own there is no place
    // either.
    const bool isOut = own != nullptr && own->IsEliminated() &&
                       (CombatUtil::IsCurrentModePK() || books.CheckTeamEliminated(own->TeamType));
    if (!isOut)
        return "";
    const CombatLogic_Base::Waves waves = CombatManager::Instance().CombatLogic()->GetWaves();
    // A mode that counts waves tells how many were overcome; with a count of 0 the rank is told
    // instead.
    return waves.count > 0 ? TextHelper::GetStrDicByID(TextId::WAVES_OVERCOME, waves.overcome, waves.count)
                           : TextHelper::GetStrDicByID(TextId::PLACE, books.GetPlayerRank(own->Guid));
}

} // namespace

void BattleResultTipManager::RequestShowMessage(bool showSuccess, bool canRevive) {
    if (!m_Label)
        return;
    m_IsWon = showSuccess;
    m_Label->GetNode()->SetActive(showSuccess);
    m_Fallen->GetNode()->SetActive(!showSuccess);
    if (!showSuccess)
        return ShowFall(canRevive);
    Write(*m_Label, GlobalConfig::PlayerWinTipId(), GlobalConfig::PlayerWinTextColor(),
          GlobalConfig::PlayerWinOutlineColor());
    UIManager::CloseBattleBaseUI();
    CMessageBoxLogic::CloseBox(); // which may ask whether he leaves
}

void BattleResultTipManager::ShowFall(bool canRevive) {
    // From the lower edge, and above the buttons that are there for voices and for watching one's team.
    constexpr float ABOVE_EDGE = 120, ABOVE_BUTTONS = 196, EDGE = 14;
    if (canRevive)
        Write(*m_FallenLabel, GlobalConfig::PlayerDeadCanReviveTipId(),
              GlobalConfig::PlayerDeadCanReviveTextColor(), GlobalConfig::PlayerDeadCanReviveOutlineColor());
    else
        Write(*m_FallenLabel, GlobalConfig::PlayerDeadTipId(), GlobalConfig::PlayerDeadTextColor(),
              GlobalConfig::PlayerDeadOutlineColor());
    CameraController* camera = SceneShowManager::Instance().GetCameraController();
    if (camera && !canRevive) // he sees no more as a ghost does
        camera->CloseGrayEffect();
    const std::string reason = BattleKillTipManager::OwnFall();
    const std::string place = canRevive ? "" : FinalPlace();
    m_Place->SetText(place);
    m_Reason->SetText(reason);
    // The box's origin is taken as its middle. With all three lines the height is 28 + 40 + 60 +
    // 40 = 168, y starts at 84 - 14 = 70, and the lines centre on 50, 0 and -50. Without a place
    // the height is 108 and the other two centre on 20 and -20, because a hidden line adds no
    // height and doesn't move y.
    const std::tuple<UILabel*, bool, float> lines[] = {
        {m_FallenLabel, true, 40}, {m_Place, !place.empty(), 60}, {m_Reason, !reason.empty(), 40}};
    float height = 2 * EDGE;
    for (const auto& [line, isShown, lineHeight] : lines) {
        line->GetNode()->SetActive(isShown);
        height += isShown ? lineHeight : 0;
    }
    m_Fallen->SetHeight(static_cast<int32_t>(height));
    for (float y = height / 2 - EDGE; const auto& [line, isShown, lineHeight] : lines) {
        line->GetNode()->SetLocalPosition({0, y - lineHeight / 2, 0});
        y -= isShown ? lineHeight : 0;
    }
    // No final place and no revival is taken to mean that his team fights on and he watches, so
    // room is left for those buttons; a voice service needs the same room.
    const bool isWatching = place.empty() && !canRevive;
    m_Above = isWatching || VoiceManager::HasService() ? ABOVE_BUTTONS : ABOVE_EDGE;
}

void BattleResultTipManager::Update() {
    constexpr Vector2 BESIDE_MAP{-296, 222}; // and above the news that stand there
    // Set anew each frame, because the big map can open or close while the box stands.
    if (auto* anchor = m_Fallen ? m_Fallen->GetNode()->GetComponent<UIAnchor>() : nullptr)
        anchor->m_Offset = LittleMapLogic::IsBigMapOpen() ? BESIDE_MAP : Vector2{0, m_Above};
}

// News of a battle that is won can wait for its result.
void BattleResultTipManager::LateUpdate() {
    if (!m_IsWon || !GetNode()->Parent())
        return;
    // Repeated each frame, so that a panel opened after the win is hidden too. Its own node is
    // left out, or the result would vanish with the rest.
    for (Node* panel : GetNode()->Parent()->Children())
        if (panel != GetNode())
            panel->SetActive(false);
}

} // namespace client
