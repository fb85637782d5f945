/*
 * Uploads a log file to a local web server and checks the bytes that arrive, the error lines for
 * bad answers and missing files, and that two uploads can be under way together. The upload
 * advances with the engine's frames, so the test has to run them while it waits. The server's
 * thread and the test share the last request, the answer and the set of names under one lock.
 */
#include "engine/engine.h"
#include "engine/scene/coroutine_helper.h"
#include "engine/scene/node.h"
#include "engine/scene/node_tree.h"
#include "files/file_helper.h"
#include "support/error_lines.h"
#include "support/temp_roots.h"
#include "support/wait_until.h"
#include "support/web_server.h"
#include "tools/test_up_load_file.h"

#include <gmock/gmock.h>
#include <mutex>
#include <set>

namespace client {
namespace {

using testing::HasSubstr;

// An empty component, needed only because coroutines run on a host that lives in the node tree.
class UploadHost : public Component {
    CLIENT_COMPONENT(UploadHost, Component)
};
CLIENT_COMPONENT_FIELDS(UploadHost)

TEST(TestUpLoadFileTest, SendsTheWholeFileAndTellsFailures) {
    TempRoots roots;
    ErrorLines errors;
    NodeTree::Clear();
    CoroutineHelper::SetHost(Node::Create("host")->AddComponent<UploadHost>());
    std::mutex lock;
    std::string asked, answer;
    std::set<std::string> names; // of all files
    // Declared after the lock and the texts, so it is destroyed first and its thread has ended
    // before they go.
    WebServer server([&](const std::string& request) {
        std::lock_guard guard(lock);
        asked = request;
        // The 10 is the length of filename=" with its quote, so the name runs from there to the
        // next quote.
        const size_t name = request.find("filename=\"") + 10;
        names.insert(request.substr(name, request.find('"', name) - name));
        return WebServer::Page(200, answer);
    });
    // The length of 9 is given because the text holds a zero byte, at which it would otherwise
    // end. The upload must carry that byte and the line break unchanged.
    const std::string file = roots.Folder() + "/LockStepSync_1.log", content = std::string("turn\0 1\r\n", 9);
    FileHelper::WriteFileBytes(file, content);
    for (const auto& [reply, error] : {std::pair("", ""), {"false", "File UpLoad Failed\n"}}) {
        {
            std::lock_guard guard(lock);
            answer = reply;
            // Forgets the former request, which could otherwise pass for the one of this round.
            asked.clear();
        }
        TestUpLoadFile::Instance().UpFileToServer(server.Url("/log"), file, "LockStepSync_1.log");
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(1);
        std::string told;
        // A failure shows itself by its line. Success says nothing, so there the arrival of the
        // request ends the loop. After a second it ends in either case, and the checks below
        // decide.
        while (told.empty() && std::chrono::steady_clock::now() < end) {
            Engine::RunFrame();
            told = errors.Take();
            std::lock_guard guard(lock);
            if (!asked.empty() && !*error)
                break;
        }
        EXPECT_EQ(told, error);
        std::lock_guard guard(lock);
        EXPECT_THAT(asked, AllOf(HasSubstr("name=\"SyncLog\"; filename=\"LockStepSync_1.log\""),
                                 HasSubstr("\r\n\r\n" + content + "\r\n--")));
    }
    // A second one leaves the first on its way.
    for (const char* name : {"first", "second"})
        TestUpLoadFile::Instance().UpFileToServer(server.Url("/log"), file, name);
    // The last request alone can't show both uploads, so the set of names is asked.
    const auto areThere = [&] {
        std::lock_guard guard(lock);
        return names.contains("first") && names.contains("second");
    };
    EXPECT_TRUE(WaitUntil(areThere, &Engine::RunFrame));
    errors.Take(); // the server's answer is still "false"
    TestUpLoadFile::Instance().UpFileToServer(server.Url("/log"), file + "x", "x");
    // The missing file is reported during the call itself, with no frame run in between.
    EXPECT_THAT(errors.Take(), HasSubstr("LockStepSync_1.logx"));
    NodeTree::Clear();
}

} // namespace
} // namespace client
