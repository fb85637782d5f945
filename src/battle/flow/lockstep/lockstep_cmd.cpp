#include "battle/flow/lockstep/lockstep_cmd.h"

#include "battle/battle_host.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/talent_logic.h"
#include "config/tables/tab_communication_card.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "core/math/utils_geometry.h"
#include "event/event_define.h"

#include <algorithm>

namespace client {

namespace {

using Params = std::array<int32_t, 5>;

MyInt3 MoveDirection(const Params& params) {
    constexpr float HALF_TURN = 3.1415927f;
    return Utils::GetVec3ByAngle(static_cast<float>(params[0]) * 0.001f - HALF_TURN);
}

MyInt3 AimDirection(const Params& params) {
    return Utils::GetVec3ByAngle(static_cast<float>(params[1]) * 0.0001f).Normalize();
}

SkillIndex Slot(const Params& params) {
    return static_cast<SkillIndex>(params[0]);
}

void MoveStart(Obj_Tribe& tribe, const Params& params) {
    tribe.MoveToDirection(MoveDirection(params));
}

void MoveStop(Obj_Tribe& tribe, const Params&) {
    tribe.StopMove();
}

void SkillAimStart(Obj_Tribe& tribe, const Params& params) {
    // Its preview was shown before; a refused aim takes that back.
    if (!tribe.AimSkillTargetStart(Slot(params), AimDirection(params)) &&
        tribe.GetObjType() == ObjType::OBJ_MAIN_PLAYER)
        static_cast<Obj_MainPlayer&>(tribe).PreShowAimSkillTargetCancel(Slot(params));
}

void SkillAimCancel(Obj_Tribe& tribe, const Params& params) {
    tribe.AimSkillTargetCancel(Slot(params), AimDirection(params));
}

void SkillActivate(Obj_Tribe& tribe, const Params& params) {
    tribe.UseSkill(Slot(params), AimDirection(params));
}

// For coins one comes back after a wait, without asking. Against others only friends and refuges revive.
bool MayRevive(const Obj_Tribe& tribe) {
    if (tribe.IsAutoRevive())
        return true;
    if (tribe.IsGhost())
        return tribe.GhostRevivePercent() >= 1;
    return !CombatUtil::GetCoinCombatLogic() && !CombatUtil::IsNeedOnLine();
}

void Revive(Obj_Tribe& tribe, const Params&) {
    if (tribe.IsDie() && MayRevive(tribe))
        CCEventDefine::CombatReviveTribeObj.Dispatch({.ObjId = tribe.ObjID(),
                                                      .X = MyFactor(tribe.Position().x, 1000),
                                                      .Z = MyFactor(tribe.Position().z, 1000),
                                                      .IsCleanItems = true});
}

void CampsiteBegin(Obj_Tribe& tribe, const Params&) {
    tribe.BeginCampsite(false);
}

void CampsiteEnd(Obj_Tribe& tribe, const Params&) {
    tribe.EndCampsite(true, false);
}

void CampsiteResConsume(Obj_Tribe& tribe, const Params& params) {
    tribe.CampsiteResConsume(static_cast<CampsiteResBtnType>(params[0]), params[1]);
}

void PickPedestal(Obj_Tribe&, const Params&) {} // pedestals are picked by standing on them

void TalentCardSelected(Obj_Tribe& tribe, const Params& params) {
    if (TalentLogic* talents = tribe.ObjTalentLogic())
        talents->DelayEquipTalentCardData(static_cast<TalentSlot>(params[0]));
}

void JoinVoiceRoom(Obj_Tribe& tribe, const Params& params) {
    BattleHost::Instance().SetVoiceMemberGuid(params[0], tribe.Guid());
}

void SetVoicePublicChannel(Obj_Tribe& tribe, const Params& params) {
    tribe.SetIsOpenPublicChannel(params[0] == 1);
}

// Only what the card says. Any other skill would be a blow that costs nothing.
void UseSocialSkill(Obj_Tribe& tribe, const Params& params) {
    const Tab_CommunicationCard* card = TableManager::GetCommunicationCardByID(params[1], 0);
    if (card != nullptr && card->SkillID == params[0])
        tribe.UseSocialSkill(params[0], params[1]);
}

void UseTauntSkill(Obj_Tribe& tribe, const Params&) {
    tribe.UseTauntSkill();
}

// For lessons. Against others nobody may make himself immortal.
void SetAutoRevive(Obj_Tribe& tribe, const Params& params) {
    if (!CombatUtil::IsNeedOnLine())
        tribe.SetIsAutoRevive(params[0] != 0);
}

// Without it a command doesn't even get into the synchronisation log.
enum class Needs { TRIBE, LIVING_TRIBE, NOTHING };

struct Command {
    const char* logName; // in the synchronisation log
    void (*process)(Obj_Tribe& tribe, const Params& params);
    Needs needs = Needs::TRIBE;
};

constexpr Command COMMANDS[] = {
    // by LockstepCmdType
    {"Enter MoveStart, ObjId:{0}", &MoveStart},
    {"Enter MoveStop ObjId:{0}", &MoveStop},
    {nullptr, nullptr}, // EMPTY
    {"Enter AimSkillTargetStart, ObjId:{0}", &SkillAimStart},
    {"Enter AimSkillCancel, ObjId:{0}", &SkillAimCancel},
    {"Enter AimSkillActivate, ObjId:{0}", &SkillActivate},
    {"Enter Revive, ObjId:{0}", &Revive, Needs::NOTHING},
    {"Enter BeginCampsite ObjId:{0}", &CampsiteBegin},
    {"Enter EndCampsite ObjId:{0}", &CampsiteEnd},
    {"Enter LockstepCmd_CampsiteResConsume, ObjId:{0}", &CampsiteResConsume},
    {"Enter PickPedestal, ObjId:{0}", &PickPedestal, Needs::LIVING_TRIBE},
    {"Enter TalentCardSelected, ObjId:{0}", &TalentCardSelected, Needs::LIVING_TRIBE},
    {"Join Voice Room, ObjId:{0}", &JoinVoiceRoom},
    {"Set Voice Public Channel, ObjId:{0}", &SetVoicePublicChannel},
    {"Enter UseSocialSkill, ObjId:{0}", &UseSocialSkill},
    {"Enter UseTauntSkill, ObjId:{0}", &UseTauntSkill},
    {"Enter AutoRevive, ObjId:{0}", &SetAutoRevive, Needs::NOTHING},
};

} // namespace

LockstepCmd LockstepCmd::Local(LockstepCmdType type, std::span<const int32_t> params) {
    LockstepCmd command;
    command.type = type;
    if (const Obj_MainPlayer* mainPlayer = ObjManager::Instance().MainPlayer())
        command.objId = mainPlayer->ObjID();
    std::copy_n(params.begin(), std::min(params.size(), command.params.size()), command.params.begin());
    return command;
}

bool LockstepCmd::IsKnown(int32_t type) {
    return type >= 0 && type < static_cast<int32_t>(std::size(COMMANDS));
}

Obj_Tribe* LockstepCmd::GetCmdObjTribe() const {
    return ObjManager::Instance().Find<Obj_Tribe>(objId);
}

bool LockstepCmd::IsCmdObjMainPlayer() const {
    const Obj_MainPlayer* mainPlayer = ObjManager::Instance().MainPlayer();
    return mainPlayer && mainPlayer->ObjID() == objId;
}

void LockstepCmd::Process() const {
    const Command& command = COMMANDS[static_cast<size_t>(type)];
    if (!command.process)
        return;
    Obj_Tribe* tribe = GetCmdObjTribe();
    if (command.needs != Needs::NOTHING && !tribe)
        return;
    if (command.needs == Needs::LIVING_TRIBE && tribe->IsDie())
        return;
    if (LogUtil::IsSyncLogOn())
        LogUtil::TextLog(std::string(16, '_') + command.logName, objId);
    if (tribe)
        command.process(*tribe, params);
}

void LockstepCmd::PreShow() const {
    Obj_MainPlayer* mainPlayer = ObjManager::Instance().MainPlayer();
    if (!IsCmdObjMainPlayer() || GetCmdObjTribe() != mainPlayer)
        return;
    if (type == LockstepCmdType::SKILL_AIM_START)
        mainPlayer->PreShowAimSkillTargetStart(Slot(params), AimDirection(params));
    else if (type == LockstepCmdType::SKILL_ACTIVATE)
        mainPlayer->PreShowUseSkill(Slot(params), AimDirection(params));
}

} // namespace client
