#include "hud/overhead/npc_bars.h"

#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/world/obj_range.h"
#include "config/settings/utils_settings.h"
#include "config/tables/tab_obj_npc_base_attr.h"
#include "core/log_util.h"
#include "event/event_define.h"
#include "hud/shown_place.h"

namespace client {

CLIENT_COMPONENT_FIELDS(NpcBars, m_NpcInfoHeadItems)

static constexpr float FILL_SPEED = 0.05f; // of the gap, each frame

void NpcBars::HandleEvents(bool isHandled) {
    CCEventDefine::UI_AddNpcInfoHead.SetHandled<&NpcBars::AddNpcInfoHead>(this, isHandled);
    CCEventDefine::UI_RemoveNpcInfoHead.SetHandled<&NpcBars::RemoveNpcInfoHead>(this, isHandled);
}

void NpcBars::AddPresent() {
    for (Obj_Npc* npc : ObjRange<Obj_Npc>()) {
        if (!m_Heads.contains(npc->ObjID()))
            AddNpcInfoHead(npc);
    }
}

void NpcBars::AddNpcInfoHead(Ref<Obj_Npc> npc) {
    if (!npc || npc->MaxHp() <= 0 || !npc->CanAddBloodUI())
        return;
    if (m_NpcInfoHeadItems.empty()) {
        LogUtil::ErrorLog("add npc blood UI error item count is 0");
        return;
    }
    if (m_Heads.contains(npc->ObjID())) {
        LogUtil::ErrorLog("npc dict contain {0} True", npc->ObjID());
        return;
    }
    size_t look = npc->Row() ? size_t(npc->Row()->UIBloodIndex) : 0;
    if (look >= m_NpcInfoHeadItems.size()) {
        LogUtil::WarningLog("add npc blood UI error index {0} can not be found", int32_t(look));
        look = 0;
    }
    NpcInfoHead head;
    head.item = Node::Copy(m_NpcInfoHeadItems[look].Get(), GetNode());
    if (const Node* hp = head.item->Find("Info/Hp"))
        head.hpSprite = hp->GetComponent<UISprite>();
    if (const Node* behind = head.item->Find("Info/Hp/Bg"))
        head.hpBgSprite = behind->GetComponent<UISprite>();
    m_Heads.emplace(npc->ObjID(), head);
}

void NpcBars::RemoveNpcInfoHead(int32_t objId) {
    const auto found = m_Heads.find(objId);
    if (found == m_Heads.end())
        return;
    if (found->second.item)
        found->second.item->Destroy();
    m_Heads.erase(found);
}

void NpcBars::UpdateForNpc() {
    for (auto& [id, head] : m_Heads) {
        if (ProfilerHelper::IsElapsedTimeOverLimit())
            return;
        const Obj_Npc* npc = ObjManager::Instance().FindNpcObjInScene(id);
        const bool isShown = npc != nullptr && !npc->IsDie() && npc->CanShowBloodUI() && CanViewInScene(*npc);
        const bool isNewlyShown = isShown && !head.item->IsActiveSelf();
        Show(*head.item, isShown);
        if (isShown)
            UpdateNpcHeadInfo(head, *npc, isNewlyShown);
    }
}

void NpcBars::UpdateNpcHeadInfo(NpcInfoHead& head, const Obj_Npc& npc, bool isNewlyShown) {
    PlaceOver(*head.item, ShownPlace(npc), npc.Row() ? npc.Row()->UIBloodHeight : 0.5f);
    const float part = npc.MaxHp() >= 1 ? float(npc.CurHp()) / float(npc.MaxHp()) : 1;
    const bool isChanged = std::exchange(head.targetFillAmount, part) != part;
    if (!head.hpSprite)
        return;
    if (head.hpBgSprite)
        head.hpBgSprite->SetFillAmount(std::lerp(head.hpBgSprite->FillAmount(), part, FILL_SPEED));
    head.hpSprite->SetFillAmount(part);
    if (isChanged || isNewlyShown)
        head.hpSprite->SetColor(Utils::GetHungerColor(part));
}

} // namespace client
