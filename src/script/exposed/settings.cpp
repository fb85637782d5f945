/*
 * Gives scripts the game's global settings under the name Game.GlobalConfig. The methods are
 * registered first, then the described properties, bound to the one settings object that Values()
 * returns. Last come the classes of list and map types, which get no name of their own here.
 */
#include "config/settings/global_config.h"
#include "script/expose.h"
#include "script/exposed/exposed.h"

namespace client {

void ExposeSettings() {
    using C = GlobalConfig;
    // Static, because a class keeps its members as a span and the array has to outlive this call.
    static constexpr ScriptMember members[] = {
        SCRIPT_METHOD(C, FillingSoundId),
        SCRIPT_METHOD(C, GetPlayerDeadResHeapIdByAge),
        SCRIPT_METHOD(C, GetSpeedRate),
        SCRIPT_METHOD(C, GetNpcLockPriority),
        SCRIPT_METHOD(C, TeamColorOrder),
        SCRIPT_METHOD(C, TeamColorModelOrder),
        SCRIPT_METHOD(C, TeamColorHpBarOrder),
        SCRIPT_METHOD(C, TeamBuffColor),
        SCRIPT_METHOD(C, GetTribeHpWidth),
        SCRIPT_METHOD(C, GetScenePoisonMerCountDeltaTime),
        SCRIPT_METHOD(C, GetScenePoisonMerCountValue),
        SCRIPT_METHOD(C, GetScenePoisonMerSpeedMulti),
        SCRIPT_METHOD(C, GetTalentSlotColor),
        SCRIPT_METHOD(C, GetTalentSlotNameId),
        SCRIPT_METHOD(C, GetImmuneGroupTipTextId),
        SCRIPT_METHOD(C, CanShowBreakBodyTip),
        SCRIPT_METHOD(C, CheckAccountPassword),
        SCRIPT_METHOD(C, CanOpenSunTip),
        SCRIPT_METHOD(C, GetBadgeLevelIcon),
        SCRIPT_METHOD(C, GetGuideMainPlayerClothesIds),
        SCRIPT_METHOD(C, Init),
        SCRIPT_METHOD(C, Save),
        SCRIPT_METHOD(C, AddOrUpdate),
    };
    Expose<GlobalConfig>("Game.GlobalConfig", members);
    // The const_cast only fits the record's pointer type: false leaves the fields without a
    // setter.
    ExposeFields<GlobalConfig>(GlobalConfig::Properties(), false,
                               const_cast<GlobalSettings*>(&GlobalConfig::Values()));
    // GetField looks up a field's class by its value type. Without these entries it would find
    // none and push a plain value.
    ScriptClasses::Know(ScriptClassFor<SettingType::IntList>());
    ScriptClasses::Know(ScriptClassFor<SettingType::FloatArr>());
    ScriptClasses::Know(ScriptClassFor<SettingType::StrList>());
    ScriptClasses::Know(ScriptClassFor<SettingType::IntDic>());
    ScriptClasses::Know(ScriptClassFor<SettingType::StrDic>());
    ScriptClasses::Know(ScriptClassFor<SettingType::ListIntDic>());
}

} // namespace client
