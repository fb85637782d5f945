/*
 * Forks the real client, headless and for one frame, against a local secure server, then judges it
 * by its exit code, by the tip in its output and by the files it leaves in the save folder. The
 * server builds its answers from m_Generation, unless Answer has put a special answerer before
 * some paths. Test and client share one data folder, so the tests can damage, lock or remove files
 * between runs. A client has to be waited for before its files are examined.
 */
#include "app/update/staged_save_root.h"
#include "core/md5_crypto_service_provider.h"
#include "engine/assets/xml_helper.h"
#include "files/file_helper.h"
#include "files/file_lock.h"
#include "support/error_lines.h"
#include "support/other_program.h"
#include "support/secure_web_server.h"
#include "support/source_data.h"
#include "support/wait_until.h"
#include "support/web_server.h"

#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <gmock/gmock.h>
#include <mutex>
#include <set>
#include <sys/resource.h>
#include <sys/wait.h>

namespace client {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

constexpr int32_t FILE_COUNT = 40; // more than are downloaded at once by one thread

// Real clients update themselves from a server that the test steers. Each generation of files differs from
// the others in every file.
class HotUpdateTest : public testing::Test {
protected:
    HotUpdateTest() {
        signal(SIGPIPE, SIG_IGN); // clients are killed while the server writes
        fs::remove_all(m_Folder);
        fs::create_directories(m_Folder);
        // Only the writable roots move into the test's folder, and StartClient hands the same data
        // folder to the client. dataPath stays, since the program lies there.
        FileRoots roots = FileHelper::Roots();
        m_Client = roots.dataPath + "/battle_client";
        roots.persistentDataPath = m_Folder + "/data";
        roots.temporaryCachePath = m_Folder + "/data/cache";
        FileHelper::SetRoots(roots);
        m_Server = std::make_unique<SecureWebServer>(
            m_Folder + "/certificate.pem", [this](const std::string& path) { return AnswerTo(path); });
    }
    ~HotUpdateTest() override {
        // The server goes first: its answers use the other members, and its certificate lies in
        // the folder that is removed next.
        m_Server = nullptr;
        fs::remove_all(m_Folder);
    }

    static std::string NameOf(int32_t number) { return "Test/File" + std::to_string(number) + ".txt"; }
    // The number before the space tells the generation, the length tells the file: File3 of
    // generation 2 is "2 " and 9000 letters, 9002 bytes. While generations have one digit, all
    // those of a file are equally long, and only the digest tells them apart.
    static std::string ContentOf(int32_t number, int32_t generation) {
        return std::to_string(generation) + " " + std::string(static_cast<size_t>(number) * 3000, 'x');
    }
    static std::string DigestOf(const std::string& bytes) {
        MD5CryptoServiceProvider md5;
        md5.Add(bytes.data(), bytes.size());
        return md5.CaculateMD5Value().ToString();
    }
    // Built from the generation at the moment of the call. A copy that a test keeps stays behind
    // when m_Generation moves on.
    std::string List() {
        Md5FileInfos files;
        for (int32_t i = 0; i < FILE_COUNT; ++i) {
            const std::string bytes = ContentOf(i, m_Generation);
            files.Add(NameOf(i), {DigestOf(bytes), static_cast<int64_t>(bytes.size()), NameOf(i)});
        }
        return XmlHelper::ToText(files);
    }

    static std::string UpdateUrls(const std::string& files) {
        // Only the fourth field of the fifth line varies: the address under which the files lie.
        return "1\n2\n3\n4\na\tb\thttps://store\t" + files + "\t2\t0\n";
    }

