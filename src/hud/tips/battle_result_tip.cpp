#include "hud/tips/battle_result_tip.h"

#include "config/settings/global_config.h"
#include "config/text/text_helper.h"
#include "core/utils_hex.h"
#include "hud/tips/battle_kill_tip.h"

namespace client {

CLIENT_COMPONENT_FIELDS(BattleResultTipManager, m_Label, m_Reason)

void BattleResultTipManager::RequestShowMessage(bool showSuccess, bool canRevive) {
    if (!m_Label)
        return;
    const auto show = [&](int32_t text, const std::string& color, const std::string& outline) {
        m_Label->SetText(TextHelper::GetStrDicByID(text));
        m_Label->SetColor(Utils::GetColorForHex(color));
        m_Label->SetEffect(UITextEffect::OUTLINE, Utils::GetColorForHex(outline));
    };
    if (m_Reason) {
        const std::string reason = showSuccess ? "" : BattleKillTipManager::OwnFall();
        m_Reason->SetText(reason);
        m_Reason->GetNode()->SetActive(!reason.empty());
    }
    if (showSuccess)
        show(GlobalConfig::PlayerWinTipId(), GlobalConfig::PlayerWinTextColor(),
             GlobalConfig::PlayerWinOutlineColor());
    else if (canRevive)
        show(GlobalConfig::PlayerDeadCanReviveTipId(), GlobalConfig::PlayerDeadCanReviveTextColor(),
             GlobalConfig::PlayerDeadCanReviveOutlineColor());
    else
        show(GlobalConfig::PlayerDeadTipId(), GlobalConfig::PlayerDeadTextColor(),
             GlobalConfig::PlayerDeadOutlineColor());
}

} // namespace client
