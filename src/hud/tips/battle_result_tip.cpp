#include "hud/tips/battle_result_tip.h"

#include "config/settings/global_config.h"
#include "config/text/text_helper.h"
#include "core/utils_hex.h"

namespace client {

CLIENT_COMPONENT_FIELDS(BattleResultTipManager, m_Label)

void BattleResultTipManager::RequestShowMessage(bool showSuccess, bool canRevive) {
    if (!m_Label)
        return;
    const auto show = [&](int32_t text, const std::string& color, const std::string& outline) {
        m_Label->SetText(TextHelper::GetStrDicByID(text));
        m_Label->SetColor(Utils::GetColorForHex(color));
        m_Label->SetEffect(UITextEffect::OUTLINE, Utils::GetColorForHex(outline));
    };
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
