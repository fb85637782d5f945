/*
 * Connects show actions with the objects that carry them out. HandleSceneActions registers a
 * handler for each action type; OnAreas and OnIndicators build handlers that pass the action to a
 * method of the current controller. That controller is asked for at each action, not at
 * registration, because SceneShowManager creates it on entering a battle and forgets it on
 * release. An action that finds none is dropped.
 */
#include "event/show_handlers.h"
#include "show/effects/area_controller.h"
#include "show/indicators/skill_indicator_controller.h"
#include "show/objects/obj_behaviour_manager.h"
#include "show/scene/scene_show_manager.h"
#include "show/show_layer.h"

namespace client {

namespace {

template <typename Action, auto Method>
void OnAreas() {
    HandleShow<Action>([](const Action& action) {
        // Members is called on a copy, which lives until the statement ends, so its values stay
        // valid during the call. They become the arguments of Method, in their order.
        if (AreaController* areas = SceneShowManager::Instance().SceneAreaController())
            std::apply([&](const auto&... value) { (areas->*Method)(value...); }, Action(action).Members());
    });
}

template <typename Action, auto Method>
void OnIndicators() {
    HandleShow<Action>([](const Action& action) {
        auto* indicators = SceneShowManager::Instance().GetSkillIndicatorController();
        if (indicators == nullptr)
            return;
        // Decided at compile time: a method that accepts the action gets it, another is called
        // without arguments.
        if constexpr (std::is_invocable_v<decltype(Method), SkillIndicatorController*, const Action&>)
            (indicators->*Method)(action);
        else
            (indicators->*Method)();
    });
}

} // namespace

void ShowLayer::HandleSceneActions() {
    OnAreas<Show::SceneRefreshUnsafeArea, &AreaController::RefreshUnsafeArea>();
    OnAreas<Show::SceneRefreshUnsafeAreaMinRadius, &AreaController::RefreshUnsafeAreaMinRadius>();
    OnAreas<Show::SceneRefreshSunshineArea, &AreaController::RefreshSunshineArea>();
    HandleShow<Show::SceneRefreshCoinModel>([](const auto&) {}); // coins show themselves

    HandleShow<Show::CreateSkillIndicator>([](const auto&) {}); // the marks come with each slot's news
    OnIndicators<Show::ShowSkillIndicator, &SkillIndicatorController::ShowSkillIndicator>();
    OnIndicators<Show::HideSkillIndicator, &SkillIndicatorController::HideSkillIndicator>();
    OnIndicators<Show::CleanUpSkillIndicator, &SkillIndicatorController::CleanUpSkillIndicator>();
    OnIndicators<Show::CleanSkillIndicatorIndexCache,
                 &SkillIndicatorController::CleanUpIndicatorIndexCache>();

    // BandArrival stays in its FIRE phase until this manager reports the models as enabled.
    HandleShow<Show::SceneEnableShowTribeModel>([](const Show::SceneEnableShowTribeModel& action) {
        ObjBehaviourManager::Instance().EnableShowTribeModel(action.IsEnableShow);
    });
}

} // namespace client
