/*
 * Keeps a health bar over each NPC that may have one, and a second item with the wave count over
 * those that summon others. Events add and remove both, and AddPresent takes in NPCs that were
 * there earlier. UpdateForNpc looks each one up by its id, then hides, places and fills its items.
 * An NPC that is dead or out of view only has its items hidden; they are destroyed when the remove
 * event comes.
 */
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

CLIENT_COMPONENT_FIELDS(NpcBars, m_NpcInfoHeadItems, m_NpcInfoSummonedItem)

static constexpr float FILL_SPEED = 0.05f; // of the gap, each frame

void NpcBars::Awake() {
    m_NpcInfoSummonedItem->SetActive(false);
    Listen();
}

void NpcBars::Listen() {
    m_Listening.To<&NpcBars::AddNpcInfoHead>(CCEventDefine::UI_AddNpcInfoHead, this);
    m_Listening.To<&NpcBars::AddNpcInfoSummoned>(CCEventDefine::UI_AddNpcInfoSummoned, this);
    m_Listening.To<&NpcBars::RemoveNpcInfoHead>(CCEventDefine::UI_RemoveNpcInfoHead, this);
}

void NpcBars::AddPresent() {
    for (Obj_Npc* npc : ObjRange<Obj_Npc>(true)) {
        // The id is noted so that the NPC's own add event, if it comes later, isn't taken for a
        // mistake.
        if (!m_Heads.contains(npc->ObjID())) {
            AddNpcInfoHead(npc);
            m_AddedAhead.insert(npc->ObjID());
        }
        if (npc->SummonNpcWaveCount() > 0)
            AddNpcInfoSummoned(npc);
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
        // The first event for an NPC that AddPresent took in uses up its note and passes quietly.
        // Without a note it is a real duplicate and is logged; the existing bar stays either way.
        if (m_AddedAhead.erase(npc->ObjID()) == 0)
            LogUtil::ErrorLog("npc dict contain {0} True", npc->ObjID());
        return;
    }
    // Without a row the first look is used, and also when the index is too large: with three
    // looks, index 5 logs a warning and gives look 0. A negative index becomes huge as size_t and
    // ends there too.
    size_t look = npc->Row() ? size_t(npc->Row()->UIBloodIndex) : 0;
    if (look >= m_NpcInfoHeadItems.size()) {
        LogUtil::WarningLog("add npc blood UI error index {0} can not be found", int32_t(look));
        look = 0;
    }
    NpcInfoHead head;
    head.item = Node::Copy(m_NpcInfoHeadItems[look].Get(), GetNode());
    // Either sprite may be missing from a look; UpdateNpcHeadInfo copes with that.
    if (const Node* hp = head.item->Find("Info/Hp"))
        head.hpSprite = hp->GetComponent<UISprite>();
    if (const Node* behind = head.item->Find("Info/Hp/Bg"))
        head.hpBgSprite = behind->GetComponent<UISprite>();
    m_Heads.emplace(npc->ObjID(), head);
}

void NpcBars::AddNpcInfoSummoned(Ref<Obj_Npc> npc) {
    if (!npc || m_Summoned.contains(npc->ObjID()))
        return;
    NpcInfoSummoned head;
    head.item = Node::Copy(m_NpcInfoSummonedItem.Get(), GetNode());
    // Unlike a bar's sprites, both of these nodes have to be in the item.
    head.waveLabel = head.item->Find("Wave/NameLbl")->GetComponent<UILabel>();
    head.wavePercent = head.item->Find("Percent/Exp")->GetComponent<UISprite>();
    m_Summoned.emplace(npc->ObjID(), head);
}

void NpcBars::RemoveNpcInfoHead(int32_t objId) {
    const auto remove = [objId](auto& heads) {
        // Takes the entry out of the map and hands it over in one step. An unknown id gives an
        // empty handle, so an NPC may be in one map, both or neither.
        const auto head = heads.extract(objId);
        if (head && head.mapped().item)
            head.mapped().item->Destroy();
    };
    remove(m_Heads);
    remove(m_Summoned);
}

void NpcBars::UpdateForNpc() {
    for (auto& [id, head] : m_Heads) {
        // Once the frame's time is used up, the remaining bars and all wave counts keep their last
        // state until a later call.
        if (ProfilerHelper::IsElapsedTimeOverLimit())
            return;
        const Obj_Npc* npc = ObjManager::Instance().FindNpcObjInScene(id);
        const bool isShown = npc != nullptr && !npc->IsDie() && npc->CanShowBloodUI() && CanViewInScene(*npc);
        // Has to be read before SetShown, which changes the very state it asks about.
        const bool isNewlyShown = isShown && !head.item->IsActiveSelf();
        SetShown(*head.item, isShown);
        if (isShown)
            UpdateNpcHeadInfo(head, *npc, isNewlyShown);
    }
    UpdateForSummoned();
}

void NpcBars::UpdateForSummoned() {
    for (auto& [id, head] : m_Summoned) {
        const Obj_Npc* npc = ObjManager::Instance().FindNpcObjInScene(id);
        // CanShowBloodUI isn't asked here, so the wave count can show while the health bar is
        // hidden.
        const bool isShown = npc != nullptr && !npc->IsDie() && CanViewInScene(*npc);
        SetShown(*head.item, isShown);
        if (!isShown)
            continue;
        PlaceOver(*head.item, ShownPlace(*npc), npc->Row() ? npc->Row()->UIBloodHeight : 0.5f);
        head.waveLabel->SetText(std::to_string(npc->GetCurSummondNpcWave()) + "/" +
                                std::to_string(npc->SummonNpcWaveCount()));
        head.wavePercent->SetFillAmount(npc->GetSummondNpcPercent().single());
    }
}

void NpcBars::UpdateNpcHeadInfo(NpcInfoHead& head, const Obj_Npc& npc, bool isNewlyShown) {
    PlaceOver(*head.item, ShownPlace(npc), npc.Row() ? npc.Row()->UIBloodHeight : 0.5f);
    const float part = npc.MaxHp() >= 1 ? float(npc.CurHp()) / float(npc.MaxHp()) : 1;
    // Stores the new part and compares it with the one before, so the colour is set only when the
    // health changed or the bar has just appeared.
    const bool isChanged = std::exchange(head.targetFillAmount, part) != part;
    if (!head.hpSprite)
        return;
    // Closes a twentieth of the gap each frame. After a drop from 1 to 0.5 it goes to 0.975, then
    // to about 0.951, while the bar in front jumps to 0.5 at once.
    if (head.hpBgSprite)
        head.hpBgSprite->SetFillAmount(std::lerp(head.hpBgSprite->FillAmount(), part, FILL_SPEED));
    head.hpSprite->SetFillAmount(part);
    if (isChanged || isNewlyShown)
        head.hpSprite->SetColor(Utils::GetHungerColor(part));
}

} // namespace client
