#include "battle/objects/tribe/obj_other_player.h"

#include "battle/ai/ai_logic_tribe.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_init_data.h"
#include "config/settings/global_config.h"
#include "core/pooled_tool.h"

namespace client {

bool Obj_OtherPlayer::Init(const Obj_Init_Data& initData) {
    Obj_Tribe::Init(initData);
    const bool isGuide = CombatUtil::GetCurBattleType() == BattleType::GUIDE;
    if (initData.IsAI || (!isGuide && !CombatUtil::IsNeedOnLine())) {
        m_isAI = true;
        if (!m_objAILogic && GlobalConfig::IsOpenAI())
            InitAILogic();
    }
    if (isGuide)
        m_bIsBirthIdle = false;
    return true;
}

void Obj_OtherPlayer::InitAILogic() {
    m_objAILogic = PooledTool::Create<AILogic_Tribe>();
    m_objAILogic->Init(this);
}

} // namespace client
