/*
 * Checks the tips that appear during a battle: words over things, the queue of messages, gains,
 * the kill feed and the result. Most tests send an event, run the screen for some time and read
 * the visible texts from top to bottom. The queue is also tested alone, with steps of its own
 * clock, so that its times can be checked closely.
 */
#include "event/event_define.h"
#include "event/lockstep_view.h"
#include "hud/overhead/words_room.h"
#include "hud/tips/battle_event_tip.h"
#include "hud/tips/battle_kill_tip.h"
#include "hud/tips/battle_result_tip.h"
#include "hud/tips/message_tip_queue.h"
#include "hud/tips/text_tips.h"
#include "support/panel_screen.h"

namespace client {
namespace {

using News = CCEventDefine;

// The panels are opened before an event is sent, so that there is something to receive it. Texts
// are compared as one line, in the order in which they stand on the screen.
class TipsTest : public testing::Test {
protected:
    TipsTest() {
        for (const UIPathData* panel :
             {&UIDefine::BattleEventTip, &UIDefine::BattleKillTip, &UIDefine::BattleNoticeTip})
            UIManager::ShowUI(*panel, {}, {}, false, false);
    }
    // The texts that show, from the highest down.
    std::string Texts() const {
        std::vector<UILabel*> labels = UIManager::Instance()->GetNode()->GetComponentsBelow<UILabel>();
        // Labels that have nearly faded out count as gone; otherwise a line on its way out would
        // still be read.
        std::erase_if(labels, [](const UILabel* label) { return label->FinalAlpha() < 0.05f; });
        // The sort is stable, so labels at the same height keep the order of the tree and the
        // result doesn't change from run to run.
        std::ranges::stable_sort(
            labels, [](auto* a, auto* b) { return a->GetNode()->Position().y > b->GetNode()->Position().y; });
        std::string texts;
        for (const UILabel* label : labels)
            texts += (texts.empty() ? "" : " ") + label->GetText();
        return texts;
    }
    // The screen runs 30 frames for a second; rounding keeps 0.3 s at 9 frames.
    void RunSeconds(float seconds) { m_Screen.Run(int32_t(std::lround(seconds * 30))); }

