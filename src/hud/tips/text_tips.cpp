#include "hud/tips/text_tips.h"

#include "config/text/text_helper.h"
#include "ui/framework/ui_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(BattleNoticeTipManager, m_wordLabel)
CLIENT_COMPONENT_FIELDS(PlayerOperationTipManager, m_wordLabel)

namespace {

// Without arguments the text stands as it is, braces included. A text that wants others than it gets leaves
// what stood there.
void ShowText(UILabel* label, const MessageTipQueue::MessageBox& message) {
    if (!label)
        return;
    const Tab_MessageBox& row = *message.table;
    try {
        label->SetText(message.objects.empty()
                           ? TextHelper::GetStrDicByID(row.Message)
                           : TextHelper::GetStrDicByID(row.Message, Args(message.objects)));
    } catch (const FormatError& error) {
        LogUtil::ErrorLog(
            "StrDictionary.txt error: Format error of Id {0} item. getting args size was {1}\n{2}", row.Id,
            int32_t(message.objects.size()), error.what());
    }
}

} // namespace

void BattleNoticeTipManager::Awake() {
    UIControllerBase::Awake();
    m_Queue.ShowMessageAction = [this](const auto& message) { ShowText(m_wordLabel, message); };
    m_Queue.CloseMessageAction = [] { UIManager::CloseUI(UIDefine::BattleNoticeTip); };
}

void PlayerOperationTipManager::Awake() {
    UIControllerBase::Awake();
    m_Queue.ShowMessageAction = [this](const auto& message) { ShowText(m_wordLabel, message); };
    m_Queue.CloseMessageAction = [] { UIManager::CloseUI(UIDefine::PlayerOperationTip); };
}

} // namespace client
