// What the local player's interface shows of the surroundings: gauges, tips, voices, and grass.
#include "battle/battle_host.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/world/obj_helper.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_refuge.h"
#include "battle/world/scene_objects/obj_talent_card_item.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_altar_drop_data.h"
#include "core/math/utils_geometry.h"
#include "core/utils_lists.h"
#include "event/event_define.h"
#include "event/show_actions.h"
#include "event/tell_scripts.h"

#include <algorithm>
#include <utility>

namespace client {

namespace {

bool IsShown(const Obj&) {
    return true;
}
// Overload resolution picks this one for altars, so FindNearer passes over an altar that is
// cooling down; other kinds take the general one.
bool IsShown(const Obj_Altar& altar) {
    return !altar.IsInCD();
}

// The nearest of its kind that has the position in its range and is nearer than `distance`; of equally near
// ones the first.
template <typename T>
const T* FindNearer(MyInt3 position, std::optional<MyFactor>& distance) {
    const T* result = nullptr;
    for (const T* each : ObjRange<T>()) {
        const T& object = *each;
        if (!IsShown(object))
            continue;
        const MyFactor d = Utils::GetHorizontalDistance(position, object.Position());
        // The edge of the range still counts. `distance` carries over from one call to the next,
        // so a later kind has to be strictly nearer: after a refuge at 3, an altar at 3 loses and
        // one at 2 wins.
        if (d > object.TipRange() || (distance && d >= *distance))
            continue;
        result = &object;
        distance = d;
    }
    return result;
}

float Part(int32_t value, int32_t max) {
    // 30 of 120 gives 0.25. A maximum below 1 gives 0 instead of a division by zero, and a value
    // above the maximum gives more than 1.
    return max < 1 ? 0.0f : static_cast<float>(value) / static_cast<float>(max);
}

} // namespace

void Obj_MainPlayer::OnEnterSafeArea() {
    Obj_Tribe::OnEnterSafeArea();
    m_bMainPlayerPoisonUIOn = false;
    TellScripts(CLEventDefine::UI_PoisonBarRoot_IntoSafeArea, {true});
}

void Obj_MainPlayer::OnExitSafeArea() {
    Obj_Tribe::OnExitSafeArea();
    TellScripts(CLEventDefine::UI_PoisonBarRoot_IntoSafeArea, {false});
}

bool Obj_MainPlayer::OnSunshineAddItem(int32_t addCount, int32_t maxSunshineValue) {
    if (!Obj_Tribe::OnSunshineAddItem(addCount, maxSunshineValue))
        return false;
    CCEventDefine::UI_CampPlayEffect.Enqueue();
    return true;
}

void Obj_MainPlayer::OnPoisonSunshineValueChanged(int32_t poisonAddValue, int32_t sunshineAddValue) {
    Obj_Tribe::OnPoisonSunshineValueChanged(poisonAddValue, sunshineAddValue);
    const int32_t maxPoison = CombatUtil::GetPlayerPoisonMaxValue(m_Guid);
    const int32_t maxSunshine = CombatUtil::GetPlayerSunshineMaxValue(m_Guid);
    const bool isPoisonChanged = m_nCurPoisonValue != m_nPoisonValueCache;
    const bool isSunshineChanged = m_nCurSunshineValue != m_nSunshineValueCache;
    // Leaves the caches alone, so a change that comes while both maxima are below 1 still counts
    // as one later.
    if ((!isPoisonChanged && !isSunshineChanged) || (maxPoison < 1 && maxSunshine < 1))
        return;
    // Sunshine goes before poison: poison is shown only while there is no sunshine left.
    if (m_nCurSunshineValue < 1) {
        // Must come before ShowPoison, which may use the same gauge for the meat; closing it
        // afterwards would wipe out what was just shown.
        if (m_nCurSunshineValue == 0 && m_nSunshineValueCache != 0)
            CloseCampPercent();
        ShowPoison(Part(m_nCurPoisonValue, maxPoison), isPoisonChanged);
    } else {
        if (m_bMainplayerPoisonPercentUIOn)
            ClosePoisonPercent();
        // Colours shift by one step between the two uses of this gauge: sunshine is green inside
        // the area and yellow outside, while poison at the meat is yellow inside and red outside.
        if (isSunshineChanged)
            ShowCampPercent(Part(m_nCurSunshineValue, maxSunshine), m_bIsInSunshineArea
                                                                        ? CampPercentShowType::CPST_GREEN
                                                                        : CampPercentShowType::CPST_YELLOW);
    }
    m_nPoisonValueCache = m_nCurPoisonValue;
    m_nSunshineValueCache = m_nCurSunshineValue;
}

// As long as the player has meat that the poison can spoil, it shows at the meat.
void Obj_MainPlayer::ShowPoison(float percent, bool isChanged) {
    const bool hasMeat =
        CombatUtil::IsPoisonDamageMeat() && CombatManager::Instance().IsPlayerHasMeat(m_Guid);
    // Stores the new state and yields the old one, so the lines below can tell gaining meat from
    // losing it.
    const bool hadMeat = std::exchange(m_bHaveMeatCache, hasMeat);
    if (hasMeat && !hadMeat && m_bMainplayerPoisonPercentUIOn)
        ClosePoisonPercent();
    // A change of place needs a drawing even if the value stayed: with poison at 40 of 100 and the
    // meat just lost, 0.4 goes to the poison bar and the camp gauge is closed below.
    if (hasMeat != hadMeat || isChanged) {
        if (hasMeat)
            ShowCampPercent(percent, m_bIsInSunshineArea ? CampPercentShowType::CPST_YELLOW
                                                         : CampPercentShowType::CPST_RED);
        else
            ShowPoisonPercent(percent);
    }
    if (hadMeat && !hasMeat)
        CloseCampPercent();
}

void Obj_MainPlayer::ShowPoisonPercent(float percent) {
    // Remembers that the bar is in use; OnDie and the switch to the camp gauge close it by this
    // flag.
    m_bMainplayerPoisonPercentUIOn = true;
    TellScripts(CLEventDefine::UI_PoisonBarRoot_UpdatePoisonPercent, {percent});
}

void Obj_MainPlayer::ClosePoisonPercent() {
    m_bMainplayerPoisonPercentUIOn = false;
    // The bar has no event of its own for closing; it is told 0.
    TellScripts(CLEventDefine::UI_PoisonBarRoot_UpdatePoisonPercent, {0.0f});
}

void Obj_MainPlayer::ShowCampPercent(float percent, CampPercentShowType showType) {
    CCEventDefine::UI_UpdateCampPercent.Enqueue(percent, showType);
}

void Obj_MainPlayer::CloseCampPercent() {
    ShowCampPercent(0.0f, CampPercentShowType::CPST_NONE);
}

void Obj_MainPlayer::LateTickBattleTip() {
    // An empty tip has type BTT_NONE, so elimination closes whatever tip was up.
    const BattleTip tip = m_bIsEliminated ? BattleTip() : FindTip();
    // Compares all fields, so a changed count at the same object sends the tip again, while an
    // unchanged one sends nothing each turn.
    if (tip == m_Tip)
        return;
    // Kept even if IsShown is false. Such a tip sends no event, so the display stays as it was
    // until a different tip follows.
    m_Tip = tip;
    if (tip.Type == BattleTipType::BTT_NONE)
        CCEventDefine::UI_CloseBattleTip.Enqueue();
    else if (tip.IsShown)
        CCEventDefine::UI_ShowBattleTip.Enqueue({.Type = tip.Type,
                                                 .ObjId = tip.ObjId,
                                                 .TextId = tip.TextId,
                                                 .Param = tip.Param,
                                                 .More1 = tip.More[0],
                                                 .More2 = tip.More[1],
                                                 .More3 = tip.More[2],
                                                 .More4 = tip.More[3]});
}

// Of the nearest refuge, altar or weapon whose range the player is in. The dead have no use for the last two.
BattleTip Obj_MainPlayer::FindTip() const {
    // Shared by the three searches, so each later find is nearer than all before it.
    std::optional<MyFactor> distance;
    const auto* refuge = FindNearer<Obj_Refuge>(m_Position, distance);
    const auto* altar = IsDie() ? nullptr : FindNearer<Obj_Altar>(m_Position, distance);
    const auto* weapon = IsDie() ? nullptr : FindNearer<Obj_TalentCardItem>(m_Position, distance);
    // Hence the last kind found is the nearest and is tested first. With a refuge at 5, an altar
    // at 3 and a weapon at 4, the weapon search finds nothing and the altar wins.
    if (weapon)
        return {BattleTipType::BIT_WEAPON, weapon->ObjID(), -1, weapon->BaseAttrID()};
    if (altar)
        return TipOf(*altar);
    if (!refuge)
        return {};
    // Revivals left, then the maximum: with 3 allowed and 1 used, the tip carries 2 and 3.
    return {BattleTipType::BTT_REFUGE,
            refuge->ObjID(),
            TextId::REFUGE,
            refuge->TipTextId(),
            {refuge->MaxReviveCount() - refuge->GetAlreadyReviveCount(this), refuge->MaxReviveCount()}};
}

BattleTip Obj_MainPlayer::TipOf(const Obj_Altar& altar) const {
    const Tab_AltarDropData* drop = altar.DropData();
    if (!drop)
        return {BattleTipType::BTT_ALTAR, altar.ObjID(), TextId::ALTAR, -1, {}, false};
    bool isAlreadyHave = false, isOverLimit = false;
    // Fills both flags, so it has to run before the list below reads them. There the booleans
    // become 0 or 1.
    const bool canOpen = altar.CheckCanOpen(this, isAlreadyHave, isOverLimit);
    return {BattleTipType::BTT_ALTAR,
            altar.ObjID(),
            TextId::ALTAR,
            drop->Id,
            {canOpen, isAlreadyHave, isOverLimit, altar.GetRequireCount(this)}};
}

void Obj_MainPlayer::LateTickVoiceDistance() {
    const BattleHost& host = BattleHost::Instance();
    if (!host.IsVoiceOn())
        return;
    // m_CanHearVoiceList holds those already unmuted, this cache those who should be heard now;
    // only the differences are sent.
    GetCanHearVoiceList(m_CanHearVoiceListCache);
    // Who isn't in the room yet, or any more, is tried again in the next turn.
    const auto mute = [&](uint64_t guid, bool isMuted) {
        const int32_t member = host.GetVoiceMember(guid);
        if (member != -1)
            QueueShow(Show::VoiceMuteMember{member, isMuted});
        return member != -1;
    };
    // Mutes whoever is no longer to be heard. If that couldn't be sent, the entry stays in the
    // list, which is what brings the next try.
    std::erase_if(m_CanHearVoiceList, [&](uint64_t guid) {
        return !Utils::Contains(m_CanHearVoiceListCache, guid) && mute(guid, true);
    });
    // Added only once the unmuting went out, for the same reason.
    for (uint64_t guid : m_CanHearVoiceListCache)
        if (!Utils::Contains(m_CanHearVoiceList, guid) && mute(guid, false))
            m_CanHearVoiceList.push_back(guid);
}

// Team members, and whoever is near and speaks to all.
void Obj_MainPlayer::GetCanHearVoiceList(std::vector<uint64_t>& guids) const {
    // Cleared before the early return, so without any tribes the list is empty and those heard so
    // far are muted.
    guids.clear();
    const ObjDic* tribes = ObjManager::Instance().GetObjDicByType(ObjType::OBJ_TRIBE);
    if (!tribes)
        return;
    for (const auto& [objId, obj] : *tribes) {
        const auto& tribe = static_cast<const Obj_Tribe&>(*obj);
        if (!tribe.IsValid() || &tribe == this || tribe.IsAI())
            continue;
        // In PK mode nobody counts as a team member, so everyone has to be near and speak
        // publicly. Team members are heard at any distance.
        const bool isTeamMember = !CombatUtil::IsCurrentModePK() && tribe.GetTeamType() == m_TeamType;
        if (isTeamMember ||
            (tribe.IsOpenPublicChannel() && Utils::GetHorizontalDistance(m_Position, tribe.Position()) <
                                                GlobalConfig::HearEnemyVoiceDistance()))
            guids.push_back(tribe.Guid());
    }
}

// Grass that would hide the player from himself.
void Obj_MainPlayer::LateTickGrassNpc(uint32_t uDeltaTimeMS) {
    m_uCheckGrassNpcSec += uDeltaTimeMS;
    if (static_cast<int64_t>(m_uCheckGrassNpcSec) < GlobalConfig::CheckGrassNpcDeltaTime())
        return;
    // The excess is dropped: with an interval of 200 and turns of 66, a look comes at 264 and
    // counting starts again from 0.
    m_uCheckGrassNpcSec = 0;
    ObjHelper::GetTargetNpcInCircle(m_Position, GlobalConfig::GrassNpcAlphaDistance(), false,
                                    m_GrassNpcCache);
    const auto isFound = [&](int32_t objId) {
        return std::any_of(m_GrassNpcCache.begin(), m_GrassNpcCache.end(),
                           [&](const Obj_Npc* npc) { return npc->ObjID() == objId; });
    };
    // Grass that is no longer near gets its normal look back. The list holds ids, not pointers,
    // because an object may be gone by now; then, or if it is dead, only its entry is removed.
    std::erase_if(m_GrassNpcList, [&](int32_t objId) {
        if (isFound(objId))
            return false;
        Obj_Npc* npc = ObjManager::Instance().Find<Obj_Npc>(objId);
        if (npc && !npc->IsDie())
            npc->SetNormalMaterial();
        return true;
    });
    for (Obj_Npc* npc : m_GrassNpcCache) {
        // Grass already in the list is skipped, so its transparency is set once on coming near and
        // not at each look.
        if (npc->IsDie() || !npc->IsGrassType() || Utils::Contains(m_GrassNpcList, npc->ObjID()))
            continue;
        m_GrassNpcList.push_back(npc->ObjID());
        npc->SetTransparentAlpha(GlobalConfig::GrassNpcAlpha());
    }
}

} // namespace client