    PanelScreen m_Screen{1280, 720};
};

// The things stand at 0, 4 and 8. From a player at 5 they are 5, 1 and 3 away, so the second
// shows, unless one is opened, which wins even when it is farther off. Without a player none
// shows.
TEST_F(TipsTest, WordsShowOverTheNearestThingOrTheOneThatIsOpened) {
    std::vector<UILabel*> words;
    for (int32_t i = 0; i < 3; ++i)
        words.push_back(Node::Create("Words", UIManager::Instance()->GetNode())->AddComponent<UILabel>());
    WordsRoom room;
    const auto show = [&](std::optional<Vector3> player, int32_t own) {
        std::string shown;
        for (int32_t frame = 0; frame < 2; ++frame) { // all must be known first
            room.BeginFrame(player);
            shown.clear();
            for (int32_t i = 0; i < 3; ++i)
                room.Show(*words[size_t(i)], AXIS_X * float(i) * 4, i == own);
            for (const UILabel* label : words)
                shown += label->GetNode()->IsActiveSelf() ? '+' : '-';
        }
        return shown;
    };
    EXPECT_EQ(show(AXIS_X * 5, -1), "-+-");
    EXPECT_EQ(show(AXIS_X * 5, 2), "--+");
    EXPECT_EQ(show(std::nullopt, -1), "---");
}

TEST_F(TipsTest, MessagesShowOneAfterTheOther) {
    // Read with the times below: a message stays 3 s if nothing waits behind it and 1 s if
    // something does. The last number is how long it will wait itself, with -1 for no limit.
    const Tab_MessageBox quick{91, 0, 3, 1, -1}, impatient{92, 0, 3, 1, 0.5f};
    MessageTipQueue queue;
    std::string shown;
    queue.ShowMessageAction = [&](const auto& message) { shown += " " + message.objects[0].ToText(); };
    queue.EachMessageEndAction = [&] { shown += " end"; };
    queue.CloseMessageAction = [&] { shown += " closed"; };
    const auto run = [&](float seconds) {
        for (int32_t i = 0; i < std::lround(seconds * 10); ++i)
            queue.Step(0.1f);
        return std::exchange(shown, {});
    };
    queue.Add(quick, {1});
    queue.Add(quick, {2});
    queue.Add(impatient, {3});
    EXPECT_EQ(run(0.9f), " 1");
    EXPECT_EQ(queue.GetMessageCount(), 1); // the impatient one has gone
    // The first ends after about 1 s because the second is waiting. The second has nothing behind
    // it and stays 3 s, to about 4 s in all: nothing happens up to 3.7, and by 4.2 it has ended
    // and the queue has closed.
    EXPECT_EQ(run(0.5f), " end 2");
    EXPECT_EQ(run(2.3f), "");
    EXPECT_EQ(run(0.5f), " end closed");

    // What is told already needs no telling.
    for (int32_t i = 0; i < 3; ++i)
        queue.Add(quick, {6});
    queue.Add(quick, {7});
    queue.Add(quick, {7});
    EXPECT_EQ(run(6), " 6 end 7 end closed");

    // Opening and closing take their time, which doesn't count.
    const Ref<Tweener> tween = Node::Create("Tween")->AddComponent<TweenAlpha>();
    // Opening and closing add 1 s each to the 1 s of showing, so the 4 ends after about 3 s: not
    // yet at 2.8, but by 3.3.
    queue.openTweeners = queue.closeTweeners = {tween};
    queue.openTweenerTime = queue.closeTweenerTime = 1;
    queue.Add(quick, {4});
    queue.Add(quick, {5});
    EXPECT_EQ(run(2.8f), " 4");
    EXPECT_EQ(run(0.5f), " end 5");
}

TEST_F(TipsTest, EveryMessageOfTheTableShows) {
    for (const auto& [id, rows] : TableManager::GetMessageBox()) {
        News::ShowBattleNoticeTip.Dispatch(id, {});
        RunSeconds(0.5f);
        EXPECT_NE(Texts(), "") << id;
        // Closed each time, or the text of one message could pass for that of the next.
        UIManager::CloseUI(UIDefine::BattleNoticeTip);
    }
}

// Not even for one frame does it tell what it told last.
TEST_F(TipsTest, ANoticeIsReadFromTheFirstFrameOn) {
    constexpr int32_t MIST_RISES = 1, MIST_CLOSES_IN = 2;
    News::ShowBattleNoticeTip.Dispatch(MIST_RISES, {});
    RunSeconds(6);
    // The first notice must be gone before the second is sent; only then does a leftover text in
    // the single frame below prove anything.
    ASSERT_EQ(Texts(), "");
    News::ShowBattleNoticeTip.Dispatch(MIST_CLOSES_IN, {});
    m_Screen.Run(1);
    EXPECT_EQ(Texts(),
              TextHelper::GetStrDicByID(TableManager::GetMessageBoxByID(MIST_CLOSES_IN, 0)->Message));
}

// At 0.3 s apart the five come faster than they fade, and only the newest three keep a place. The
// newest stands lowest.
TEST_F(TipsTest, GainsPushEachOtherUpAndFade) {
    for (const char* text : {"one", "two", "three", "four", "five"}) {
        News::ShowBattleEventTip.Dispatch({.Text = text, .Icon = "null"});
        RunSeconds(0.3f);
    }
    EXPECT_EQ(Texts(), "three four five");
    RunSeconds(4);
    EXPECT_EQ(Texts(), "");
}

// Two events with too little in them leave no line and take no place. Of the four kills three show
// and the fourth waits until the first line has gone; when all are over, the feed switches its
// node off.
TEST_F(TipsTest, TheKillFeedShowsThreeAndGoesOn) {
    News::ShowBattleKillTip.Dispatch({});                                                   // no line
    News::ShowBattleKillTip.Dispatch({.Type = BattleKillTipType::Poison, .IsKnown = true}); // nor this
    for (int32_t name : {1000, 1002, 1004, 1040})
        News::ShowBattleKillTip.Dispatch({.Type = BattleKillTipType::NpcKill, .KillerObjId = name});
    const auto line = [](int32_t name) {
        return TextHelper::GetStrDicByID(27548, TextHelper::GetStrDicByID(name));
    };
    RunSeconds(0.5f);
    EXPECT_EQ(Texts(), line(1000) + " " + line(1002) + " " + line(1004));
    RunSeconds(5.5f);
    EXPECT_EQ(Texts(), line(1002) + " " + line(1004) + " " + line(1040));
    RunSeconds(16);
    EXPECT_EQ(Texts(), "");
    EXPECT_FALSE(BattleKillTipManager::Instance()->GetNode()->IsActive());
}

// Thirty kills in 15 s are more than a feed of three lines can show at leisure. The last name is
// used nowhere else, so finding it within 7 s shows that the feed hasn't fallen behind.
TEST_F(TipsTest, TheKillFeedKeepsUpWhereManyFall) {
    for (int32_t i = 0; i < 30; ++i) {
        News::ShowBattleKillTip.Dispatch(
            {.Type = BattleKillTipType::NpcKill, .KillerObjId = 1000 + i % 2 * 2});
        RunSeconds(0.5f);
    }
    News::ShowBattleKillTip.Dispatch({.Type = BattleKillTipType::NpcKill, .KillerObjId = 1040});
    RunSeconds(7);
    EXPECT_NE(Texts().find(TextHelper::GetStrDicByID(1040)), std::string::npos);
}

// As when the player and his last foe fall at once.
TEST_F(TipsTest, OfTwoResultsInOneTurnTheLastStands) {
    News::ShowBattleResultTip.Dispatch(false, false);
    News::ShowBattleResultTip.Dispatch(true, false);
    // It isn't known here when the result appears, so frames run until there is a text. The limit
    // turns a result that never comes into a failed check instead of an endless loop.
    for (int32_t i = 0; i < 100000 && Texts().empty(); ++i)
        m_Screen.Run(1);
    EXPECT_EQ(Texts(), TextHelper::GetStrDicByID(GlobalConfig::PlayerWinTipId()));
}

TEST_F(TipsTest, WhoCatchesUpIsToldOnlyHowThingsStand) {
    struct CatchingUp : LockstepView {
        CatchingUp() { Set(this); }
        ~CatchingUp() override { Set(nullptr); }
        bool IsOnReplaying() const override { return true; }
    };
    {
        // The notice sent while the battle is catching up is dropped, but the result is kept. The
        // view is gone at the end of the block, and only the result may show after that.
        CatchingUp battle;
        News::ShowBattleNoticeTip.Dispatch(1, {});
        News::ShowBattleResultTip.Dispatch(true, false);
    }
    for (int32_t i = 0; i < 100000 && Texts().empty(); ++i)
        m_Screen.Run(1);
    EXPECT_EQ(Texts(), TextHelper::GetStrDicByID(GlobalConfig::PlayerWinTipId()));
}

} // namespace
} // namespace client
