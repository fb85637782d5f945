/*
 * Fills the labels of two message panels. In Awake each panel gives its inherited queue one action
 * that writes a message's text and one that closes the panel; the queue decides when they run.
 */
#include "hud/tips/text_tips.h"

#include "config/text/text_helper.h"
#include "ui/framework/ui_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(BattleNoticeTipManager, m_wordLabel)
CLIENT_COMPONENT_FIELDS(PlayerOperationTipManager, m_wordLabel)

namespace {

// A text that wants other arguments than it gets leaves what stood there.
void ShowText(UILabel* label, const MessageTipQueue::MessageBox& message, bool isFormatted) {
    if (!label)
        return;
    const Tab_MessageBox& row = *message.table;
    try {
        // The text is built before SetText is called, so a FormatError leaves the label untouched
        // and only goes to the log.
        label->SetText(isFormatted ? TextHelper::GetStrDicByID(row.Message, Args(message.objects))
                                   : TextHelper::GetStrDicByID(row.Message));
    } catch (const FormatError& error) {
        LogUtil::ErrorLog(
            "StrDictionary.txt error: Format error of Id {0} item. getting args size was {1}\n{2}", row.Id,
            int32_t(message.objects.size()), error.what());
    }
}

} // namespace

void BattleNoticeTipManager::Awake() {
    UIControllerBase::Awake();
    m_Queue.ShowMessageAction = [this](const auto& message) {
        ShowText(m_wordLabel, message, !message.objects.empty()); // else it may have braces of its own
    };
    m_Queue.CloseMessageAction = [] { UIManager::CloseUI(UIDefine::BattleNoticeTip); };
}

void PlayerOperationTipManager::Awake() {
    UIControllerBase::Awake();
    // Formats even when there are no arguments, unlike the battle notices.
    m_Queue.ShowMessageAction = [this](const auto& message) { ShowText(m_wordLabel, message, true); };
    m_Queue.CloseMessageAction = [] { UIManager::CloseUI(UIDefine::PlayerOperationTip); };
}

} // namespace client
