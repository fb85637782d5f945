// The poison and the sunshine.
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/modes/combat_logic_poison.h"
#include "battle/flow/modes/combat_logic_sunshine.h"
#include "core/math/utils_geometry.h"

namespace client::CombatUtil {

namespace {

// The logic's answer, or the neutral one in another kind of battle.
template <typename Logic, typename T>
T Ask(const Logic* logic, T (Logic::*question)() const, T neutral) {
    // Takes a pointer to a const getter without parameters, so a new question fits only if the
    // logic offers it in that form.
    return logic ? (logic->*question)() : neutral;
}

// Left out, `neutral` is a value-initialised T: false for a bool, 0 for a number. Callers for whom
// that would be misleading, as with ids, pass their own.
template <typename T>
T AskPoison(T (CombatLogic_Poison::*question)() const, T neutral = T()) {
    return Ask<CombatLogic_Poison>(GetPoisonCombatLogic(), question, neutral);
}

template <typename T>
T AskSunshine(T (CombatLogic_SunShine::*question)() const, T neutral = T()) {
    return Ask<CombatLogic_SunShine>(GetSunShineCombatLogic(), question, neutral);
}

// Radii count in whole world units.
bool IsInCircle(MyInt3 center, MyFactor circleRadius, MyInt3 pos, MyFactor radius) {
    // Both radii are floored before the subtraction: a circle of 10.9 and an asker of 1.5 give 10
    // - 1 = 9. The asker has to fit in whole, not just with its centre.
    const int32_t reach = circleRadius.floorInt() - radius.floorInt();
    // A reach below 1 is refused first, because squaring would hide its sign: 2 - 5 = -3 would
    // pass as 9. Positions count 1000 to a world unit, hence the division by 1000000. With a reach
    // of 9, an offset of 8990 gives 80 < 81 and is inside, while 9000 gives 81 and is outside.
    return reach >= 1 && (center - pos).sqrMagnitudeLong() / 1000000 < reach * reach;
}

} // namespace

// Null unless a poison battle is running. The kind is what makes the static_cast valid, so it has
// to agree with the class of the logic.
CombatLogic_Poison* GetPoisonCombatLogic() {
    CombatLogic_Base* logic = CombatManager::Instance().CombatLogic();
    return logic && logic->Kind() == BattleType::POISON ? static_cast<CombatLogic_Poison*>(logic) : nullptr;
}

bool IsHaveSafeArea() {
    return AskPoison(&CombatLogic_Poison::IsHaveSafeArea);
}

bool IsSafeAreaCollapsing() {
    return AskPoison(&CombatLogic_Poison::IsSafeAreaCollapsing);
}

MyInt3 GetSafeAreaCenterPosition() {
    return AskPoison(&CombatLogic_Poison::CurSafeAreaCenter);
}

MyFactor GetSafeAreaRadius() {
    return AskPoison(&CombatLogic_Poison::CurSafeAreaRadius, MyFactor::zero);
}

MyInt3 GetEndCollapseSafeAreaCenterPosition() {
    return AskPoison(&CombatLogic_Poison::EndCollapseSafeArea).CenterPos;
}

MyFactor GetEndCollapseSafeAreaRadius() {
    return AskPoison(&CombatLogic_Poison::EndCollapseSafeArea).Radius;
}

// No safe area means that everywhere is inside, the opposite of CheckInSunshineArea. Callers can
// thus filter by it in all modes.
bool CheckInCurSafeArea(MyInt3 pos, MyFactor radius) {
    return !IsHaveSafeArea() || IsInCircle(GetSafeAreaCenterPosition(), GetSafeAreaRadius(), pos, radius);
}

bool CheckInEndCollapseSafeArea(MyInt3 pos, MyFactor radius) {
    // While nothing shrinks, the current area is taken for the final one, and without an area the
    // answer is true by way of CheckInCurSafeArea.
    if (!IsHaveSafeArea() || !IsSafeAreaCollapsing())
        return CheckInCurSafeArea(pos, radius);
    return IsInCircle(GetEndCollapseSafeAreaCenterPosition(), GetEndCollapseSafeAreaRadius(), pos, radius);
}

// Tells whether a move leads away from the centre by more than the offset. From a distance of 10
// to one of 14 with an offset of 3 it's true; to 13 it's false, since the difference must exceed
// the offset. Moves towards the centre never count.
bool CheckTargetFarFromSafeDistance(MyInt3 safeCenter, MyInt3 originPos, MyInt3 targetPos,
                                    MyFactor offsetDistance) {
    if (!IsHaveSafeArea() || offsetDistance <= 0)
        return false;
    const MyFactor target = Utils::GetHorizontalDistance(safeCenter, targetPos);
    const MyFactor origin = Utils::GetHorizontalDistance(safeCenter, originPos);
    return target > origin && target - origin > offsetDistance;
}

int32_t GetAddPoisonDeltaTime() {
    return AskPoison(&CombatLogic_Poison::AddPoisonDeltaTime);
}

int32_t GetAddPoisonValue() {
    return AskPoison(&CombatLogic_Poison::AddPoisonValue);
}

// Carrying at least one meat item switches to the other maximum, but only where IsPoisonDamageMeat
// holds; otherwise the items aren't even looked up. In other modes the result is 0.
int32_t GetPlayerPoisonMaxValue(uint64_t uGuid) {
    const CombatManager& manager = CombatManager::Instance();
    const bool hasMeat = IsPoisonDamageMeat() && manager.PlayerCombatDataContainer().GetPlayerSceneItemNum(
                                                     uGuid, manager.MeatItemId()) > 0;
    return AskPoison(hasMeat ? &CombatLogic_Poison::PlayerMeatPoisonMaxValue
                             : &CombatLogic_Poison::PlayerPoisonMaxValue);
}

bool IsPoisonDamageMeat() {
    return AskPoison(&CombatLogic_Poison::IsPoisonDamageMeat);
}

bool HasScenePoison() {
    return AskPoison(&CombatLogic_Poison::HasScenePoison);
}

int32_t GetScenePoisonDeltaTime() {
    return AskPoison(&CombatLogic_Poison::ScenePoisonDeltaTime);
}

int32_t GetScenePoisonValue() {
    return AskPoison(&CombatLogic_Poison::ScenePoisonValue);
}

// The counterpart of GetPoisonCombatLogic: a battle has one kind, so at most one of the two isn't
// null.
CombatLogic_SunShine* GetSunShineCombatLogic() {
    CombatLogic_Base* logic = CombatManager::Instance().CombatLogic();
    return logic && logic->Kind() == BattleType::SUNSHINE ? static_cast<CombatLogic_SunShine*>(logic)
                                                          : nullptr;
}

bool IsHaveSunshineArea() {
    return AskSunshine(&CombatLogic_SunShine::IsHaveSunshineArea);
}

bool IsSunshineCollapsing() {
    return AskSunshine(&CombatLogic_SunShine::IsSunshineCollapsing);
}

bool IsSunshineMoving() {
    return AskSunshine(&CombatLogic_SunShine::IsSunshineMoving);
}

bool IsSunshineDelay() {
    return AskSunshine(&CombatLogic_SunShine::IsSunshineDelay);
}

MyInt3 GetSunshineAreaCenterPosition() {
    return AskSunshine(&CombatLogic_SunShine::CurSunshineAreaCenter);
}

// Other modes answer zero, and HasSunRevive and the lit-only draw of CombatPoints rely on this to
// stay switched off there.
MyFactor GetSunshineAreaRadius() {
    return AskSunshine(&CombatLogic_SunShine::CurSunshineAreaRadius, MyFactor::zero);
}

MyInt3 GetBeginSunshineAreaCenterPosition() {
    return AskSunshine(&CombatLogic_SunShine::BeginSunshineCenterPos);
}

MyInt3 GetTargetSunshineAreaCenterPosition() {
    return AskSunshine(&CombatLogic_SunShine::EndSunshineCenterPos);
}

MyFactor GetTargetSunshineAreaRadius() {
    return AskSunshine(&CombatLogic_SunShine::EndSunshineRadius, MyFactor::zero);
}

// Without a sunshine area nowhere is lit, so code that filters by this must first ask whether the
// sun matters at all.
bool CheckInSunshineArea(MyInt3 pos, MyFactor radius) {
    return IsHaveSunshineArea() &&
           IsInCircle(GetSunshineAreaCenterPosition(), GetSunshineAreaRadius(), pos, radius);
}

// The player id is ignored: the maximum is the same for everyone.
int32_t GetPlayerSunshineMaxValue(uint64_t) {
    return AskSunshine(&CombatLogic_SunShine::PlayerSunshineMaxValue);
}

int32_t GetAddSunshineDeltaTime() {
    return AskSunshine(&CombatLogic_SunShine::AddSunshineDeltaTime);
}

int32_t GetAddSunshineValue() {
    return AskSunshine(&CombatLogic_SunShine::AddSunshineValue);
}

// The neutral answer is -1, since the default 0 could be taken for an item's id.
int32_t GetSunshineAddItemId() {
    return AskSunshine(&CombatLogic_SunShine::SunshineAddItemId, -1);
}

int32_t GetSunshineCollapseReamainSec() {
    return AskSunshine(&CombatLogic_SunShine::SunshineCollapseReamainSec);
}

int32_t GetSunshineNextActionRemainSecond() {
    return AskSunshine(&CombatLogic_SunShine::GetSunshineNextActionRemainSecond);
}

// In other modes this is the enumerator with the value 0, so a caller that must tell the
// difference should ask GetSunShineCombatLogic.
SunshineActionType GetSunshineNextActionType() {
    return AskSunshine(&CombatLogic_SunShine::NextSunshineActionType);
}

// An area alone isn't enough: once its radius is down to 0, this turns false even if the logic
// still reports an area.
bool HasSunRevive() {
    return IsHaveSunshineArea() && GetSunshineAreaRadius() > 0;
}

int32_t GetAddSunReviveDeltaTime() {
    return AskSunshine(&CombatLogic_SunShine::AddSunReviveDeltaTime);
}

int32_t GetAddSunReviveValue() {
    return AskSunshine(&CombatLogic_SunShine::AddSunReviveValue);
}

int32_t GetSunReviveMaxValue() {
    return AskSunshine(&CombatLogic_SunShine::SunReviveMaxValue);
}

int32_t GetGhostEliminateTime() {
    return AskSunshine(&CombatLogic_SunShine::GhostEliminateTime);
}

// As with the item id, -1 stands for none, and it has to be checked before the impact is used.
int32_t GetGhostReviveImpactId() {
    return AskSunshine(&CombatLogic_SunShine::GhostReviveImpactId, -1);
}

} // namespace client::CombatUtil
