/*
 * Sends the event of one guide after another, waits until its part of GuidePanel is active, keeps
 * a picture, and touches the part if the table names one to touch. The touch must come back as one
 * finish event, counted by a handler that is registered before the first guide and removed after
 * the last. Then the same event with false must hide the part.
 */
#include "picture_screen.h"
#include "steered_fixture.h"

#include "app/touches/battle_thumbs.h"
#include "engine/input/input.h"
#include "event/game_event_dispatch.h"
#include "event/game_event_manager.h"
#include "lobby/user_preference_data.h"
#include "ui/framework/ui_manager.h"

namespace client {
namespace {

// What guides can ask for shows, also when nothing else has opened their panel, and a touch there finishes
// the guide.
class GuideStepsTest : public SteeredFixture {
protected:
    void SetUp() override {
        UserPreferenceData::SetLanguage(10); // else he is asked first, and led into the lesson
        // Marked before the fixture's own set-up, so that neither of these two counts as still to
        // be done when that runs.
        for (const char* guide : {"OpenCombatGuide", "ShowStartMatchGuide"})
            UserPreferenceData::SetNewPlayerGuideFinishFlag(std::string("GuideStartEvent_") + guide, true);
        SteeredFixture::SetUp();
        Frames(30);
    }

    static constexpr std::string_view FINISH = "GuideFinishEvent_Test";

    // The first value says show or hide, and the guide's own values follow unchanged:
    // ShowWeaponDescGuide with true sends {true, FINISH, 1}.
    static void Ask(const std::string& event, bool isShown, const ValueList& more) {
        ValueList values{isShown};
        values.insert(values.end(), more.begin(), more.end());
        GameEventDispatch::DispatchEventToL("UI_GuideEvent_" + event, Args(values));
        Frames(15);
    }
    // False, too, when the panel or the part does not exist, so it can be asked again and again
    // before the panel is there.
    static bool Shows(const std::string& path) {
        const Node* panel = UIManager::Instance()->GetUIObjByPath("GuidePanel");
        const Node* part = panel ? panel->Find(path) : nullptr;
        return part && part->IsActive();
    }
    static void Tap(const std::string& path) {
        const Vector2 place = BattleThumbs::CentreOf(("GuidePanel/" + path).c_str());
        // Both phases share one place, and frames pass after each, so that the press is seen
        // before the release.
        for (TouchPhase phase : {TouchPhase::BEGAN, TouchPhase::ENDED}) {
            Input::OnTouch(1, phase, place);
            Frames(2);
        }
    }

    struct Guide {
        void OnFinish(Args) { ++finishCount; }
        int32_t finishCount = 0;
    };
    Guide m_Guide;
    PictureScreen m_Screen;
};

TEST_F(GuideStepsTest, ShowAndFinish) {
    GameEventManager& events = *Singleton<GameEventManager>::GetInstance();
    // Bound to the address of m_Guide and kept in a variable, as the removal at the end has to
    // name the same handler.
    const auto handler = EventHandler::Of<&Guide::OnFinish>(&m_Guide);
    events.RegisterEventHandler(FINISH, handler);
    const Value finish{FINISH};
    const struct {
        const char* event;
        ValueList more;
        const char* shown;
        const char* touched; // none: it goes when the guide says so
    } cases[] = {
        {"ShowCommonTextGuide", {finish, 51901}, "Low/Words", "Low/Words/Text"},
        {"ShowBaseOperateGuide", {finish}, "Card", "Card/Icon"},
        {"ShowMeatResDescGuide", {finish}, "Card", "Card/Icon"},
        {"ShowHeartResDescGuide", {finish}, "Card", "Card/Icon"},
        {"ShowTribeResDescGuide", {finish}, "Card", "Card/Icon"},
        {"ShowScissorsDescGuide", {finish}, "Card", "Card/Icon"},
        {"ShowDodgeDescGuide", {finish}, "Card", "Card/Icon"},
        {"ShowWeaponDescGuide", {finish, 1}, "Card", "Card/Icon"},
        {"ShowSelectOperateModeGuide", {finish}, "Card/Self", "Card/Self"},
        {"ShowAttackAnimGuide", {finish}, "Card", "Card/Icon"},
        {"ShowDodgeAnimGuide", {finish}, "Card", "Card/Icon"},
        {"ShowWeaponChangeAnimGuide", {finish}, "Card", "Card/Icon"},
        {"ShowWeaponChangeDragGuide", {finish, "GuidePanel", "Low/Words", "", ""}, "Hand", nullptr},
        {"ShowFullScreenMaskUI", {}, "Mask", nullptr},
        {"ShowBlackBox", {}, "Bars", nullptr},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.event);
        // Counted anew for each guide, so a finish that comes twice, or not at all, fails under
        // the name of its own event.
        m_Guide.finishCount = 0;
        Ask(each.event, true, each.more);
        EXPECT_TRUE(Until([&] { return Shows(each.shown); }));
        Frames(10); // until it stands in its place
        m_Screen.Keep(each.event);
        if (each.touched) {
            Tap(each.touched);
            EXPECT_EQ(m_Guide.finishCount, 1);
        }
        // Guides that a touch has finished are told to go as well, so this must also work for one
        // that is over.
        Ask(each.event, false, each.more);
        EXPECT_FALSE(Shows(each.shown));
    }
    // Looked at once, after all the guides, so a line here may come from any of them.
    EXPECT_EQ(m_Errors.Take(), "");
    events.RemoveEventHandler(FINISH, handler);
}

} // namespace
} // namespace client
