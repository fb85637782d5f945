/*
 * Gives scripts the running guide as an object: its own methods, the switch for its tick and the
 * steps of the three step lists. Steps go through GuideStep and so take a delay first, while the
 * plain methods act at once.
 */
#include "bridge/bridge.h"
#include "bridge/guide/guide_step.h"

#include <vector>

namespace client {

namespace {

void EnableGuideActionTick(GuideAction& guide, bool isEnabledTick, int32_t nInternalTickTime) {
    guide.EnableTick(isEnabledTick, nInternalTickTime);
}

} // namespace

void ExposeGuide() {
    using G = GuideAction;
    static constexpr ScriptMember guide[] = {
        SCRIPT_METHOD(G, Init),
        SCRIPT_METHOD(G, Tick),
        SCRIPT_METHOD(G, OnActionFinish),
        SCRIPT_METHOD(G, OnActionFailed),
        SCRIPT_GETTER(G, TabNewPlayerGuide),
        GUIDE_STEP(EnableGuideActionTick),
    };
    // Joined once, at the first call, and static like the array above, so that the list outlives
    // the call to Expose.
    static const std::vector<ScriptMember> members = [] {
        std::vector<ScriptMember> all(std::begin(guide), std::end(guide));
        for (std::span<const ScriptMember> steps :
             {GuideBattleSteps(), GuidePanelSteps(), GuideTargetSteps()})
            all.insert(all.end(), steps.begin(), steps.end());
        return all;
    }();
    Expose<G, PooledObj>("Game.Guide.GuideAction", members);
}

} // namespace client
