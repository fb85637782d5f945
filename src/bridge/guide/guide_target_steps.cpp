// Where a guide leads the player, whom it has him fight, and what that opponent does.
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/impact/impact_info.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/obj_helper.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "battle/world/scene_objects/obj_talent_card_item.h"
#include "bridge/guide/guide_step.h"
#include "bridge/guide/guide_targets.h"
#include "event/game_event_dispatch.h"
#include "event/show_actions.h"
#include "hud/utils_foes.h"

namespace client {

namespace {

// Used for tribes, NPCs and graves; scene items and talent cards are sought without it.
constexpr MyFactor RADIUS = MyFactor::one * 100; // within which targets are sought
// Goes with the player's forward direction as the angle of the search. The whole circle means that
// nobody is left out for standing behind him.
constexpr MyFactor FULL_TURN = MyFactor::one * 360;

Obj_MainPlayer* Player() {
    return ObjManager::Instance().MainPlayer();
}

Obj_Npc* ClosestNpc(const Obj& player) {
    return ObjHelper::GetClosetEnemyNpc(player.Position(), RADIUS, player.Forward(), FULL_TURN, true, false);
}

// The ways to a target that is sought when the guide asks for it.
struct TargetKind {
    // Returns null when there is nothing to go to. A plain function pointer suffices, as the
    // lambdas below capture nothing, and it lets the kinds be constants that serve as template
    // arguments.
    const Obj* (*find)(const Obj& player);
    bool isFollowed; // the line follows it; others are marked where they are
    bool isFinish;   // arrival finishes the guide, and so does the lack of a target
};
// The one kind that is followed. It ignores the player it is given, since GetClosetEnemyTribe
// looks him up itself.
constexpr TargetKind TRIBE{[](const Obj&) -> const Obj* { return GetClosetEnemyTribe(); }, true, false};
constexpr TargetKind NPC{[](const Obj& player) -> const Obj* { return ClosestNpc(player); }, false, false};
constexpr TargetKind GRAVE{
    [](const Obj& player) -> const Obj* { return ObjHelper::GetCloseGrave(player.Position(), RADIUS); },
    false, true};
constexpr TargetKind SCENE_ITEM{
    [](const Obj& player) -> const Obj* { return ObjHelper::GetCloseRes(player.Position()); }, false, true};
constexpr TargetKind TALENT_CARD{
    [](const Obj& player) -> const Obj* { return ObjHelper::GetCloseTalentCardItem(player.Position()); },
    false, true};

// Shows or hides the way to the closest target of a kind. With no grave in reach, GRAVE raises the
// finish event at once, so the guide does not wait for an arrival that cannot happen. NPC in the
// same case does nothing, and the script has to move on by other means.
template <const TargetKind& KIND>
void MoveToClosest(GuideAction& guide, bool bShow, int32_t targetEffectId, int32_t lineEffectId,
                   float guideFinishDistance) {
    Obj_MainPlayer* player = Player();
    if (!player)
        return;
    // Hiding needs only the two effect ids. It doesn't seek the target again, so it works even
    // when that is gone or another is closer by now.
    if (!bShow) {
        QueueShow(Show::StopSceneEffect{targetEffectId});
        player->CloseMoveLine(lineEffectId);
        return;
    }
    const std::string finish = KIND.isFinish ? guide.FinishEventName() : std::string();
    const MyFactor distance(guideFinishDistance);
    const Obj* target = KIND.find(*player);
    if (!target) {
        if (KIND.isFinish)
            GameEventDispatch::DispatchEventToCGuide(finish, Value());
    } else if (KIND.isFollowed) {
        // The object itself is handed over instead of its position, and no effect is played on the
        // ground, which would stay behind when the target walks off.
        player->ShowMoveLineToTarget(*target, lineEffectId, finish, distance);
    } else {
        QueueShow(Show::PlaySceneEffect{targetEffectId, target->Position().vec3(), {}});
        player->ShowMoveLineToTarget(target->Position(), lineEffectId, finish, distance);
    }
}

// Leads to a fixed point on the map. Unlike MoveToClosest, it gives the line the finish event in
// every case.
void GuideMoveToTargetPos(GuideAction& guide, bool bShow, float targetPosX, float targetPosZ,
                          int32_t targetEffectId, int32_t lineEffectId, float guideFinishDistance) {
    Obj_MainPlayer* player = Player();
    if (!player)
        return;
    if (!bShow) { // the line stays until another step closes it
        QueueShow(Show::StopSceneEffect{targetEffectId});
        return;
    }
    // The script gives x and z; the height is 0.
    const MyInt3 target(targetPosX, 0.0f, targetPosZ);
    QueueShow(Show::PlaySceneEffect{targetEffectId, target.vec3(), {}});
    player->ShowMoveLineToTarget(target, lineEffectId, guide.FinishEventName(),
                                 MyFactor(guideFinishDistance));
}

// Leaves the name of the finish event with the NPC that is closest now; one that comes closer
// later does not take its place. Without a player or an NPC in reach nothing is set.
void GuideKillClosestNpcObj(GuideAction& guide) {
    if (const Obj_MainPlayer* player = Player())
        if (Obj_Npc* npc = ClosestNpc(*player))
            npc->SetGuideDieFinishEvent(guide.FinishEventName());
}

// A step for the opponent, which is sought anew each time.
template <auto BODY, typename Signature = decltype(BODY)>
struct Opponent;
// Takes the argument types from the body's signature and puts the guide in front, which is the
// form that GuideStep expects. MoveToTargetPos(Obj_Tribe&, float, float) thus becomes
// Step(GuideAction&, float, float). Without an opponent the step is dropped silently.
template <auto BODY, typename... A>
struct Opponent<BODY, void (*)(Obj_Tribe&, A...)> {
    static void Step(GuideAction&, A... arguments) {
        if (Obj_Tribe* tribe = GetClosetEnemyTribe())
            BODY(*tribe, arguments...);
    }
};

// Not an Opponent step, because it needs the guide for the event's name. The hit count matters
// only when isDieTriggerEvent is false.
void GuideKillClosestTribeObj(GuideAction& guide, bool isDieTriggerEvent, int32_t hitCountIfIsHitTrigger) {
    Obj_Tribe* tribe = GetClosetEnemyTribe();
    if (!tribe)
        return;
    if (isDieTriggerEvent)
        tribe->SetGuideDieFinishEvent(guide.FinishEventName());
    else
        tribe->SetGuideHitFinishEvent(guide.FinishEventName(), hitCountIfIsHitTrigger);
}

// The number is a slot, though the step's name for scripts speaks of a talent id. The card is
// equipped before the skill is prepared.
void EquipAndPrepareSkill(Obj_Tribe& tribe, int32_t talentSlot) {
    tribe.ObjTalentLogic()->EquipTalentCardData(static_cast<TalentSlot>(talentSlot));
    tribe.ObjSkillLogic()->PrepareSkill(SkillIndex::SI_SUB_WEAPON, MyInt3::zero);
}
void EnableAI(Obj_Tribe& tribe, bool isEnabled) {
    tribe.EnableAILogic(isEnabled);
}
// Player() needs no test in these bodies: GetClosetEnemyTribe finds nobody without a player, and
// then Opponent does not call them.
void MoveToMainPlayer(Obj_Tribe& tribe) {
    tribe.MoveTo(Player()->ObjID(), ObjType::OBJ_MAIN_PLAYER, {});
}
void MoveToTargetPos(Obj_Tribe& tribe, float targetPosX, float targetPosZ) {
    tribe.MoveTo(MyInt3(targetPosX, 0.0f, targetPosZ), {});
}
void UseSkillToMainPlayer(Obj_Tribe& tribe) {
    // From the opponent to the player: with the player at x = 10 and the opponent at x = 4 the
    // difference is +6, so the skill goes towards greater x.
    MyInt3 direction = Player()->Position() - tribe.Position();
    tribe.UseSkill(SkillIndex::SI_SUB_WEAPON, direction.Normalize());
}
void RemoveImpact(Obj_Tribe& tribe, int32_t impactId) {
    tribe.StopImpactById(impactId);
}
// Step does nothing with the tribe after its body returns, so the release may be the last thing
// that happens to it.
void Disappear(Obj_Tribe& tribe) {
    tribe.Release();
}

// So much further away than who fights.
bool IsFoeNear(GuideAction&, float further) {
    // Answers the script at once. The test of foe comes first, and a foe implies a player, so the
    // distance can be taken without another test. A foe at exactly the limit does not count as
    // near.
    const Obj_Tribe* foe = GetClosetEnemyTribe();
    return foe &&
           Length(foe->Position().vec3() - Player()->Position().vec3()) < Utils::FIGHT_DISTANCE + further;
}

// So that the wheel is of use to him.
bool HasWeaponsToChoose(GuideAction&) {
    // Each slot adds 1 when it is unlocked and holds a valid card, otherwise 0. Two of the four
    // are enough.
    const TalentLogic* talents = TalentLogic::OfPlayer();
    int32_t count = 0;
    for (const TalentSlot slot : {TalentSlot::TS_SUBWEAPON_BLUE, TalentSlot::TS_SUBWEAPON_WHTITE,
                                  TalentSlot::TS_SUBWEAPON_RED, TalentSlot::TS_SUBWEAPON_YELLOW})
        count +=
            talents && talents->GetTalentUnLockStatus(slot) && talents->GetTalentCardBySlot(slot).IsValid();
    // Without talents the count stays 0, and the player is not asked at all.
    return count > 1 && Player()->IsEnableChangeTalentCard();
}

} // namespace

// Sought anew at each call, so two steps in a row may get different tribes when the player or the
// tribes have moved in between.
Obj_Tribe* GetClosetEnemyTribe() {
    const Obj_MainPlayer* player = Player();
    return player ? ObjHelper::GetClosetTribe(TargetType::ENEMY, player, player->Position(), RADIUS,
                                              player->Forward(), FULL_TURN, true)
                  : nullptr;
}

void ReceiveGuideImpact(Obj_Tribe& tribe, int32_t impactId) {
    tribe.ReceiveImpact(ImpactInfo::Create(impactId, nullptr, -1, -1, 0, true), true);
}
void UseGuideSocialSkill(Obj_Tribe& tribe, int32_t skillId) {
    tribe.UseSocialSkill(skillId, -1);
}

// The name for scripts is given apart from the body. OPPONENT_STEP(ClosetTribeMoveToTargetPos,
// MoveToTargetPos) gives them ScriptClosetTribeMoveToTargetPos(delay, x, z).
#define OPPONENT_STEP(Name, Body) GUIDE_STEP_AS("Script" #Name, &Opponent<&Body>::Step)

std::span<const ScriptMember> GuideTargetSteps() {
    // The first two answer directly and take no delay; the rest are scheduled. Scripts call them
    // by these exact names, so the mixture of Closet and Closest has to be kept.
    static constexpr ScriptMember steps[] = {
        SCRIPT_EXTENSION(GuideAction, IsFoeNear, &IsFoeNear),
        SCRIPT_EXTENSION(GuideAction, HasWeaponsToChoose, &HasWeaponsToChoose),
        GUIDE_STEP(GuideMoveToTargetPos),
        GUIDE_STEP_AS("ScriptGuideMoveToClosestTribeObj", &MoveToClosest<TRIBE>),
        GUIDE_STEP_AS("ScriptGuideMoveToClosestNpcObj", &MoveToClosest<NPC>),
        GUIDE_STEP_AS("ScriptGuideMoveToClosestGraveObj", &MoveToClosest<GRAVE>),
        GUIDE_STEP_AS("ScriptGuideMoveToClosetSceneItemObj", &MoveToClosest<SCENE_ITEM>),
        GUIDE_STEP_AS("ScriptGuideMoveToClosetTalentCardItemObj", &MoveToClosest<TALENT_CARD>),
        GUIDE_STEP(GuideKillClosestTribeObj),
        GUIDE_STEP(GuideKillClosestNpcObj),
        OPPONENT_STEP(ClosetTribeEquipAndPrepareSkillByTalentId, EquipAndPrepareSkill),
        OPPONENT_STEP(ClosetTribeEnableAI, EnableAI),
        OPPONENT_STEP(ClosetTribeMoveToMainPlayer, MoveToMainPlayer),
        OPPONENT_STEP(ClosetTribeMoveToTargetPos, MoveToTargetPos),
        OPPONENT_STEP(ClosetTribeUseSkillToMainPlayer, UseSkillToMainPlayer),
        OPPONENT_STEP(ClosetTribeUseSocialSkill, UseGuideSocialSkill),
        OPPONENT_STEP(ClosestTribeAddImpact, ReceiveGuideImpact),
        OPPONENT_STEP(ClosestTribeRemoveImpact, RemoveImpact),
        OPPONENT_STEP(ClosestTribeDisappear, Disappear),
    };
    return steps;
}

} // namespace client
