/*
 * Checks what LogUtil sends to the console, to error reports and to the log file. A host that
 * records stands in for the device, and its flags decide what gets through. File text is complete
 * only after Stop, so the tests call it before they look at files.
 */
#include "core/log_util.h"

#include <gtest/gtest.h>

#include <mutex>

namespace client {
namespace {

struct RecordingHost : LogHost {
    bool isConsole = false, isSync = false, isServerWish = false;
    uint32_t turn = 0;
    std::vector<std::string> console, reports;
    std::string files;
    std::mutex lock;

    bool IsEnableLogOnConsole() override { return isConsole; }
    bool IsOpenSyncLog() override { return isSync; }
    bool IsServerEnableLog() override { return isServerWish; }
    uint32_t CurProcessTurnId() override { return turn; }
    void WriteConsole(LOG_TYPE, const std::string& line) override { console.push_back(line); }
    void ReportError(const std::string& text) override { reports.push_back(text); }
    std::string PersistentDataPath() override { return "/data"; }
    std::string DeviceUDID() override { return "device"; }
    // Puts the path before each piece, so the number of appends shows in files. The lock guards
    // against a write from another thread.
    void AppendFile(const std::string& path, const std::string& text) override {
        std::lock_guard guard(lock);
        files += path + "\n" + text;
    }
};

class LogUtilTest : public testing::Test {
protected:
    void SetUp() override { LogUtil::SetHost(&m_Host); }
    void TearDown() override { LogUtil::SetHost(nullptr); }
    RecordingHost m_Host;
};

TEST_F(LogUtilTest, ReportsErrorsCutAndWritesThemWhole) {
    // One character over the limit: a report keeps the last 250, while the console gets the whole
    // line. "1 of " takes five of them, which leaves 245 of the 251.
    std::string text(251, 'x');
    LogUtil::ErrorLog(text);
    LogUtil::DebugLog("silent");
    m_Host.isConsole = true;
    LogUtil::ErrorLog("{0} of {1}", 1, text);
    // With no argument for the index, the text stays as it is.
    LogUtil::ErrorLog("raw {1}", 1);
    LogUtil::WarningLog("{0}");
    LogUtil::ErrorLog("\tOak\x1b[2J\r\u009b31m\x9b\n"); // a name that would clear the terminal
    // Tab and line break stay. Each other control character becomes one U+FFFD, whether it is a
    // single byte, a two-byte sequence or a stray byte that is no valid UTF-8.
    EXPECT_EQ(m_Host.reports.back(), "\tOak\uFFFD[2J\uFFFD\uFFFD31m\uFFFD\n");
    EXPECT_EQ(m_Host.reports.back(), m_Host.console.back());
    m_Host.reports.pop_back();
    m_Host.console.pop_back();
    EXPECT_EQ(m_Host.reports,
              (std::vector<std::string>{text.substr(1), "1 of " + text.substr(6), "raw {1}"}));
    EXPECT_EQ(m_Host.console, (std::vector<std::string>{"1 of " + text, "raw {1}", "{0}"}));
}

TEST_F(LogUtilTest, TheSynchronisationLogKeepsOrderAndLosesNothing) {
    LogUtil::TextLog("dropped");
    m_Host.isConsole = m_Host.isSync = true;
    LogUtil::GenerateLogName();
    // The path stands here once, so the thousand lines must arrive in a single append; a second
    // would repeat it.
    std::string expected = LogUtil::LogFileName() + "\n";
    EXPECT_TRUE(expected.starts_with("/data/Log/LockStepSync_20") && expected.ends_with("_device.log\n"))
        << expected;
    for (m_Host.turn = 1; m_Host.turn <= 1000; ++m_Host.turn) {
        LogUtil::TextLog("draw {0}", m_Host.turn * 2);
        expected += Text::Format("CurProcessTurnId: {0}  Info: draw {1}\n", m_Host.turn, m_Host.turn * 2);
    }
    LogUtil::Stop();
    EXPECT_EQ(m_Host.files, expected);
}

TEST_F(LogUtilTest, TheServersWishStandsInForTheClientsOwnSettingAlone) {
    m_Host.isServerWish = true;
    // The server's wish has no effect while the console log is off.
    LogUtil::TextLog("a build without a log");
    m_Host.isConsole = true;
    LogUtil::TextLog("turn");
    LogUtil::Stop();
    EXPECT_TRUE(m_Host.files.ends_with("Info: turn\n")) << m_Host.files;
    EXPECT_EQ(m_Host.files.find("without"), std::string::npos);
}

TEST_F(LogUtilTest, TracesTheAIOfOneObject) {
    m_Host.isConsole = true;
    LogUtil::m_AILogObjId = 70;
    // Silences AI_CHANGE, so "b" is dropped, and "c" belongs to another object.
    LogUtil::m_AIDebugChange = LOG_TYPE::NONE_LOG;
    LogUtil::LogAI(70, DEBUG_AI_TYPE::AI_RATE, "a");
    LogUtil::LogAI(70, DEBUG_AI_TYPE::AI_CHANGE, "b");
    LogUtil::LogAI(71, DEBUG_AI_TYPE::AI_RATE, "c");
    // Put back before the ASSERT, which would leave the test on failure and pass the static values
    // on to others.
    LogUtil::m_AILogObjId = 0;
    LogUtil::m_AIDebugChange = LOG_TYPE::DEGUG_LOG;
    ASSERT_EQ(m_Host.console.size(), 1u);
    EXPECT_TRUE(m_Host.console[0].ends_with("AI(70) a"));
}

} // namespace
} // namespace client
