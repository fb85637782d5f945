#pragma once

#include "battle/skills/skill/operate_skill_data.h"
#include "battle/skills/skill/own_skill_data.h"
#include "engine/scene/node.h"
#include "event/listening.h"
#include "event/show_actions.h"
#include "show/indicators/skill_indicator.h"

#include <map>
#include <optional>

namespace client {

class Obj_MainPlayer;

// Shows on the ground where the player's skill would land while he aims, and how far it reaches.
class SkillIndicatorController : public Component {
    CLIENT_COMPONENT(SkillIndicatorController, Component)
public:
    void ShowSkillIndicator(const Show::ShowSkillIndicator& aim);
    void HideSkillIndicator();
    void CleanUpSkillIndicator();
    void CleanUpIndicatorIndexCache() {
        m_SkillIndexIds.clear();
    } // the next news of each slot make its marks anew

    void Awake() override;
    void LateUpdate() override;

private:
    enum class Status { HIDE, SHOW, CANCEL };

    void OnUpdateSkillShowData(SkillIndex skillIndex, Ref<OwnSkillData> skillData);
    void CreateSkillIndicator(SkillIndex skillIndex, int32_t skillId);
    void RemoveSkillIndicator(SkillIndex skillIndex);
    void OnLoadIndicator(int32_t skillId, int32_t indicatorId, SkillIndex skillIndex, int32_t place,
                         Node* object);
    void PreUpdateSkillFillingTime(const Obj_MainPlayer& player);
    void UpdateSkillIndicator(const Obj_MainPlayer& player);
    void HideAllSkillIndicator();
    std::optional<IndicatorAim> CurAim(const Obj_MainPlayer& player) const;

    std::map<SkillIndex, int32_t> m_SkillIndexIds; // the skills that the marks were made for
    std::vector<SkillIndicatorData> m_SkillIndicators;
    Status m_Status = Status::HIDE;
    OperateSkillData m_IndicatorSkillData;
    // The aimed slot's, charged up in each frame between the battle's news of it.
    std::optional<OwnSkillData> m_CurPreShowSkillData;
    Listening m_Listening;
};

} // namespace client
