#pragma once

#include "battle/objects/tribe/obj_tribe.h"

#include <optional>

namespace client {

class SkillLogic_MainPlayer;

// The tip of the nearest thing that the player could use, as it was last shown.
struct BattleTip {
    BattleTipType Type = BattleTipType::BTT_NONE;
    int32_t ObjId = -1;
    int32_t TextId = -1;
    int32_t Param = -1; // what the type tells of, as are the next
    std::array<std::optional<int32_t>, 4> More{};
    bool IsShown = true;

    bool operator==(const BattleTip&) const = default;
};

struct MainPlayerView {
    bool m_bMainPlayerPoisonUIOn = false;
    bool m_bMainplayerPoisonPercentUIOn = false;
    int32_t m_nPoisonValueCache = 0; // as shown last, as are the next
    int32_t m_nSunshineValueCache = 0;
    bool m_bHaveMeatCache = false;
    BattleTip m_Tip;
    std::vector<uint64_t> m_CanHearVoiceList;
    std::vector<int32_t> m_GrassNpcList; // made transparent
    uint32_t m_uCheckGrassNpcSec = 0;    // milliseconds since the last look at them
    bool m_bIsSkillAimStart = false;
    bool m_IsAimOver = false; // for the finger, while the battle may yet have to begin it
    MyInt3 m_IndicatorDir;    // also of the last use
};

// The local player's tribe. For the battle it is like any other, and it keeps the player's interface
// informed.
class Obj_MainPlayer final : public Pooled<MainPlayerView, Obj_Tribe> {
public:
    bool Init(const Obj_Init_Data& initData) override;
    void LateInit() override;
    void LateTick(uint32_t uDeltaTimeMS) override;

    bool OnDie() override;
    bool OnRevive() override;
    void OnBecameGhost() override;
    void OnEliminated() override;
    void OnGhostInSunshineArea(uint32_t uDeltaTimeMS) override;
    void AddMeatLimit(int32_t addValue, AttrDataType dataType) override;
    void CutMeatLimit(int32_t cutValue, AttrDataType dataType) override;

    bool AimSkillTargetStart(SkillIndex skillIndex, MyInt3 offsetPos) override;
    void AimSkillTargetUpdate(SkillIndex skillIndex, MyInt3 offsetPos, bool bIsOnTouchPos);
    void AimSkillTargetCancel(SkillIndex skillIndex, MyInt3 offsetPos) override;
    bool UseSkill(SkillIndex skillIndex, MyInt3 offsetPos) override;
    void DisableUseSkill() override;
    void EndAim(); // its marks, that is
    MyInt3 IndicatorDir() const { return m_IndicatorDir; }
    // Show at once what the player asked for, before the turn comes in which it is done.
    void PreShowAimSkillTargetStart(SkillIndex skillIndex, MyInt3 skillDir);
    void PreShowAimSkillTargetCancel(SkillIndex skillIndex);
    void PreShowUseSkill(SkillIndex skillIndex, MyInt3 skillDir);
    // After that one. Most blows were aimed, which it leaves out; and where one aimed is no longer marked.
    void PreShowAimedSkill(SkillIndex skillIndex, MyInt3 skillDir);

    bool IsPoisonPercentUIOn() const { return m_bMainplayerPoisonPercentUIOn; }

protected:
    void OnEnterSafeArea() override;
    void OnExitSafeArea() override;
    void OnPoisonSunshineValueChanged(int32_t poisonAddValue, int32_t sunshineAddValue) override;
    bool OnSunshineAddItem(int32_t addCount, int32_t maxSunshineValue) override;

private:
    SkillLogic_MainPlayer* PreShowSkills() const;
    void ShowAim(SkillIndex skillIndex, MyInt3 offsetPos);
    bool MayPreShowUse(SkillIndex skillIndex) const;

    void ShowPoison(float percent, bool isChanged);
    void ShowPoisonPercent(float percent);
    void ClosePoisonPercent();
    void ShowCampPercent(float percent, CampPercentShowType showType);
    void CloseCampPercent();

    void LateTickBattleTip();
    BattleTip FindTip() const;
    BattleTip TipOf(const Obj_Altar& altar) const;
    void LateTickVoiceDistance();
    void GetCanHearVoiceList(std::vector<uint64_t>& guids) const;
    void LateTickGrassNpc(uint32_t uDeltaTimeMS);

    std::vector<uint64_t> m_CanHearVoiceListCache;
    std::vector<Obj_Npc*> m_GrassNpcCache;
};

} // namespace client
