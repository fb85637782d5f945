/*
 * Packs the local player's actions into integers and unpacks them again when their turn runs. Each
 * sender method builds a LockstepCmd for the main player through SendLockstepCmd, which hands it
 * to the server connection online and to the local buffer offline. When a turn runs, Process finds
 * the row of the command's type in COMMANDS, checks whether the tribe's state still lets the
 * command count, and calls the handler, which turns the integers back into slots, angles and ids.
 * What a sender packs and what its handler reads must therefore change together, and so must the
 * enum and the table.
 */
#include "battle/flow/lockstep/lockstep_cmd.h"

#include "battle/battle_host.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/memory_logic.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/talent_logic.h"
#include "config/tables/tab_communication_card.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "core/math/portable_math.h"
#include "core/math/utils_geometry.h"
#include "event/event_define.h"

#include <algorithm>

namespace client {

using Params = std::array<int32_t, MOST_LOCKSTEP_PARAMS>;

// ---- the commands, each packed beside what unpacks it

static void Send(LockstepCmdType type, std::initializer_list<int32_t> params = {}) {
    // The span only borrows the list, which lives until the caller's statement ends. That is
    // enough because LockstepCmd::Local copies the values before this call returns.
    LockstepSender::SendLockstepCmd(type, std::span(params.begin(), params.size()));
}

// From x toward z, up to a full turn.
static double AngleOf(Vector3 way) {
    // The arc cosine covers only half a turn, so a negative z is mirrored into the other half: (0,
    // -1) in x and z gives 2π - π/2 = 3π/2. The height is ignored, and a way without length gives
    // 0 instead of a division by zero.
    const double x = way.x, z = way.z, length = PortableMath::Sqrt(x * x + z * z);
    const double angle = length > 0 ? PortableMath::Acos(x / length) : 0;
    return z < 0 ? 2 * PortableMath::PI - angle : angle;
}

// What had to wait until the tribe could do it doesn't begin any more once the player has let go.
static void Forget(const Obj_Tribe& tribe, MemoryCmdType type) {
    if (MemoryLogic* memory = tribe.ObjMemoryLogic())
        memory->RemoveMemoryCmd(type);
}

// Moves travel in thousandths of a radian, half a turn on, so that 3142 is along x.
void LockstepSender::Move(Vector3 way) {
    // Both parts are negated, which turns the way by half a turn. Straight along z becomes -z,
    // whose angle is 4.712, so 4712 is sent.
    Send(LockstepCmdType::MOVE_START, {static_cast<int32_t>(AngleOf({-way.x, 0, -way.z}) * 1000)});
}
// Takes the half turn off again: 4712 becomes 4.712 - 3.142 = 1.570, which is along z. Values
// below half a turn become negative angles, down to about -3.14 for 0.
static void MoveStart(Obj_Tribe& tribe, const Params& params) {
    constexpr float HALF_TURN = 3.1415927f;
    tribe.MoveToDirection(Utils::GetVec3ByAngle(static_cast<float>(params[0]) * 0.001f - HALF_TURN));
}

void LockstepSender::StopMove() {
    Send(LockstepCmdType::MOVE_STOP);
}
static void MoveStop(Obj_Tribe& tribe, const Params&) {
    Forget(tribe, MemoryCmdType::MCT_MOVE_START);
    tribe.StopMove();
}

// Aims travel in ten-thousandths of a radian, after the slot.
static void SendAim(LockstepCmdType type, SkillIndex slot, Vector3 way) {
    // Along z the angle is 1.5707..., so 15707 is sent. No half turn is added here, unlike in
    // Move, and AimDirection takes none off. The fraction is cut, not rounded.
    Send(type, {static_cast<int32_t>(slot), static_cast<int32_t>(AngleOf(way) * 10000)});
}
// Reads the second parameter, so it fits only commands that were packed by SendAim.
static MyInt3 AimDirection(const Params& params) {
    return Utils::GetVec3ByAngle(static_cast<float>(params[1]) * 0.0001f).Normalize();
}
static SkillIndex Slot(const Params& params) {
    return static_cast<SkillIndex>(params[0]);
}

void LockstepSender::Aim(SkillIndex slot, Vector3 way) {
    SendAim(LockstepCmdType::SKILL_AIM_START, slot, way);
}
// Runs for the tribe of whichever player gave the command, but only the main player has a preview
// to take back. The type check must stay in front of the cast, which is valid for that object type
// alone.
static void SkillAimStart(Obj_Tribe& tribe, const Params& params) {
    // Its preview was shown before; a refused aim takes that back.
    if (!tribe.AimSkillTargetStart(Slot(params), AimDirection(params)) &&
        tribe.GetObjType() == ObjType::OBJ_MAIN_PLAYER)
        static_cast<Obj_MainPlayer&>(tribe).PreShowAimSkillTargetCancel(Slot(params));
}

void LockstepSender::CancelAim(SkillIndex slot, Vector3 way) {
    SendAim(LockstepCmdType::SKILL_AIM_CANCEL, slot, way);
}
// An aim that still waits in the tribe's memory is removed first, or it could start after it was
// cancelled.
static void SkillAimCancel(Obj_Tribe& tribe, const Params& params) {
    Forget(tribe, MemoryCmdType::MCT_SKILL_AIM);
    tribe.AimSkillTargetCancel(Slot(params), AimDirection(params));
}

void LockstepSender::UseSkill(SkillIndex slot, Vector3 way) {
    SendAim(LockstepCmdType::SKILL_ACTIVATE, slot, way);
}
static void SkillActivate(Obj_Tribe& tribe, const Params& params) {
    tribe.UseSkill(Slot(params), AimDirection(params));
}

// For coins one comes back after a wait, without asking. Against others only friends and refuges revive.
static bool MayRevive(const Obj_Tribe& tribe) {
    if (tribe.IsAutoRevive())
        return true;
    // A ghost is judged by its percentage alone and never reaches the last rule. At 0.5 it stays a
    // ghost even in an offline battle where another dead tribe could revive at once.
    if (tribe.IsGhost())
        return tribe.GhostRevivePercent() >= 1;
    return !CombatUtil::GetCoinCombatLogic() && !CombatUtil::IsNeedOnLine();
}

void LockstepSender::Revive(int32_t tribeBaseAttrId) {
    Send(LockstepCmdType::REVIVE, {tribeBaseAttrId});
}
// The table lets this command count from anybody, the living included, so the check for death has
// to be made here. A request that isn't granted ends without an answer.
static void Revive(Obj_Tribe& tribe, const Params&) {
    if (tribe.IsDie() && MayRevive(tribe))
        CCEventDefine::CombatReviveTribeObj.Dispatch({.ObjId = tribe.ObjID(),
                                                      .X = MyFactor(tribe.Position().x, 1000),
                                                      .Z = MyFactor(tribe.Position().z, 1000),
                                                      .IsCleanItems = true});
}

void LockstepSender::BeginCampsite() {
    Send(LockstepCmdType::CAMPSITE_BEGIN);
}
static void CampsiteBegin(Obj_Tribe& tribe, const Params&) {
    tribe.BeginCampsite(false);
}

void LockstepSender::EndCampsite() {
    Send(LockstepCmdType::CAMPSITE_END);
}
static void CampsiteEnd(Obj_Tribe& tribe, const Params&) {
    tribe.EndCampsite(true, false);
}

void LockstepSender::Buy(CampsiteResBtnType offer, int32_t rowId) {
    Send(LockstepCmdType::CAMPSITE_RESCONSUME, {static_cast<int32_t>(offer), rowId});
}
static void CampsiteResConsume(Obj_Tribe& tribe, const Params& params) {
    tribe.CampsiteResConsume(static_cast<CampsiteResBtnType>(params[0]), params[1]);
}

void LockstepSender::PickPedestal() {
    Send(LockstepCmdType::PICK_PEDESTAL);
}
// An empty handler is not the same as none: Process leaves a row without a handler before it logs,
// while this command still appears in the synchronisation log.
static void PickPedestal(Obj_Tribe&, const Params&) {} // pedestals are picked by standing on them

void LockstepSender::TakeWeapon(TalentSlot slot) {
    Send(LockstepCmdType::TALENT_CARD_SELECTED, {static_cast<int32_t>(slot)});
}
// The slot goes to the talent logic if the tribe has one; otherwise the command has no effect.
static void TalentCardSelected(Obj_Tribe& tribe, const Params& params) {
    if (TalentLogic* talents = tribe.ObjTalentLogic())
        talents->DelayEquipTalentCardData(static_cast<TalentSlot>(params[0]));
}

void LockstepSender::JoinVoiceRoom(int32_t memberId) {
    Send(LockstepCmdType::JOIN_VOICE_ROOM, {memberId});
}
static void JoinVoiceRoom(Obj_Tribe& tribe, const Params& params) {
    BattleHost::Instance().SetVoiceMemberGuid(params[0], tribe.Guid());
}

void LockstepSender::SetVoicePublicChannel(bool isOpen) {
    // The bool becomes 1 or 0 in the list. The handler opens the channel for exactly 1 and closes
    // it for other values.
    Send(LockstepCmdType::SET_VOICE_PUBLIC_CHANNEL, {isOpen});
}
static void SetVoicePublicChannel(Obj_Tribe& tribe, const Params& params) {
    tribe.SetIsOpenPublicChannel(params[0] == 1);
}

void LockstepSender::UseSocialSkill(int32_t skillId, int32_t cardId) {
    Send(LockstepCmdType::USE_SOCIAL_SKILL, {skillId, cardId});
}
// Only what the card says. Any other skill would be a blow that costs nothing.
static void UseSocialSkill(Obj_Tribe& tribe, const Params& params) {
    // Both ids come from the command, so the card is looked up again on the running side and must
    // name the same skill. Without such a card nothing happens.
    const Tab_CommunicationCard* card = TableManager::GetCommunicationCardByID(params[1], 0);
    if (card != nullptr && card->SkillID == params[0])
        tribe.UseSocialSkill(params[0], params[1]);
}

void LockstepSender::UseTauntSkill() {
    Send(LockstepCmdType::USE_TAUNT_SKILL);
}
static void UseTauntSkill(Obj_Tribe& tribe, const Params&) {
    tribe.UseTauntSkill();
}

// For lessons. Against others nobody may make himself immortal.
void LockstepSender::SetAutoRevive(bool isOn) {
    Send(LockstepCmdType::SET_AUTO_REVIVE, {isOn});
}
static void SetAutoRevive(Obj_Tribe& tribe, const Params& params) {
    // The check stands in the handler and not in the sender, so that online the command changes
    // nothing, whoever it came from.
    if (!CombatUtil::IsNeedOnLine())
        tribe.SetIsAutoRevive(params[0] != 0);
}

// ---- running them

namespace {

// Whose commands count when their turn comes. A band may fall while one is on its way, and then only speaks.
enum class From { LIVING, WALKING, ALL_TRIBES, ANYBODY };

// One row of the table below. A row without a handler marks a type that does nothing when its turn
// comes, and a row that names no From counts from the living only.
struct Command {
    const char* logName; // in the synchronisation log
    // Takes a reference, so Process has to make sure that there is a tribe, even for rows that
    // count from anybody.
    void (*process)(Obj_Tribe& tribe, const Params& params);
    From from = From::LIVING;

