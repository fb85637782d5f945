/*
 * Sets up NetWorkManager for a test, releases it afterwards and stands in for the game as its
 * NetHost. Nothing runs by itself: a test drives the manager frame by frame through Until and
 * Pass, and the host's methods note what they are told or answer from flags that the test sets.
 */
#pragma once

#include "core/profiler_helper.h"
#include "lobby/user_account_data.h"
#include "net/net_host.h"
#include "net/net_work_manager.h"
#include "protocol/security_helper.h"
#include "support/error_lines.h"
#include "support/jumping_clock.h"
#include "support/other_threads.h"
#include "support/table_rows.h"
#include "support/temp_roots.h"
#include "support/wait_until.h"

#include <gmock/gmock.h>
#include <thread>

namespace client {

// Both connections with nobody at their other ends yet. Told() has what the player is told.
class NetFixture : public testing::Test, protected NetHost {
protected:
    NetFixture() {
        Ombrevin::SecurityHelper::SetKey("abcdefghijklmnopqrstuvwxyz0123");
        SetTableRows("StrDictionary", {});
        UserAccountData::CleanUp();
        NetWorkManager::Instance().Init();
    }
    ~NetFixture() override { NetWorkManager::Instance().Release(); }

    static void Frame() {
        ProfilerHelper::StartWatch();
        NetWorkManager::Instance().Update();
    }
    // Checks the condition between frames of about a millisecond, so whatever it waits for can be
    // brought about by Update.
    template <typename F>
    static bool Until(F isTrue) {
        return WaitUntil(isTrue, [] {
            Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        });
    }
    static void Pass(int32_t milliseconds) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
        Until([&] { return std::chrono::steady_clock::now() > end; });
        // What arrived at the very end may still be with the other threads. They finish first, and
        // one more frame then handles what they left.
        EXPECT_TRUE(LetOtherThreadsFinish()); // the connections' with what has come
        Frame();
    }

    // Empties the record, so that the next call has just what came since.
    std::string Told() { return std::exchange(m_Told, {}); }

    void ShowTips(const std::string&) override {
        m_Told += "tip ";
        m_IsTipShown = true;
    }
    // Closing leaves no trace in Told(), just in the flag.
    void CloseTips() override { m_IsTipShown = false; }
    void OpenOKBox(int32_t text, int32_t, const MyAction<>& onOK) override {
        m_Told += "box " + std::to_string(text) + " ";
        // Kept so that a test can press OK itself; the box counts as shown until CloseBox.
        m_OnOK = onOK;
        m_IsBoxShown = true;
    }
    void CloseBox() override { m_IsBoxShown = false; }
    bool IsBoxShown() const override { return m_IsBoxShown; }
    void Logout() override { m_Told += "logout "; }
    void ChangeToLobbyScene() override { m_Told += "lobby "; }
    bool IsOnLobbyScene() const override { return m_IsOnLobbyScene; }
    bool IsOnBattleScene() const override { return m_IsOnBattleScene; }
    std::string GetUniqueAccount(LoginType) const override { return "visitor"; }
    std::string GetGameVersionString() const override { return "1.2"; }

    bool m_IsOnLobbyScene = false;
    bool m_IsOnBattleScene = false;
    bool m_IsBoxShown = false;
    bool m_IsTipShown = false;
    MyAction<> m_OnOK;
    TempRoots m_Roots;
    ErrorLines m_Errors;
    JumpingClock m_Clock;

private:
    std::string m_Told;
};

} // namespace client
