// Who is out of the battle, what he leaves behind, and whether that ends it.
#include "battle/battle_host.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/modes/combat_logic_base.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/world/obj_helper.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_refuge.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_obj_res_heap_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "event/event_define.h"
#include "event/show_actions.h"

namespace client {

namespace {

// His team could still have helped him up.
bool HasGrave(const Obj_Tribe& tribe) {
    for (const Obj_Grave* grave : ObjRange<Obj_Grave>())
        if (grave->OwnerObjID() == tribe.ObjID())
            return true;
    return false;
}

} // namespace

// The order counts. The fallen player is settled first, as a ghost, in a refuge or out; then his
// team's state is brought up to date, and team mates who are down are settled too. Only after that
// can TryEndCombat judge who is left.
void CombatLogic_Base::TryEliminatePlayer(Obj_Tribe* objTribe) {
    if (!objTribe)
        return;
    OnEliminatePlayer(*objTribe);
    CombatManager::Books().UpdateTeamEliminateState(objTribe->GetTeamType());
    TryEliminateTeam(objTribe->GetTeamType());
    TryEndCombat(*objTribe);
}

void CombatLogic_Base::OnEliminatePlayer(Obj_Tribe& objTribe) {
    PlayerCombatData* data = CombatManager::Books().GetTribeCombatData(objTribe.Guid());
    if (!data)
        return;
    // Who is a ghost or in a refuge was booked when he first fell. Booking him again would credit
    // the killer twice and leave his items twice. This is read before the refuge id is reset
    // below.
    const bool isDeathBooked =
        objTribe.IsGhost() || objTribe.IsInRefuge(); // the refuge may be gone before it revives him
    objTribe.SetRefugeObjId(-1);
    if (!isDeathBooked) {
        BookKill(objTribe);
        LeaveItems(objTribe, data->CurLv);
    }
    // The three outcomes exclude each other, tried in this order: ghost, refuge, out. WasGhost
    // comes from the player's books, so a second fall cannot make him a ghost again.
    const bool becomesGhost = !data->WasGhost() && CombatUtil::HasSunRevive();
    bool canRevive = false;
    if (becomesGhost) {
        data->SetIsGhost(true);
        objTribe.SetIsGhost(true);
        OrderRanks();
    } else if (TryReviveInRefuge(objTribe)) {
        canRevive = true;
    } else {
        PutOut(*data, objTribe);
        // In the guide PutOut only marks him and his team as out; neither tip is shown.
        if (m_Kind == BattleType::GUIDE)
            return;
    }
    ShowBattleKillTip(objTribe, objTribe.IsEliminated(), objTribe.IsGhost(), canRevive && HasGrave(objTribe));
    // A ghost plays on, so he gets the kill tip but no word of a result.
    if (!becomesGhost)
        ShowResultTip(objTribe, canRevive);
}

void CombatLogic_Base::BookKill(const Obj_Tribe& victim) const {
    // Looks for a tribe only, so a death by an NPC finds no killer here and credits nobody.
    const Obj_Tribe* killer = ObjManager::Instance().Find<Obj_Tribe>(victim.KillerObjId());
    if (killer) {
        CombatManager::Books().TryAddEliminateTribeNum(killer->Guid(), 1);
        CombatManager::Books().AddEliminateTribeTimeList(killer->Guid(), m_uOpenAccumulatorTickTime);
    }
    // A death without a tribe as killer is recorded only inside the poison area, and then with a
    // null killer.
    if (killer || victim.IsInPoisonArea())
        CombatManager::Books().RecordKillData(killer, &victim, PlayerDieType::DIE);
}

void CombatLogic_Base::LeaveItems(const Obj_Tribe& objTribe, int32_t nAge) const {
    // With graves the items lie on the ground, whoever killed him. Without them they go to the
    // killer, and if no tribe killed him nothing is left behind.
    if (m_TabCopyScene && m_TabCopyScene->CreatGrave)
        CreateResHeapOnDeathPlayer(objTribe, nAge);
    else if (Obj_Tribe* killer = ObjManager::Instance().Find<Obj_Tribe>(objTribe.KillerObjId()))
        CreateResBuffOnKiller(objTribe, nAge, *killer);
}

void CombatLogic_Base::CreateResHeapOnDeathPlayer(const Obj_Tribe& objTribe, int32_t nAge) {
    ResHeapPointInfo info;
    // The age is the CurLv of the fallen player, passed on by LeaveItems; it selects the heap's
    // row and is stored with the heap as well.
    info.DataId = GlobalConfig::GetPlayerDeadResHeapIdByAge(nAge);
    info.Pos = objTribe.Position();
    info.ObjId = objTribe.ObjID();
    info.Guid = objTribe.Guid();
    info.Age = nAge;
    info.ForceType = objTribe.GetForceType();
    info.StartCountDown(0);
    info.RefreshIcon();
    CombatManager::Instance().AddUsedHeapPoint(info);
}

void CombatLogic_Base::CreateResBuffOnKiller(const Obj_Tribe& deadTribe, int32_t nAge,
                                             Obj_Tribe& killer) const {
    const Tab_ObjResHeapBaseAttr* heap =
        TableManager::GetObjResHeapBaseAttrByID(GlobalConfig::GetPlayerDeadResHeapIdByAge(nAge), 0);
    // The row supplies the tech cards for the items; without one the killer receives nothing at
    // all.
    if (!heap)
        return;
    OrderedMap<int32_t, int32_t> items;
    std::vector<int32_t> buffs;
    int32_t meatLimit = 0, weaponItemId = -1;
    CombatUtil::CreateTribeItems(deadTribe.ObjID(), deadTribe.Guid(),
                                 m_TabCopyScene ? m_TabCopyScene->GraveOtherDropListId : -1, heap->TechCardId,
                                 heap->TechCardNum, items, buffs, meatLimit, weaponItemId);
    // One item that fails is logged and does not keep the rest from the killer.
    for (const auto& [itemId, count] : items)
        if (count > 0 &&
            !CombatUtil::CreateKillResource(itemId, count, &killer, &deadTribe, deadTribe.Position()))
            LogUtil::ErrorLog("create resource {0} fail", itemId);
    CombatUtil::DropItemToTribe(killer, items, buffs, meatLimit, false);
}

bool CombatLogic_Base::TryReviveInRefuge(Obj_Tribe& objTribe) {
    if (!CombatUtil::HasRefuge())
        return false;
    Obj_Refuge* refuge = ObjHelper::GetCloseRefuge(&objTribe);
    // Only the refuge that GetCloseRefuge returns is asked. If it refuses, no other is tried and
    // the player is put out.
    if (!refuge || !refuge->TryReviveTribe(&objTribe))
        return false;
    // Set only after the refuge has taken him; until then the -1 from OnEliminatePlayer stands.
    objTribe.SetRefugeObjId(refuge->ObjID());
    return true;
}

void CombatLogic_Base::PutOut(PlayerCombatData& data, Obj_Tribe& objTribe) const {
    // Marked first, since the team's state is calculated from the books right after and has to
    // count him as out.
    data.SetIsEliminated(true);
    const bool isTeamOut =
        CombatUtil::IsCurrentModePK() || CombatManager::Books().CalculateIsTeamEliminated(data.TeamType);
    if (isTeamOut && !CombatUtil::IsCurrentModePK())
        CombatManager::Books().UpdateTeamEliminateState(data.TeamType);
    objTribe.TryEndRecordStandTime();
    if (m_Kind == BattleType::GUIDE)
        return;
    // Ranks are ordered before the message and the result request go out, so that both follow the
    // new standing.
    OrderRanks();
    SendPlayerEliminateMessage(data.ObjId, isTeamOut);
    CheckMainPlayerDieEliminated(data.ObjId, data.TeamType, isTeamOut);
}

void CombatLogic_Base::OrderRanks() {
    if (!CombatUtil::IsCurrentModePK())
        CombatManager::Books().OrderTeamRank();
    CombatManager::Books().OrderPlayerRank();
}

bool CombatLogic_Base::CheckTeamAllDieExceptPlayer(TeamType teamType, int32_t nObjId) {
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (tribe->GetTeamType() == teamType && tribe->ObjID() != nObjId && !tribe->IsDie())
            return false;
    // A team with no other member also gives true.
    return true;
}

// Whom nobody can help up any more goes to a refuge, or is out.
void CombatLogic_Base::TryEliminateTeam(TeamType teamType) {
    if (m_Kind == BattleType::GUIDE)
        return;
    std::vector<Obj_Tribe*> fallen;
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        if (tribe->GetTeamType() != teamType || tribe->IsEliminated())
            continue;
        // One member on his feet saves the whole team. Those who are down are therefore only
        // collected in this loop: settling them at once could put two out before the third is
        // found standing.
        if (!tribe->IsDown())
            return;
        fallen.push_back(tribe);
    }
    for (Obj_Tribe* tribe : fallen)
        OnEliminatePlayer(*tribe);
}