    SecureWebServer::Answer AnswerTo(const std::string& path) {
        // The lock is held while the answerer runs. So it may change m_Generation, but must not
        // call Answer or FilesAskedFor, which take the same lock again.
        std::lock_guard guard(m_Lock);
        m_Asked.push_back(path);
        // An empty m_Odd leaves everything to the usual answers, which is how Answer("", {}) ends
        // a special case.
        return m_Odd && path.find(m_OddPath) != path.npos ? m_Odd(path) : UsualAnswerTo(path);
    }
    // Takes no lock itself, as its callers hold it already. A path of no known kind gets a 404.
    SecureWebServer::Answer UsualAnswerTo(const std::string& path) {
        if (path.starts_with("/UpdateServer/"))
            return {SecureWebServer::Page(UpdateUrls(m_Server->Url() + "/res"))};
        if (path.starts_with("/ServerNotice/"))
            return {SecureWebServer::Page(R"({"Title": "a", "Text": "b", "Date": "c"})")};
        if (path.starts_with("/GateServer/"))
            return {SecureWebServer::Page("1\n2\n3\n4\na\tCamp\t127.0.0.1\t9\t1\t1\n")};
        if (path == "/res/VersionData/ResData.info")
            return {SecureWebServer::Page(List())};
        for (int32_t i = 0; i < FILE_COUNT; ++i)
            if (path == "/res/" + NameOf(i))
                return {SecureWebServer::Page(ContentOf(i, m_Generation))};
        return {"HTTP/1.1 404 Not Found\r\nConnection: close\r\nContent-Length: 0\r\n\r\n"};
    }
    // The files' own one, besides all others.
    void ServeVersion(const std::string& version) {
        // A list of now: m_Generation has to be set before the call, or the digests in it belong
        // to other files than those that are sent.
        std::string list = List();
        const std::string entry = "<Md5FileInfo><path>VersionConfig.vc</path><md5>" + DigestOf(version) +
                                  "</md5><size>" + std::to_string(version.size()) + "</size></Md5FileInfo>";
        list.insert(list.rfind("</FileList>"), entry);
        // The V is in both VersionData/ResData.info and VersionConfig.vc, so one answerer serves
        // the list and the file that was added to it. It holds copies of both texts and so can
        // outlive this call.
        Answer("V", [=, this](const std::string& path) -> SecureWebServer::Answer {
            return path.ends_with("/VersionConfig.vc")
                       ? SecureWebServer::Answer{SecureWebServer::Page(version)}
                   : path.ends_with("ResData.info") ? SecureWebServer::Answer{SecureWebServer::Page(list)}
                                                    : UsualAnswerTo(path);
        });
    }
    // Since the last call.
    std::vector<std::string> FilesAskedFor() {
        std::lock_guard guard(m_Lock);
        // Lists and server pages are dropped here, so the result tells just which of the numbered
        // files were asked for.
        std::erase_if(m_Asked, [](const std::string& path) { return !path.starts_with("/res/Test/"); });
        return std::exchange(m_Asked, {});
    }
    void Answer(const std::string& path, SecureWebServer::Answerer odd) {
        // There is one special answerer at a time: a new one takes the place of the last, whatever
        // path that one had.
        std::lock_guard guard(m_Lock);
        m_OddPath = path;
        m_Odd = std::move(odd);
    }

