// How much a bot wants each of its activities.
#include "battle/ai/ai_logic_tribe.h"
#include "battle/ai/ai_tables.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/obj_helper.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_resource_heap.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "core/math/utils_geometry.h"

namespace client {

namespace {

// The rate of the first distance that the target is nearer than.
struct Band {
    float distance;
    float rate;
};
// Tries the bands in the order given, so the nearest has to come first or a wide one hides those
// behind it. The limits are exclusive: with bands 5, 10 and 20 and rates 9, 6 and 2, a distance of
// 7 gives 6, a distance of 10 gives 2, and 20 gives the value of beyond.
template <size_t N>
MyFactor RateAt(MyFactor distance, const Band (&bands)[N], float beyond = 0) {
    for (const Band& band : bands)
        if (distance < MyFactor(band.distance))
            return MyFactor(band.rate);
    return MyFactor(beyond);
}

// Pastes the column names of the three usual bands together. Distance as EscapeTarget and Rate as
// EscapeRateTarget read EscapeTargetMinDistance with EscapeRateTargetMinDistance, then the Middle
// and Max pairs. It expands to a braced list, from which RateAt deduces its array size.
#define BANDS(row, Distance, Rate)                                                                           \
    {                                                                                                        \
        {(row).Distance##MinDistance, (row).Rate##MinDistance},                                              \
            {(row).Distance##MiddleDistance, (row).Rate##MiddleDistance}, {                                  \
            (row).Distance##MaxDistance, (row).Rate##MaxDistance                                             \
        }                                                                                                    \
    }

// The list starts at a band of one, hence the index merCount - 1. With a list of 1, 0.8 and 0.5, a
// band of two gets 0.8 and a band of five the last value, 0.5. A count below one leaves the rate
// as it is.
MyFactor MultiplierAt(const std::vector<MyFactor>& list, int32_t merCount) {
    MyFactor multiplier = MyFactor::one;
    if (merCount >= 1)
        Utils::TryGetValueInArrayOverLast(list, merCount - 1, multiplier);
    return multiplier;
}

} // namespace

Obj_Tribe* AILogic_Tribe::AliveTargetTribe() const {
    Obj_Tribe* target = ObjManager::Instance().Find<Obj_Tribe>(m_nTargetTribeObjId);
    return target && !target->IsDie() ? target : nullptr;
}

MyFactor AILogic_Tribe::DistanceTo(const Obj& target) const {
    return Utils::GetHorizontalDistance(m_OwnObjPlayer->Position(), target.Position());
}

bool AILogic_Tribe::IsFree() const {
    return m_OwnObjPlayer->IsReviveOver() && !m_OwnObjPlayer->IsOnCampsite() &&
           m_OwnObjPlayer->IsEnableMove();
}

bool AILogic_Tribe::CanFight() const {
    return IsFree() && m_OwnObjPlayer->IsEnableUseSkill() && !m_OwnObjPlayer->IsDisableUseSkillExceptAtk();
}

bool AILogic_Tribe::IsAltarSafe(const Obj_Altar& altar) const {
    return !(CombatUtil::IsHaveSafeArea() && altar.IsInPoisonAreaSoon()) &&
           !(CombatUtil::IsHaveSunshineArea() && !altar.IsInSunshineArea());
}

// Zero while tracking is the current activity, so that it is not drawn twice in a row. CombatRange
// cuts off before the bands are asked: with a range of 15, a target at 17 gives zero even if the
// widest band reaches to 20.
MyFactor AILogic_Tribe::GetTrackTargetTribeAIRate() const {
    const Obj_Tribe* target = AliveTargetTribe();
    if (m_CurAIType == AIPlayerSubStateType::APSST_TRACK_TARGET_TRIBE || !CanFight() || !target)
        return MyFactor::zero;
    const MyFactor distance = DistanceTo(*target);
    if (!(distance < m_Tables->Track.CombatRange))
        return MyFactor::zero;
    return RateAt(distance, BANDS(m_Tables->Track, TrackTarget, TrackRateTarget)) *
           MultiplierAt(m_Tables->TrackMerCountModifyList, m_OwnObjPlayer->GetMaxMercenryCount());
}

MyFactor AILogic_Tribe::GetUseMainWeaponSkillAIRate() const {
    return WeaponRate(SkillIndex::SI_MAIN_WEAPON, SkillIndex::SI_SUB_WEAPON);
}

MyFactor AILogic_Tribe::GetUseSubWeaponSkillAIRate() const {
    return WeaponRate(SkillIndex::SI_SUB_WEAPON, SkillIndex::SI_MAIN_WEAPON);
}

// Shared by both weapons, which differ only in the one asked about and the one that must not be
// prepared already. That second condition keeps the bot from switching weapons in the middle of a
// prepared skill.
MyFactor AILogic_Tribe::WeaponRate(SkillIndex weapon, SkillIndex otherWeapon) const {
    const Obj_Tribe* target = AliveTargetTribe();
    const SkillLogic_Tribe* skills = m_OwnObjPlayer->ObjSkillLogic();
    if (!CanFight() || !target || !skills || skills->IsAlreadyPrepareSkill(otherWeapon) ||
        !m_OwnObjPlayer->CheckCanActivateSkill(weapon, false))
        return MyFactor::zero;
    const Tab_TribeAIUseSkill& row = m_Tables->UseSkill;
    // The call demands these three outputs, but only its yes or no is used here.
    MyFactor least = MyFactor::zero, most = MyFactor::zero, distance = MyFactor::zero;
    const bool isReached =
        m_OwnObjPlayer->CheckCanSkillCoverPos(weapon, target->Position(), least, most, distance);
    // A target that the skill can cover gets the rate of the nearest band whatever the distance,
    // so a long weapon is not rated down for being far away. The bands decide only when the skill
    // does not reach.
    const MyFactor rate = isReached
                              ? MyFactor(row.UseSkillRateTargetMinDistance)
                              : RateAt(DistanceTo(*target), BANDS(row, UseSkillTarget, UseSkillRateTarget));
    return rate * MultiplierAt(m_Tables->UseSkillMerCountModifyList, m_OwnObjPlayer->GetMaxMercenryCount());
}

// The answers come in order of precedence: poison, a target's skill that covers the bot, then
// plain distance. CanFight is not used, because it would also ask IsEnableMove, and a bot that
// cannot walk may still dodge.
MyFactor AILogic_Tribe::GetDodgeAIRate() const {
    const Tab_TribeAIDodge& row = m_Tables->Dodge;
    if (!m_OwnObjPlayer->IsReviveOver() || m_OwnObjPlayer->IsOnCampsite() ||
        !m_OwnObjPlayer->CheckCanActivateSkill(SkillIndex::SI_DODGE, false) ||
        !m_OwnObjPlayer->IsEnableUseSkill() || m_OwnObjPlayer->IsDisableUseSkillExceptAtk() ||
        m_OwnObjPlayer->IsHealingFriend())
        return MyFactor::zero;
    // Asked before the target is looked at, so a bot in poison dodges with no enemy around.
    if (m_OwnObjPlayer->IsInPoisonArea())
        return MyFactor(row.DodgeRateInPoison);
    const Obj_Tribe* target = AliveTargetTribe();
    if (!target)
        return MyFactor::zero;
    MyFactor least = MyFactor::zero, most = MyFactor::zero, distance = MyFactor::zero;
    // Here the roles are turned round: the target's skill is tested against the bot's position.
    // The call with true is asked first, so its rate wins when both would cover the bot.
    if (target->CheckCanSkillCoverPos(true, m_OwnObjPlayer->Position(), least, most, distance))
        return MyFactor(row.DodgeRateOnTargetAimSkill);
    if (target->CheckCanSkillCoverPos(false, m_OwnObjPlayer->Position(), least, most, distance))
        return MyFactor(row.DodgeRateOnTargetUseSkill);
    return RateAt(DistanceTo(*target), BANDS(row, DodgeTarget, DodgeRateTarget));
}

// Depends on no condition at all. As long as StandRate is above zero, Think has at least this to
// draw.
MyFactor AILogic_Tribe::GetStandAIRate() const {
    return MyFactor(m_Tables->RandomMove.StandRate);
}

MyFactor AILogic_Tribe::GetEscapeAIRate() const {
    const Tab_TribeAIEscape& row = m_Tables->Escape;
    // Ghosts are answered before IsFree is asked, so its conditions for moving and reviving do not
    // count for them.
    if (m_OwnObjPlayer->IsGhost())
        return MyFactor(row.GhostEscapeRate);
    if (!IsFree() || m_OwnObjPlayer->IsHealingFriend())
        return MyFactor::zero;
    // Poison that is near or coming drives the bot away at any health and without an enemy. The
    // health limit below applies only to fleeing from a target, and health exactly at the limit
    // still flees.
    if (m_OwnObjPlayer->IsInPoisonAreaSoon())
        return MyFactor(row.EscapeRateInPoison);
    const Obj_Tribe* target = AliveTargetTribe();
    if (!target || m_OwnObjPlayer->ObjAttrLogic()->CurHpPercent() > MyFactor(row.EscapeHpPercent))
        return MyFactor::zero;
    return RateAt(DistanceTo(*target), BANDS(row, EscapeTarget, EscapeRateTarget));
}

// The id may be that of an item that has been taken since or is no resource, so both are checked
// before the distance counts.
MyFactor AILogic_Tribe::GetPickResAIRate() const {
    const Obj_SceneItem* item = ObjManager::Instance().Find<Obj_SceneItem>(m_nCurTargetResObjId);
    if (!IsFree() || m_OwnObjPlayer->IsHealingFriend() || !item || !item->IsResource())
        return MyFactor::zero;
    return RateAt(DistanceTo(*item), BANDS(m_Tables->PickRes, PickRes, PickResRate));
}

// Starting a camp needs all of this at once: no poison soon, enough to recover with, health at or
// below the limit, and no enemy tribe within CampsiteCheckEnemyDistance. There are no bands; the
// rate is all or nothing.
MyFactor AILogic_Tribe::GetCampsiteAIRate() const {
    const Tab_TribeAICampsite& row = m_Tables->Campsite;
    if (!m_OwnObjPlayer->IsReviveOver() || m_OwnObjPlayer->IsOnCampsite() ||
        m_OwnObjPlayer->IsInPoisonAreaSoon() || !m_OwnObjPlayer->IsEnableCampsite() ||
        !m_OwnObjPlayer->IsCampsiteRecoverResEnough() ||
        m_OwnObjPlayer->ObjAttrLogic()->CurHpPercent() > MyFactor(row.CampsiteHpPercent) ||
        ObjHelper::CheckIsHaveEnemyTribe(m_OwnObjPlayer, MyFactor(row.CampsiteCheckEnemyDistance)))
        return MyFactor::zero;
    return MyFactor(row.CampsiteRateHp);
}

// Rated only while the bot is at a campsite. IsFree is false there, so the activities that ask it
// stay at zero until the camp is left.
MyFactor AILogic_Tribe::GetCancleCampsiteAIRate() const {
    const Tab_TribeAICampsite& row = m_Tables->Campsite;
    if (!m_OwnObjPlayer->IsReviveOver() || !m_OwnObjPlayer->IsOnCampsite())
        return MyFactor::zero;
    // The first reason that holds decides. A grave in the target id outranks poison, and both
    // outrank the bot's own healing, so a hurt bot leaves its camp for them too.
    if (ObjManager::Instance().Find<Obj_Grave>(m_nTargetGraveObjId))
        return MyFactor(row.CancleCampHasHealRate);
    if (m_OwnObjPlayer->IsInPoisonAreaSoon())
        return MyFactor(row.CancleCampRateInPoison);
    // The hurt stay, unless the food is gone: they would stay for ever.
    const bool isHealing = m_OwnObjPlayer->IsCampsiteRecoverResEnough() &&
                           m_OwnObjPlayer->ObjAttrLogic()->CurHpPercent() < MyFactor(row.CampsiteHpPercent);
    return isHealing ? MyFactor::zero : MyFactor(row.CancleCampRate);
}

MyFactor AILogic_Tribe::GetMoveToSafePlaceAIRate() const {
    const Tab_TribeAIMoveToSafe& row = m_Tables->MoveToSafe;
    if (!IsFree() || !CombatUtil::IsHaveSafeArea() || m_OwnObjPlayer->IsHealingFriend() ||
        !(CombatUtil::GetEndCollapseSafeAreaRadius() > 0))
        return MyFactor::zero;
    // Distance to the edge of the final area, not to its centre, and negative inside it. At 80
    // from the centre with a radius of 50 it is 30; at 30 it is -20, which falls into the first
    // band if that band's limit is positive. Beyond the second band the last rate applies instead
    // of zero, so distance alone does not rule the move out.
    const MyFactor outside =
        Utils::GetHorizontalDistance(m_OwnObjPlayer->Position(),
                                     CombatUtil::GetEndCollapseSafeAreaCenterPosition()) -
        CombatUtil::GetEndCollapseSafeAreaRadius();
    return RateAt(outside,
                  {{row.MoveToSafeMinDistancfe, row.MoveToSafeRateMinDistance},
                   {row.MoveToSafeMaxDistance, row.MoveToSafeRateMaxDistance}},
                  row.MoveToSafeRateOverMaxDistance);
}

// Needs a grave that still exists and is never rated in PK mode. A bot that is already healing a
// friend gets zero, so the same work is not begun again.
MyFactor AILogic_Tribe::GetHealFriendAIRate() const {
    if (!IsFree() || CombatUtil::IsCurrentModePK() || m_OwnObjPlayer->IsHealingFriend() ||
        !ObjManager::Instance().Find<Obj_Grave>(m_nTargetGraveObjId))
        return MyFactor::zero;
    return MyFactor(m_Tables->HealFriend.HealFriendRate);
}

MyFactor AILogic_Tribe::GetAttackNpcAIRate() const {
    const Tab_TribeAIAttackNPC& row = m_Tables->AttackNpc;
    const Obj_Npc* npc = ObjManager::Instance().Find<Obj_Npc>(m_nTargetNpcObjId);
    // One weapon that can be used is enough. A dead NPC is turned down here even though its object
    // can still be found.
    if (!CanFight() || !npc || npc->IsDie() ||
        (!m_OwnObjPlayer->CheckCanActivateSkill(SkillIndex::SI_MAIN_WEAPON, false) &&
         !m_OwnObjPlayer->CheckCanActivateSkill(SkillIndex::SI_SUB_WEAPON, false)))
        return MyFactor::zero;
    // Unlike everywhere else the widest distance counts first.
    MyFactor rate = RateAt(DistanceTo(*npc), {{row.AttackNpcMaxDistance, row.AttackNpcRateMaxDistance},
                                              {row.AttackNpcMiddleDistance, row.AttackNpcRateMiddleDistance},
                                              {row.AttackNpcMinDistance, row.AttackNpcRateMinDistance}});
    rate *= MultiplierAt(m_Tables->AttackNpcMerCountModifyList, m_OwnObjPlayer->GetMaxMercenryCount());
    // While m_bIsAltarBaseRequired is false, both altar activities rate zero, and this factor
    // changes how much the bot wants to fight NPCs in the meantime. With a rate of 4 and a factor
    // of 2 it would be 8.
    return m_bIsAltarBaseRequired ? rate : rate * MyFactor(m_Tables->OpenAltar.BaseRequireFailAttackNPCRate);
}

// The stored heap may be gone, in which case nothing is left to walk to and the rate is zero.
// Beyond the widest band it is zero as well.
MyFactor AILogic_Tribe::GetOpenHeapAIRate() const {
    const Obj_ResourceHeap* heap = ObjManager::Instance().Find<Obj_ResourceHeap>(m_nCurTargetHeapObjId);
    if (!IsFree() || m_OwnObjPlayer->IsHealingFriend() || !heap)
        return MyFactor::zero;
    return RateAt(DistanceTo(*heap), BANDS(m_Tables->OpenHeap, OpenHeap, OpenHeapRate));
}

// Stricter than GetMoveToAltarAIRate: the altar must also be one that can be opened now, and
// GetOtherTeamEnemy must answer -1, which stands for nobody.
MyFactor AILogic_Tribe::GetOpenAltarAIRate() const {
    const Obj_Altar* altar = ObjManager::Instance().Find<Obj_Altar>(m_nCurTargetAltarObjId);
    if (!IsFree() || m_OwnObjPlayer->IsHealingFriend() || !m_bIsAltarBaseRequired || !m_bCanOpenTargetAltar ||
        !altar || !IsAltarSafe(*altar) ||
        altar->GetOtherTeamEnemy(m_OwnObjPlayer->GetTeamType(), m_OwnObjPlayer->ObjID(), false) != -1)
        return MyFactor::zero;
    return RateAt(DistanceTo(*altar), BANDS(m_Tables->OpenAltar, OpenAltar, OpenAltarRate));
}

// Asks neither m_bCanOpenTargetAltar nor for enemies at the altar, so a bot may set out for one
// that it cannot open yet. OutOfMaxDisRate applies from the second distance on, so a far altar can
// still be wanted.
MyFactor AILogic_Tribe::GetMoveToAltarAIRate() const {
    const Tab_TribeAIOpenAltar& row = m_Tables->OpenAltar;
    const Obj_Altar* altar = ObjManager::Instance().Find<Obj_Altar>(m_nCurTargetAltarObjId);
    if (!IsFree() || m_OwnObjPlayer->IsHealingFriend() || !m_bIsAltarBaseRequired || !altar ||
        !IsAltarSafe(*altar))
        return MyFactor::zero;
    return RateAt(DistanceTo(*altar),
                  {{row.MoveToAltarMinDistance, row.MoveToAltarMinDisRate},
                   {row.MoveToAltarMaxDistance, row.MoveToAltarMaxDisRate}},
                  row.OutOfMaxDisRate);
}

MyFactor AILogic_Tribe::GetRandomMoveAIRate() const {
    if (m_OwnObjPlayer->IsGhost())
        return MyFactor(m_Tables->RandomMove.GhostRandomMoveRate);
    // Where the battle has a safe area that has shrunk to nothing, the living no longer wander.
    // Without a safe area that test is skipped. Ghosts were answered above and are not bound by
    // either.
    if (!IsFree() || m_OwnObjPlayer->IsHealingFriend() ||
        (CombatUtil::IsHaveSafeArea() && !(CombatUtil::GetSafeAreaRadius() > 0)))
        return MyFactor::zero;
    return MyFactor(m_Tables->RandomMove.RandomMoveRate);
}

// For ghosts that can revive at this moment; whoever else asks gets zero. A ghost that cannot yet
// is served by GetMoveToSunshineAreaAIRate instead.
MyFactor AILogic_Tribe::GetSunReviveAIRate() const {
    return m_OwnObjPlayer->IsGhost() && m_OwnObjPlayer->CanGhostRevive()
               ? MyFactor(m_Tables->Sunshine.SunReviveRate)
               : MyFactor::zero;
}

MyFactor AILogic_Tribe::GetMoveToSunshineAreaAIRate() const {
    const Tab_TribeAISunshine& row = m_Tables->Sunshine;
    // Being inside already ends it for ghosts and the living alike, so the distance further down
    // is measured from outside the area.
    if (!CombatUtil::IsHaveSunshineArea() ||
        ObjHelper::CheckInSunshineArea(m_OwnObjPlayer->Position(), MyFactor::zero))
        return MyFactor::zero;
    // A ghost has one flat rate, whatever the distance, and goes only where the battle offers a
    // revival by sunshine. The tests for the living below do not apply to it.
    if (m_OwnObjPlayer->IsGhost())
        return CombatUtil::HasSunRevive() ? MyFactor(row.GhostMoveToSunshineRate) : MyFactor::zero;
    if (!IsFree() || m_OwnObjPlayer->IsHealingFriend() || !(CombatUtil::GetSunshineAreaRadius() > 0))
        return MyFactor::zero;
    // Measured to the edge, as for the safe area: 70 from the centre with a radius of 40 leaves 30
    // to go. With limits of 10 and 50 that takes the second rate, and from 50 on OverMaxDisRate.
    const MyFactor outside = Utils::GetHorizontalDistance(m_OwnObjPlayer->Position(),
                                                          CombatUtil::GetSunshineAreaCenterPosition()) -
                             CombatUtil::GetSunshineAreaRadius();
    return RateAt(outside,
                  {{row.SunshineMinDistance, row.MoveToSunshineMinDisRate},
                   {row.SunshineMaxDistance, row.MoveToSunshineMaxDisRate}},
                  row.OverMaxDisRate);
}

} // namespace client