void CombatLogic_Base::TryEndCombat(const Obj_Tribe& tribe) {
    // A ghost, or one whom a refuge took in, is not eliminated and cannot end the battle by his
    // fall.
    if (tribe.IsEliminated() && !IsStatusEnd() && IsCombatDecided(tribe))
        OnCambatEnd();
}

// Online no client may decide by its own player.
bool CombatLogic_Base::IsCombatDecided(const Obj_Tribe& tribe) const {
    const bool isOnline = CombatUtil::IsNeedOnLine() && !(m_TabCopyScene && m_TabCopyScene->IsLocalBattle);
    // Offline the player's own elimination ends a melee, even with others still in it. Online it
    // takes all real players out. In either case a single player left is enough.
    if (CombatUtil::IsCurrentModePK())
        return (isOnline ? CombatManager::Books().IsAllRealPlayerEliminated() : tribe.IsMainPlayer()) ||
               CombatManager::Books().GetUneliminatedPlayerCount() == 1;
    const Obj_MainPlayer* mainPlayer = ObjManager::Instance().MainPlayer();
    // The team counterpart, for battles decided on this client: the own team being out ends it,
    // but only when the one who just fell belonged to that team.
    const bool isOwnTeamOut = !isOnline && mainPlayer && mainPlayer->GetTeamType() == tribe.GetTeamType() &&
                              CombatManager::Books().CalculateIsTeamEliminated(tribe.GetTeamType());
    return isOwnTeamOut || (isOnline && CombatManager::Books().IsAllRealPlayerTeamEliminated()) ||
           CombatManager::Books().GetUneliminatedTeamCount() == 1;
}