    pid_t StartClient(rlim_t longestFile = RLIM_INFINITY) {
        const std::string output = m_Folder + "/output.txt", certificate = m_Folder + "/certificate.pem";
        // The parent gets the child's number at once and has to wait for it; until then the output
        // may be incomplete.
        const pid_t child = fork();
        if (child != 0)
            return child;
        // Each start empties the output file, and two clients at once write into the same one.
        const int file = open(output.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
        dup2(file, STDOUT_FILENO);
        dup2(file, STDERR_FILENO);
        // Otherwise a write beyond the limit would kill the client. Ignored, the signal leaves a
        // failed write that the client can report, and it stays ignored when another program takes
        // over the process.
        signal(SIGXFSZ, SIG_IGN);
        const rlimit limit{longestFile, longestFile};
        setrlimit(RLIMIT_FSIZE, &limit);
        BecomeOurs({m_Client, "--headless", "--frames", "1", "--server", m_Server->Url(), "--certificate",
                    certificate, "--data-dir", FileHelper::Roots().persistentDataPath});
    }
    // Answers what it wrote; a successful launch ends with 0.
    std::string RunClient(int expectedCode, rlim_t longestFile = RLIM_INFINITY) {
        int status = 0;
        waitpid(StartClient(longestFile), &status, 0);
        const std::string output = ReadFile(m_Folder + "/output.txt");
        EXPECT_EQ(WEXITSTATUS(status), expectedCode) << output;
        return output;
    }

    // Of what the next start finds; -1 for files of different ones, 0 for none.
    static int32_t SavedGeneration() {
        StagedSaveRoot::Recover();
        if (!fs::exists(FileHelper::SavePathRoot()))
            return 0;
        std::set<int32_t> generations;
        for (int32_t i = 0; i < FILE_COUNT; ++i) {
            const std::string path = FileHelper::SavePathRoot() + "/" + NameOf(i);
            // A missing file counts as generation 0. Of the others stoi reads up to the space: "2
            // xxx" gives 2.
            const int32_t generation = fs::exists(path) ? std::stoi(ReadFile(path)) : 0;
            // The number alone would let a file pass that was cut off behind it, so the whole
            // content is compared.
            const bool isWhole = generation == 0 || ReadFile(path) == ContentOf(i, generation);
            generations.insert(isWhole ? generation : -1);
        }
        // What came with the package is there, too.
        const bool hasPackage = fs::exists(FileHelper::SavePathRoot() + "/Android/lua.bundle") &&
                                fs::exists(FileHelper::SavePathRoot() + "/VersionConfig.vc");
        // Files of generations 1 and 2 side by side give -1, and so does one broken file, or a
        // full set without the package's files. If only the package's files are there, it is 0.
        return generations.size() == 1 && hasPackage ? *generations.begin() : -1;
    }

    // The process number keeps test runs at the same time out of each other's folder.
    const std::string m_Folder = testing::TempDir() + "hot_update" + std::to_string(getpid());
    std::string m_Client;
    // Guards the generation, the asked paths and the special answerer, which the server's answers
    // use while a test goes on.
    std::mutex m_Lock;
    int32_t m_Generation = 1;
    std::vector<std::string> m_Asked; // paths
    std::string m_OddPath;
    SecureWebServer::Answerer m_Odd;
    std::unique_ptr<SecureWebServer> m_Server;
};

TEST_F(HotUpdateTest, AClientThatIsKilledFindsOldFilesOrNewOnes) {
    RunClient(0);
    ASSERT_EQ(SavedGeneration(), 1);
    // What the last round left, and how many updates got through. The time before the kill grows
    // by 6 ms at first, later by an eighth: 5, 11, 17, and 900 after 800.
    int32_t saved = 1, updates = 0;
    // By parts of what has passed: a busy machine takes minutes for an update.
    for (int32_t delay = 5; updates < 3; delay += std::max(delay / 8, 6)) {
        {
            std::lock_guard guard(m_Lock);
            // A new generation in each round, also after one that was not saved, so a finished
            // update can't be taken for an older one and is counted once. The server may still be
            // busy with the client killed before, hence the lock.
            ++m_Generation;
        }
        const pid_t client = StartClient();
        std::this_thread::sleep_for(std::chrono::milliseconds(delay));
        kill(client, SIGKILL);
        // Nothing may write any more when the folder is examined.
        waitpid(client, nullptr, 0);
        const int32_t found = SavedGeneration();
        // A mixture gives -1 and a folder without the files 0; both fail here.
        ASSERT_TRUE(found == saved || found == m_Generation)
            << found << " after " << delay << " ms, not " << saved << " or " << m_Generation;
        updates += found == m_Generation;
        saved = found;
        ASSERT_LT(std::chrono::milliseconds(delay), PATIENCE) << "no update was ever finished";
    }
    // One run that nobody kills has to get through whatever the kills left lying about.
    RunClient(0);
    EXPECT_EQ(SavedGeneration(), m_Generation);
}

TEST_F(HotUpdateTest, DamagedFilesHeal) {
    RunClient(0);
    // One file with wrong bytes and one that is missing. The server's list is the same as before,
    // so the client has to notice it by its own files.
    FileHelper::WriteFileBytes(FileHelper::SavePathRoot() + "/" + NameOf(5), "damaged");
    fs::remove(FileHelper::SavePathRoot() + "/" + NameOf(6));
    RunClient(0);
    EXPECT_EQ(SavedGeneration(), 1);
}

// Battles would go another way in the second window. Alone it mends them.
TEST_F(HotUpdateTest, NobodyJoinsAClientWithDamagedFiles) {
    RunClient(0);
    FileHelper::WriteFileBytes(FileHelper::SavePathRoot() + "/" + NameOf(5), "damaged");
    {
        // Stands for a client that plays from the same folder. The lock lives only in this block,
        // so the run after it can mend the files.
        FileLock other(FileHelper::SavePathRoot() + ".lock");
        ASSERT_TRUE(other.TryShare());
        EXPECT_THAT(RunClient(1), HasSubstr("info: 11"));
    }
    RunClient(0);
    EXPECT_EQ(SavedGeneration(), 1);
}

// Battles go another way with them.
TEST_F(HotUpdateTest, AnOldProgramDoesNotPlayWithNewerData) {
    RunClient(0);
    const std::string version = "99.0.0.0";
    ServeVersion(version);
    // Twice, because the second start finds the newer data in its folder already and has to refuse
    // it all the same.
    for (const char* start : {"the one that fetches them", "the next one"}) {
        SCOPED_TRACE(start);
        RunClient(1);
        EXPECT_EQ(ReadFile(FileHelper::SavePathRoot() + "/VersionConfig.vc"), version);
        // Nor can it read what they show.
        for (const char* bundle : {"scene/lobby", "shader/commonshader", "ui/prefab/parts/text"})
            FileHelper::WriteFileBytes(FileHelper::SavePathRoot() + "/Android/" + bundle + ".bundle",
                                       "newer");
    }
}

TEST_F(HotUpdateTest, ANewProgramWaitsForItsService) {
    m_Generation = 2;
    ServeVersion("0.9.0.0");
    for (const char* start : {"the first one", "the next one"}) {
        SCOPED_TRACE(start);
        // The list names all 40 files, yet none may be fetched or saved while the service offers
        // this version.
        EXPECT_THAT(RunClient(1), HasSubstr("info: 12"));
        EXPECT_EQ(SavedGeneration(), 0) << "as in the package";
        EXPECT_THAT(FilesAskedFor(), IsEmpty());
    }
    // The usual list names no version, and with it the same folder is brought to generation 2.
    Answer("", {});
    RunClient(0);
    EXPECT_EQ(SavedGeneration(), 2);
}

TEST_F(HotUpdateTest, WhatHasComeOutlastsAFirstLaunchThatFails) {
    Answer("/GateServer/", [](const std::string&) -> SecureWebServer::Answer {
        return {SecureWebServer::Page("no camp is open")};
    });
    EXPECT_THAT(RunClient(1), HasSubstr("info: 12"));
    // All 40 are asked for although the launch fails. The second launch asks for none, so the
    // first one's files must have been kept.
    EXPECT_THAT(FilesAskedFor(), SizeIs(FILE_COUNT));
    EXPECT_THAT(RunClient(1), HasSubstr("info: 12"));
    EXPECT_THAT(FilesAskedFor(), IsEmpty());
}

TEST_F(HotUpdateTest, OneStartOvercomesWhatHappensMeanwhile) {
    int32_t broken = 0;
    // The first two requests are promised 21002 bytes, 7 * 3000 + 2, and get 4. The third is
    // answered in full.
    Answer(NameOf(7), [&](const std::string& path) -> SecureWebServer::Answer {
        return ++broken > 2 ? UsualAnswerTo(path)
                            : SecureWebServer::Answer{SecureWebServer::Page("1 xx", ContentOf(7, 1).size())};
    });
    RunClient(0);
    EXPECT_EQ(SavedGeneration(), 1) << "a line that breaks, and the next one, too";

    // The generation moves on just before File7 is sent, so the file does not fit the list that
    // was read: a list of 2 meets a file of 3. At 4 it stands still, and a list read then agrees
    // with its files.
    Answer(NameOf(7), [&](const std::string& path) -> SecureWebServer::Answer {
        m_Generation = std::min(m_Generation + 1, 4);
        return UsualAnswerTo(path);
    });
    m_Generation = 2;
    RunClient(0);
    EXPECT_EQ(SavedGeneration(), 4) << "a service that gets its next version, and one more";

    const std::string version = ReadFile(FileHelper::SavePathRoot() + "/VersionConfig.vc");
    ServeVersion(version + "10");
    // Each ServeVersion replaces m_Odd, so the answerer of the later version is copied before the
    // next call puts the earlier one there.
    const SecureWebServer::Answerer next = m_Odd;
    ServeVersion(version + "1");
    Answer("V", [&, now = m_Odd](const std::string& path) mutable {
        // The first request, for the list, is answered with version + "1", and those after it with
        // version + "10". The file then does not fit its list, and only a fresh list helps.
        const SecureWebServer::Answer answer = now(path);
        now = next;
        return answer;
    });
    RunClient(0);
    EXPECT_EQ(ReadFile(FileHelper::SavePathRoot() + "/VersionConfig.vc"), version + "10")
        << "one that does right after its list was read";
}

TEST_F(HotUpdateTest, TwoClientsAtOnceShareOneFolder) {
    // Generation 1 starts in an empty folder; the later ones replace files that are there.
    for (m_Generation = 1; m_Generation <= 4; ++m_Generation) {
        int first = 0, second = 0;
        // Both are started before either is waited for, so that they meet in the folder.
        const pid_t clients[] = {StartClient(), StartClient()};
        waitpid(clients[0], &first, 0);
        waitpid(clients[1], &second, 0);
        // Exit codes are not negative, so the sum is 0 only if both are.
        EXPECT_EQ(WEXITSTATUS(first) + WEXITSTATUS(second), 0) << ReadFile(m_Folder + "/output.txt");
        ASSERT_EQ(SavedGeneration(), m_Generation);
    }
}

TEST_F(HotUpdateTest, AnUpdateThatWasCutOffGoesOn) {
    // An answer without a single byte. Four runs break off, each for another reason, and what has
    // come by then has to stay usable for the fifth.
    const auto fail = [](const std::string&) -> SecureWebServer::Answer { return {}; };
    Answer(NameOf(7), fail);
    EXPECT_THAT(RunClient(1), HasSubstr("info: 17"));
    Answer("ResData.info", fail); // as on a line that is gone
    EXPECT_THAT(RunClient(1), HasSubstr("info: 15"));
    Answer(NameOf(7), [](const std::string&) -> SecureWebServer::Answer {
        return {SecureWebServer::Page("another one")};
    });
    EXPECT_THAT(RunClient(1), HasSubstr("info: 20"));
    Answer("ResData.info", [](const std::string&) -> SecureWebServer::Answer {
        return {SecureWebServer::Page("<html>Welcome to our hotel</html>")};
    });
    EXPECT_THAT(RunClient(1), HasSubstr("info: 4"));

    const std::string cache = FileHelper::Roots().temporaryCachePath + "/ZZZ/ResData/";
    ASSERT_TRUE(fs::exists(cache + NameOf(3)));
    // The last run has to look at the content of what is in the cache, and not just at the name.
    FileHelper::WriteFileBytes(cache + NameOf(3), "damaged");
    m_Asked.clear();
    // The new address still contains /UpdateServer/, so this answerer gets the second request as
    // well, and substr(4) takes "/new" off again. Being the only special one now, it also brings
    // the right list back.
    Answer("/UpdateServer/", [this](const std::string& path) -> SecureWebServer::Answer { // it has moved
        return path.starts_with("/new")
                   ? UsualAnswerTo(path.substr(4))
                   : SecureWebServer::Answer{"HTTP/1.1 302 Found\r\nContent-Length: 0\r\nLocation: " +
                                             m_Server->Url() + "/new" + path + "\r\n\r\n"};
    });
    RunClient(0);
    EXPECT_EQ(SavedGeneration(), 1);
    // Just the damaged one and the one that has never come right; the other 38 are taken from the
    // cache.
    EXPECT_THAT(FilesAskedFor(), testing::UnorderedElementsAre("/res/" + NameOf(3), "/res/" + NameOf(7)));
    EXPECT_FALSE(fs::exists(cache));
}

TEST_F(HotUpdateTest, WhateverTheServerSendsTheOldFilesStay) {
    RunClient(0);
    ASSERT_EQ(SavedGeneration(), 1);
    m_Generation = 2;
    const std::string list = List();
    // Changes the first match only, and it has to be in the list. The size 9002 is that of File3
    // alone, 3 * 3000 + 2.
    const auto replaced = [&](const std::string& what, const std::string& by) {
        std::string changed = list;
        return changed.replace(changed.find(what), what.size(), by);
    };
    const auto page = [](const std::string& body) {
        return [=](const std::string&) -> SecureWebServer::Answer { return {SecureWebServer::Page(body)}; };
    };
    // The line may bring a header of its own, as the redirections below do with Location.
    const auto status = [](const std::string& line) {
        return [=](const std::string&) -> SecureWebServer::Answer {
            return {"HTTP/1.1 " + line + "\r\nContent-Length: 0\r\n\r\n"};
        };
    };
    // 21002 bytes like the real File7, so the size fits and only the digest can give it away.
    const std::string ofRightSize(ContentOf(7, 2).size(), 'y');
    WebServer openLine([this](const std::string& request) { // has the same files
        std::lock_guard guard(m_Lock);
        // Takes the path between the first two spaces: "GET /res/a HTTP/1.1" gives "/res/a". It
        // goes past AnswerTo, so the special answers do not apply here.
        const size_t start = request.find(' ') + 1;
        return UsualAnswerTo(request.substr(start, request.find(' ', start) - start)).bytes;
    });
    const struct {
        const char* what;
        std::string path;
        SecureWebServer::Answerer answer;
        const char* tip;
    } cases[] = {
        {"no list", "ResData.info", status("500 Sorry"), "info: 15"},
        {"no service", "/UpdateServer/", status("503 Later"), "update url list fail status 503"},
        {"an open line that names another", "/UpdateServer/",
         [&](const std::string& path) -> SecureWebServer::Answer {
             return status("302 Found\r\nLocation: " + openLine.Url(path))(path);
         },
         "update url list fail no secure line leads to http://127.0.0.1"},
        {"an open line", "/UpdateServer/", page(UpdateUrls(openLine.Url("/res"))), "info: 15"},
        {"a way to an open line", "/res/",
         [&](const std::string& path) -> SecureWebServer::Answer {
             return status("302 Found\r\nLocation: " + openLine.Url(path))(path);
         },
         "info: 15"},
        {"half a list", "ResData.info", page(list.substr(0, list.size() / 2)), "info: 4"},
        {"a path out of the root", "ResData.info", page(replaced(NameOf(3), "../../evil.txt")), "info: 4"},
        {"a file twice", "ResData.info", page(replaced(NameOf(3), NameOf(4))), "info: 4"},
        {"an endless size", "ResData.info", page(replaced("<size>9002<", "<size>1152921504606846976<")),
         "info: 4"},
        {"a size below nothing", "ResData.info", page(replaced("<size>9002<", "<size>-1<")), "info: 4"},
        {"another content", "File7.txt", page(ofRightSize), "info: 20"},
        {"half a file", "File7.txt",
         [&](const std::string&) -> SecureWebServer::Answer {
             return {SecureWebServer::Page("2 xx", ofRightSize.size())};
         },
         "info: 17"},
        {"a file without end", "File7.txt",
         [](const std::string&) -> SecureWebServer::Answer {
             // No length is announced here, and fewer bytes come than the 21002 in the list.
             return {"HTTP/1.1 200 OK\r\n\r\n" + std::string(10000, 'x'), true};
         },
         "info: 17"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        Answer(each.path, each.answer);
        EXPECT_THAT(RunClient(1), HasSubstr(each.tip));
        // The cases share one folder, so each also has to cope with what the ones before left
        // there.
        EXPECT_EQ(SavedGeneration(), 1);
        // The path in the list climbs two folders up, so the file is looked for in the data folder
        // and in the one above.
        EXPECT_FALSE(fs::exists(FileHelper::Roots().persistentDataPath + "/evil.txt"));
        EXPECT_FALSE(fs::exists(m_Folder + "/evil.txt"));
    }

    Answer("", {});
    m_Generation = 3;                                        // of which nothing has come yet
    // The limit holds for each file: File16 with 48002 bytes still fits, File17 with 51002 does
    // not.
    EXPECT_THAT(RunClient(1, 50000), HasSubstr("info: 18")); // as on a full disk
    EXPECT_EQ(SavedGeneration(), 1);
    RunClient(0);
    EXPECT_EQ(SavedGeneration(), 3);

    // An empty list throws all away, and the package serves again.
    Answer("ResData.info", page("<FileList/>"));
    EXPECT_THAT(RunClient(1), HasSubstr("info: 20"));
    // None of the numbered files is left, though the run itself ended with 1.
    EXPECT_EQ(SavedGeneration(), 0);
}

} // namespace
} // namespace client