    bool CountsFrom(const Obj_Tribe* tribe) const {
        if (from == From::ANYBODY)
            return true;
        // Without a tribe none of these three kinds counts. A dead ghost counts for WALKING and
        // ALL_TRIBES but not for LIVING, and a dead tribe that is no ghost counts for ALL_TRIBES
        // alone.
        return tribe &&
               (!tribe->IsDie() || from == From::ALL_TRIBES || (from == From::WALKING && tribe->IsGhost()));
    }
};

// The type's value is the index, so each row must stand at the place of its enum member; EMPTY,
// for one, is the third row and has the value 2. A new type needs its row at the same place.
constexpr Command COMMANDS[] = {
    // by LockstepCmdType
    {"Enter MoveStart, ObjId:{0}", &MoveStart, From::WALKING},
    {"Enter MoveStop ObjId:{0}", &MoveStop, From::WALKING},
    {nullptr, nullptr}, // EMPTY
    {"Enter AimSkillTargetStart, ObjId:{0}", &SkillAimStart},
    {"Enter AimSkillCancel, ObjId:{0}", &SkillAimCancel},
    {"Enter AimSkillActivate, ObjId:{0}", &SkillActivate},
    {"Enter Revive, ObjId:{0}", &Revive, From::ANYBODY},
    {"Enter BeginCampsite ObjId:{0}", &CampsiteBegin},
    {"Enter EndCampsite ObjId:{0}", &CampsiteEnd},
    {"Enter LockstepCmd_CampsiteResConsume, ObjId:{0}", &CampsiteResConsume},
    {"Enter PickPedestal, ObjId:{0}", &PickPedestal},
    {"Enter TalentCardSelected, ObjId:{0}", &TalentCardSelected},
    {"Join Voice Room, ObjId:{0}", &JoinVoiceRoom, From::ALL_TRIBES},
    {"Set Voice Public Channel, ObjId:{0}", &SetVoicePublicChannel, From::ALL_TRIBES},
    {"Enter UseSocialSkill, ObjId:{0}", &UseSocialSkill, From::ALL_TRIBES},
    {"Enter UseTauntSkill, ObjId:{0}", &UseTauntSkill},
    {"Enter AutoRevive, ObjId:{0}", &SetAutoRevive, From::ANYBODY},
};
// The first condition demands a row for each member, the second that the last value fits the last
// row: 17 rows need 16 as the highest value. Two rows that changed places would pass both, so
// their order has to be kept by hand.
static_assert(std::size(COMMANDS) == EnumMembers<LockstepCmdType>().size() &&
              std::ssize(COMMANDS) == EnumMembers<LockstepCmdType>().back().value + 1); // no gaps

} // namespace

// Values outside the enum are dropped here, because the type later serves as an index into
// COMMANDS without another check.
void LockstepSender::SendLockstepCmd(LockstepCmdType cmdType, std::span<const int32_t> paramArr) {
    if (!IsLockstepCmdType(static_cast<int32_t>(cmdType)))
        return;
    const LockstepCmd cmd = LockstepCmd::Local(cmdType, paramArr);
    // Online the command takes effect when a turn from the server brings it, and until then the
    // player sees only its preview. Offline it goes into the buffer at once, without a preview.
    if (CombatUtil::IsNeedOnLine())
        LockstepManager::Instance().SendLockstepCmd(cmd);
    else
        LockstepManager::Instance().ReceiveLockstepCmd(cmd);
}

LockstepCmd LockstepCmd::Local(LockstepCmdType type, std::span<const int32_t> params) {
    LockstepCmd command;
    command.type = type;
    // Without a main player the id stays -1, which LockstepManager::SendLockstepCmd takes as a
    // sign not to send. The turn stays 0 here; offline the manager fills it in.
    if (const Obj_MainPlayer* mainPlayer = ObjManager::Instance().MainPlayer())
        command.objId = mainPlayer->ObjID();
    // The smaller count wins: missing parameters keep their 0, and surplus ones are cut off.
    std::copy_n(params.begin(), std::min(params.size(), command.params.size()), command.params.begin());
    return command;
}

// Looks the tribe up anew at each call, since it may have gone between the giving of the command
// and its turn. Callers must expect null.
Obj_Tribe* LockstepCmd::GetCmdObjTribe() const {
    return ObjManager::Instance().Find<Obj_Tribe>(objId);
}

bool LockstepCmd::IsCmdObjMainPlayer() const {
    const Obj_MainPlayer* mainPlayer = ObjManager::Instance().MainPlayer();
    return mainPlayer && mainPlayer->ObjID() == objId;
}

// The type must be a member of the enum, as it is used as an index. Both ways into the buffer
// check that beforehand.
void LockstepCmd::Process() const {
    const Command& command = COMMANDS[static_cast<size_t>(type)];
    Obj_Tribe* tribe = GetCmdObjTribe();
    // Stands before the log line for two reasons: EMPTY has neither a handler nor a name to log,
    // and a command that doesn't count must leave no trace in the synchronisation log.
    if (!command.process || !command.CountsFrom(tribe))
        return;
    if (LogUtil::IsSyncLogOn())
        LogUtil::TextLog(std::string(16, '_') + command.logName, objId);
    // Commands that count from anybody get here without a tribe, too. They are logged but not run.
    if (tribe)
        command.process(*tribe, params);
}

void LockstepCmd::PreShow() const {
    Obj_MainPlayer* mainPlayer = ObjManager::Instance().MainPlayer();
    // Uses the same rule as Process, so that a dead player sees no preview of a skill that
    // wouldn't count. The first condition also rules out a null main player before the pointer is
    // used below.
    if (!IsCmdObjMainPlayer() || GetCmdObjTribe() != mainPlayer ||
        !COMMANDS[static_cast<size_t>(type)].CountsFrom(mainPlayer))
        return;
    // Only the display is touched here; the battle itself changes in Process. An aim that is shown
    // now and refused later is taken back by SkillAimStart.
    switch (type) {
    case LockstepCmdType::SKILL_AIM_START:
        return mainPlayer->PreShowAimSkillTargetStart(Slot(params), AimDirection(params));
    case LockstepCmdType::SKILL_ACTIVATE:
        mainPlayer->PreShowUseSkill(Slot(params), AimDirection(params));
        return mainPlayer->PreShowAimedSkill(Slot(params), AimDirection(params));
    case LockstepCmdType::USE_TAUNT_SKILL:
        return mainPlayer->PreShowUseSkill(SkillIndex::SI_TAUNT, mainPlayer->Position());
    default:
        return;
    }
}

} // namespace client