void CombatLogic_Base::SendPlayerEliminateMessage(int32_t nObjId, bool isTeamAllEliminated) const {
    if (!m_TabCopyScene || m_TabCopyScene->IsLocalBattle || !CombatUtil::IsNeedOnLine())
        return;
    // An exception from the host is caught here, so a failed message does not stop the elimination
    // halfway, before the checks for the main player and for the battle's end.
    try {
        BattleHost::Instance().SendPlayerCombatEliminated(nObjId, isTeamAllEliminated);
    } catch (const std::exception& error) {
        LogUtil::ErrorLog("SendPlayerEliminateMessage error for reason {0}", error.what());
    }
}

void CombatLogic_Base::CheckMainPlayerDieEliminated(int32_t nObjId, TeamType teamType,
                                                    bool bIsTeamAllEliminated) const {
    const Obj_MainPlayer* mainPlayer = ObjManager::Instance().MainPlayer();
    if (!mainPlayer || !IsStatusOpen())
        return;
    const bool isMelee = CombatUtil::IsCurrentModePK();
    // The fall of another matters here only outside a melee, and only if it was the last of the
    // own team; any other case returns at once.
    if (mainPlayer->ObjID() != nObjId) {
        if (isMelee || !bIsTeamAllEliminated || teamType != mainPlayer->GetTeamType())
            return;
        CCEventDefine::ShowEliminateLook.Dispatch(false);
    } else {
        CCEventDefine::ShowDeathBar.Dispatch(false);
        Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LEventAction(
            CLEventDefine::UI_PoisonBarRoot_IntoSafeArea, {true});
        // His team fights on, so the view passes to a team mate. In a melee there is none, and
        // PutOut always reports the team as out.
        if (!isMelee && !bIsTeamAllEliminated) {
            CCEventDefine::ShowEliminateLook.Dispatch(true);
            BattleHost::Instance().LookNextTeamMember();
        }
    }
    // Reached when the player's own fall or that of his last team mate leaves the team out. Online
    // the result is asked for now, while other teams may still be fighting.
    if (bIsTeamAllEliminated && CombatUtil::IsNeedOnLine())
        BattleHost::Instance().SendRequestCombatResult();
}

