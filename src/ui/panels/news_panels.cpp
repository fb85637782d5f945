#include "ui/panels/news_panels.h"

#include "config/tables/tab_item.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "engine/scene/utils_nodes.h"
#include "lobby/user_game_data.h"
#include "ui/framework/ui_manager.h"
#include "ui/panels/common_tip.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

CLIENT_COMPONENT_FIELDS(NewsPanel, m_Title, m_Text, m_Date, m_PanelName)
CLIENT_COMPONENT_METHODS(NewsPanel, Close)
CLIENT_COMPONENT_FIELDS(GainPanel, m_Row, m_Rows)
CLIENT_COMPONENT_METHODS(GainPanel, Next)

void NewsPanel::Start() {
    const UserGameData& news = UserGameData::Instance();
    m_Text->SetCodes(false); // it comes from outside
    m_Title->SetText(news.NoticeTitle);
    m_Text->SetText(news.NoticeText);
    m_Date->SetText(news.NoticeDate);
}

void NewsPanel::Close() {
    if (const UIPathData* panel = UIDefine::Find(m_PanelName))
        UIManager::CloseUI(*panel);
}

void GainPanel::Start() {
    m_Row->SetActive(false);
    ShowBatch();
}

void GainPanel::Next() {
    if (!ShowBatch())
        UIManager::CloseUI(UIDefine::GainItemMessageBoxPanel);
}

bool GainPanel::ShowBatch() {
    const auto items = UserGameData::Instance().BackpackItemMgr().GainedItems();
    if (!items)
        return false;
    Utils::SetTransformActive(m_Rows->GetNode(), false);
    Utils::CleanChildObj(m_Rows->GetNode());
    for (const BackpackItem& item : *items) {
        const Tab_Item* table = TableManager::GetItemByID(item.ItemId, 0);
        if (!table)
            continue;
        Node* row = Node::Copy(m_Row, m_Rows->GetNode());
        row->Find("Icon")->GetComponent<UISprite>()->SetSpriteName(table->Icon);
        row->Find("Name")->GetComponent<UILabel>()->SetText(TextHelper::GetStrDicByID(table->NameTxtId));
        row->Find("Count")->GetComponent<UILabel>()->SetText("+" + std::to_string(item.ItemCount));
        row->GetComponent<HeldTip>()->m_ItemId = item.ItemId;
        row->SetActive(true);
    }
    m_Rows->Reposition();
    return true;
}

} // namespace client
