/*
 * Checks when waiting red point notices are announced and which authorities count as equal. The
 * first test queues notices, raises the level through an AuthorityControl and drains the events to
 * see what a subscribed listener got. The second adds paid authorities and asks for them again
 * under other types.
 */
#include "event/event_define.h"
#include "event/listening.h"
#include "lobby/red_point_notice.h"
#include "support/script_events.h"

#include <gtest/gtest.h>

namespace client {
namespace {

struct Listener {
    Listener() { m_Listening.To<&Listener::OnNotice>(CCEventDefine::UI_AuthorityUnActiveRedPoint, this); }
    void OnNotice(AuthorityDataPtr data) { count += data->tmplId; }
    int32_t count = 0;
    Listening m_Listening;
};

TEST(RedPointNoticeTest, ANewLevelAnnouncesWhatWaitsOnce) {
    ScriptEvents events;
    Listener listener;
    AuthorityControl control;
    RedPointNotice& notice = *Singleton<RedPointNotice>::GetInstance();
    notice.Init();
    notice.AddNotice(std::make_shared<AuthorityData>(AuthorityData{1, 0, 0, {}}));
    notice.AddNotice(std::make_shared<AuthorityData>(AuthorityData{10, 0, 0, {}}));
    control.UpdateAuthority(0);
    events.Take();
    EXPECT_EQ(listener.count, 0);
    // The ids 1 and 10 are summed, so 11 stands for one announcement of both; the repeated 5 and
    // the later 6 must add nothing.
    control.UpdateAuthority(5);
    control.UpdateAuthority(5);
    control.UpdateAuthority(6);
    events.Take();
    EXPECT_EQ(listener.count, 11);

    notice.AddCardNotice(7);
    notice.AddCardNotice(7);
    // The card was noted twice and needs an event for each: the first leaves its red point, the
    // second clears it.
    CCEventDefine::UI_AuthorityUnActiveTalentRedPoint.Dispatch(7);
    EXPECT_TRUE(notice.IsShowRedPoint(7));
    CCEventDefine::UI_AuthorityUnActiveTalentRedPoint.Dispatch(7);
    EXPECT_FALSE(notice.IsShowRedPoint(7));
    notice.OnDestroy();
}

TEST(RedPointNoticeTest, OnlyTalentPagesAreEqual) {
    AuthorityControl control;
    control.AddPaidAuthority(std::make_shared<AuthorityData>(AuthorityData{1, 2, 3, {}}));
    control.AddPaidAuthority(
        std::make_shared<AuthorityData>(AuthorityData{4, 5, 6, AuthorityType::TALENT_POSINDEX}));
    // {1, 2, 3} matches as a TALENT_PAGE with equal numbers. One other number is no match, nor is
    // TALENT_POSINDEX even with equal ones.
    EXPECT_TRUE(control.IsOpenAuthority({1, 2, 3, AuthorityType::TALENT_PAGE}));
    EXPECT_FALSE(control.IsOpenAuthority({1, 2, 4, AuthorityType::TALENT_PAGE}));
    EXPECT_FALSE(control.IsOpenAuthority({4, 5, 6, AuthorityType::TALENT_POSINDEX}));
}

} // namespace
} // namespace client
