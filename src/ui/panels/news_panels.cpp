/*
 * Fills two message panels from data held elsewhere. NewsPanel reads its notice once at the start,
 * from the launch or the lobby, and passes title and text through Told, which resolves dictionary
 * numbers. GainPanel asks the backpack for new gains each frame and adds them up in one row per
 * item.
 */
#include "ui/panels/news_panels.h"

#include "config/tables/tab_item.h"
#include "config/tables/tab_str_dictionary.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/text.h"
#include "lobby/user_account_data.h"
#include "lobby/user_game_data.h"
#include "ui/framework/ui_manager.h"
#include "ui/panels/common_tip.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

CLIENT_COMPONENT_FIELDS(NewsPanel, m_Title, m_Text, m_Date, m_PanelName, m_IsOfLaunch)
CLIENT_COMPONENT_METHODS(NewsPanel, Close)
CLIENT_COMPONENT_FIELDS(GainPanel, m_Row, m_Rows)
CLIENT_COMPONENT_METHODS(GainPanel, Close)

namespace {

// A text, or the number of one in the dictionary, which follows the player's language. What stands in its {0}
// comes on the next line.
std::string Told(const std::string& text) {
    // For "1234" and "Bob" on the next line, row 1234 is told with Bob in its {0}. Fewer than 10
    // digits always fit an int32_t, and a number without a row is shown as it stands.
    const std::string number = text.substr(0, text.find('\n'));
    const bool isNumber =
        !number.empty() && number.size() < 10 && number.find_first_not_of("0123456789") == number.npos;
    const int32_t id = isNumber ? Text::ToInt32(number) : 0;
    return TableManager::GetStrDictionaryByID(id, 0)
               ? TextHelper::GetStrDicByID(id, text.substr(std::min(number.size() + 1, text.size())))
               : text;
}

} // namespace

void NewsPanel::Start() {
    using Launch = UserAccountData;
    const UserGameData& lobby = UserGameData::Instance();
    m_Text->SetCodes(false); // it comes from outside
    m_Title->SetText(Told(m_IsOfLaunch ? Launch::NoticeTitle() : lobby.NoticeTitle));
    m_Text->SetText(Told(m_IsOfLaunch ? Launch::NoticeText() : lobby.NoticeText));
    m_Date->SetText(m_IsOfLaunch ? Launch::NoticeDate() : lobby.NoticeDate);
}

// A name that UIDefine doesn't know closes nothing.
void NewsPanel::Close() {
    if (const UIPathData* panel = UIDefine::Find(m_PanelName))
        UIManager::CloseUI(*panel);
}

void GainPanel::Start() {
    // The row is just the pattern for the copies, which Add switches on one by one.
    m_Row->SetActive(false);
    Update();
}

void GainPanel::Update() {
    // Takes batch after batch until none is left, so several gains within a frame appear together.
    while (const auto items = UserGameData::Instance().BackpackItemMgr().GainedItems()) {
        for (const BackpackItem& item : *items)
            Add(item);
        m_Rows->Reposition();
    }
}

void GainPanel::Add(const BackpackItem& item) {
    const Tab_Item* table = TableManager::GetItemByID(item.ItemId, 0);
    if (!table)
        return;
    // Looked up after the table check, so an unknown item leaves no empty entry behind.
    Gain& gain = m_Gains[item.ItemId];
    if (!gain.row) {
        gain.row = Node::Copy(m_Row, m_Rows->GetNode());
        gain.row->Find("Icon")->GetComponent<UISprite>()->SetSpriteName(table->Icon);
        gain.row->Find("Name")->GetComponent<UILabel>()->SetText(TextHelper::GetStrDicByID(table->NameTxtId));
        // Lets the player hold the row to read more about the item.
        gain.row->GetComponent<HeldTip>()->m_ItemId = item.ItemId;
        gain.row->SetActive(true);
    }
    // The same item again raises its row's count: 3 and then 2 show as +5.
    gain.count += item.ItemCount;
    gain.row->Find("Count")->GetComponent<UILabel>()->SetText("+" + std::to_string(gain.count));
}

void GainPanel::Close() {
    UIManager::CloseUI(UIDefine::GainItemMessageBoxPanel);
}

} // namespace client