void CombatLogic_Base::ShowBattleKillTip(const Obj_Tribe& objTribe, bool isEliminated, bool isGhost,
                                         bool isKnown) {
    const Obj_Character* killer = ObjManager::Instance().Find<Obj_Character>(objTribe.KillerObjId());
    const auto* npc = ObjCast<Obj_Npc>(killer);
    const bool isTribe = ObjCast<Obj_Tribe>(killer) != nullptr;
    int32_t killerId = objTribe.KillerObjId();
    BattleKillTipType type = BattleKillTipType::None;
    // Tested before the killer, so with a sunshine area a ghost who is eliminated counts as
    // starved even if a tribe struck him.
    if (CombatUtil::IsHaveSunshineArea() && ((isEliminated && isGhost) || (!isTribe && !npc))) {
        type = BattleKillTipType::Hunger;
    } else if (isTribe) {
        type = BattleKillTipType::TribeKill;
    } else if (npc) {
        type = BattleKillTipType::NpcKill;
        // For an NPC the tip carries its name id in place of the object id, so the receiver must
        // look at the type before using KillerObjId.
        killerId = npc->NameId();
    } else if (!killer && CombatUtil::IsHaveSafeArea()) {
        // Needs the killer to be absent: an object that is neither tribe nor NPC leaves the type
        // at None unless the id is -1 or the sunshine rule above applied.
        type = BattleKillTipType::Poison;
    } else if (killerId == -1) {
        type = BattleKillTipType::Hunger; // the battle wore him out
    }
    CCEventDefine::ShowBattleKillTip.Dispatch({.Type = type,
                                               .KillerObjId = killerId,
                                               .DeadObjId = objTribe.ObjID(),
                                               .WeaponId = objTribe.KillerNameId(),
                                               .IsEliminated = isEliminated,
                                               .IsGhost = isGhost,
                                               .IsKnown = isKnown});
}

// To the player himself, and to one who is out and watches the last of his team.
void CombatLogic_Base::ShowResultTip(const Obj_Tribe& objTribe, bool canRevive) {
    Obj_MainPlayer* mainPlayer = ObjManager::Instance().MainPlayer();
    if (!mainPlayer)
        return;
    const bool isWatched = !CombatUtil::IsCurrentModePK() && mainPlayer->IsEliminated() &&
                           objTribe.GetTeamType() == mainPlayer->GetTeamType() &&
                           BattleHost::Instance().FocusPlayerGuid() == objTribe.Guid();
    // Compared by guid, so of all who fall, only the player himself or the one he is watching gets
    // past this.
    if (mainPlayer->Guid() != objTribe.Guid() && !isWatched)
        return;
    CCEventDefine::ShowBattleResultTip.Dispatch(false, canRevive);
    // The sound of defeat is kept for a final fall; one who can still be revived sees the tip
    // without it.
    if (!canRevive && GlobalConfig::BattleFaildSoundId() != -1)
        mainPlayer->PlayCommunicationSound(GlobalConfig::BattleFaildSoundId());
}

} // namespace client
