/*
 * Fetches pictures from a small web server inside the test, then checks what the download hands
 * over, what the cache folder holds and how often the server was asked. A test sets the body or
 * status to be served, calls Get with an address and reads the picture's width, which is how it
 * tells pictures apart. The request count separates an answer out of the cache from one off the
 * net. Where a download has to be seen half done, the test calls GetTexture itself and steps the
 * frames by hand.
 */
#include "engine/scene/background_work.h"
#include "net/http/net_place.h"
#include "support/web_server.h"
#include "ui/framework/async_image_download.h"
#include "ui/framework/image_cache.h"
#include "ui/panels_fixture.h"

#include <arpa/inet.h>
#include <filesystem>
#include <set>
#include <turbojpeg.h>

namespace client {
namespace {

std::string Picture(int32_t width, int32_t height) {
    return Image(width, height).EncodePng();
}

// The game server's address is a static setting that outlives the test, so the constructor moves
// it to this machine and the destructor moves it away again. A picture from nearer than that
// server is refused; without the first step the downloads here would end with 0.
class ImageDownloadTest : public PanelsTest {
protected:
    ImageDownloadTest() { PlayAt("127.0.0.1"); }
    ~ImageDownloadTest() override { PlayAt("1.1.1.1"); }
    static void PlayAt(const char* server) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        inet_pton(AF_INET, server, &address.sin_addr);
        NetPlace::SetServer(reinterpret_cast<const sockaddr&>(address));
    }

    // The picture's width; 0 for none.
    int32_t Get(const std::string& url) {
        // Stays empty until the callback has come. The -1 below keeps a download that told nothing
        // apart from one that ended without a picture.
        std::optional<int32_t> width;
        AsyncImageDownload::GetTexture(m_Manager, url, [&](const std::string&, const auto& picture) {
            width = picture ? picture->Width() : 0;
        });
        RunUntil([&] { return width.has_value(); });
        return width.value_or(-1);
    }

    std::atomic<int32_t> m_RequestCount{0};
    std::string m_Body = Picture(8, 4);
    std::atomic<int32_t> m_Status{200};
    // Stands last because its handler reads the fields above: they exist before it starts and
    // outlast it when the fixture is destroyed.
    WebServer m_Server{[this](const std::string&) {
        ++m_RequestCount;
        return WebServer::Page(m_Status, m_Body);
    }};
};

TEST_F(ImageDownloadTest, APictureIsFetchedOnceUntilItsFileBreaks) {
    const std::string url = m_Server.Url("/head.png");
    EXPECT_EQ(Get(url), 8);
    EXPECT_EQ(Get(url), 8);
    EXPECT_EQ(m_RequestCount, 1);
    // Forty bytes are the beginning of a PNG but not the whole, so the cached file cannot be used
    // and the server is asked a second time.
    FileHelper::WriteFileBytes(ImageCache::Path(url), m_Body.substr(0, 40));
    EXPECT_EQ(Get(url), 8);
    EXPECT_EQ(m_RequestCount, 2);
    // The file is named after a hash of the address, h = h * 31 + character: 97 * 961 + 98 * 31 +
    // 99 = 96354.
    EXPECT_TRUE(ImageCache::Path("abc").ends_with("/ImageCache/96354"));
    EXPECT_EQ(Get(""), 0);
}

TEST_F(ImageDownloadTest, OnlyThoseUsedLastAreKept) {
    namespace fs = std::filesystem;
    const std::string folder = fs::path(ImageCache::Path("")).parent_path();
    fs::remove_all(folder);
    const auto now = fs::file_time_type::clock::now();
    const auto age = [&](const std::string& file, int32_t hours) {
        fs::last_write_time(file, now - std::chrono::hours(hours));
    };
    const std::string mine = m_Server.Url("/mine");
    EXPECT_EQ(Get(mine), 8);
    // Both of its files are made old, so whether it stays to the end rests on the next Get
    // renewing their time.
    for (const char* ending : {"", ".url"})
        age(ImageCache::Path(mine) + ending, 10000);
    constexpr int32_t MOST = ImageCache::MOST_KEPT;
    for (int32_t i = 0; i < MOST + 50; ++i) { // an older client kept them all, and some without addresses
        const std::string file = folder + "/-" + std::to_string(i);
        FileHelper::WriteFileBytes(i % 3 ? file : file + ".tmp", "picture");
        age(i % 3 ? file : file + ".tmp", i == 5 ? -100 : i); // 5 is from the future
        if (i % 3 == 1) {
            FileHelper::WriteFileBytes(file + ".url", "address");
            age(file + ".url", i);
        }
    }
    EXPECT_EQ(Get(mine), 8); // seen again
    EXPECT_EQ(Get(m_Server.Url("/new")), 8);
    EXPECT_EQ(Get(mine), 8);
    EXPECT_EQ(m_RequestCount, 2);
    std::set<std::string> kept;
    // The stem drops ".url" and ".tmp", so a picture and the address beside it count as one.
    for (const fs::directory_entry& file : fs::directory_iterator(folder))
        kept.insert(file.path().stem());
    EXPECT_EQ(kept.size(), ImageCache::MOST_KEPT);
    // Two of the places go to "/mine" and "/new", which leaves MOST - 2 for the numbered files.
    // The newest of these are 0 to MOST - 2 without 5: a time in the future does not count as
    // lately used.
    EXPECT_TRUE(kept.contains("-0") && kept.contains("-" + std::to_string(MOST - 2)));
    EXPECT_FALSE(kept.contains("-5") || kept.contains("-" + std::to_string(MOST - 1)));
}

// Whoever names it may be anybody, and the device asks wherever it leads.
TEST_F(ImageDownloadTest, NoPictureComesFromNearerThanTheServer) {
    // One address on the public net and one in a private network; this machine is nearer than
    // either.
    for (const char* server : {"1.1.1.1", "192.168.1.7"}) {
        PlayAt(server);
        EXPECT_EQ(Get(m_Server.Url("/head.png")), 0) << server;
    }
    // The refusal comes before the request, not after looking at the answer.
    EXPECT_EQ(m_RequestCount, 0);
}

// "Aa" and "BB" have the same hash, and so the same file.
TEST_F(ImageDownloadTest, NobodyTakesTheFaceOfWhoSharesHisFile) {
    // 65 * 31 + 97 and 66 * 31 + 66 are both 2112, and what stands before them is the same.
    const std::string mine = m_Server.Url("/Aa"), other = m_Server.Url("/BB");
    ASSERT_EQ(ImageCache::Path(mine), ImageCache::Path(other));
    EXPECT_EQ(Get(mine), 8);
    // A width of 6 tells the other's picture from the first one. As they take turns in one file,
    // going back to the first address has to fetch again.
    m_Body = Picture(6, 6);
    EXPECT_EQ(Get(other), 6);
    m_Body = Picture(8, 4);
    EXPECT_EQ(Get(mine), 8);
}

// From the net and from the device alike: frames go on while the thread beside them is busy.
TEST_F(ImageDownloadTest, ALargePictureComesSmallAndHoldsUpNoFrame) {
    m_Body = Picture(2048, 1024);
    const std::string url = m_Server.Url("/photo.png");
    // The first round loads from the net, the second from the file the first one left; the count
    // of 1 at the end proves it.
    for (int32_t i = 0; i < 2; ++i) {
        std::atomic<bool> isBusy{true};
        // Occupies the background thread, so the picture's work has to queue behind it. The twenty
        // frames below must pass without waiting for either.
        const auto other = BackgroundWork::Start([&] { isBusy.wait(true); });
        std::optional<int32_t> width;
        AsyncImageDownload::GetTexture(
            m_Manager, url, [&](const std::string&, const auto& picture) { width = picture->Width(); });
        Frames(20);
        EXPECT_FALSE(width.has_value());
        // The value changes before the notification, since a waiter that still finds true goes
        // back to waiting.
        isBusy = false;
        isBusy.notify_all();
        RunUntil([&] { return width.has_value(); });
        EXPECT_EQ(width, 256);
    }
    EXPECT_EQ(m_RequestCount, 1);
}

// A picture of 3000 by 8 pixels. Who reads its marks without knowing that they may be padded finds one of 8
// by 8.
std::string MisleadingJpeg() {
    const std::vector<uint8_t> pixels(3000 * 8 * 3);
    // With a null buffer the encoder allocates one itself, which is why tjFree gives it back.
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    const tjhandle encoder = tjInitCompress();
    tjCompress2(encoder, pixels.data(), 3000, 0, 8, TJPF_RGB, &bytes, &size, TJSAMP_444, 50, 0);
    std::string file(reinterpret_cast<char*>(bytes), size);
    tjFree(bytes);
    tjDestroy(encoder);

    constexpr size_t FOUND = 4 + 0xfeff; // where the second mark's length seems to lead
    // One padding byte, the comment mark ff fe and its length ffff. A reader that takes ff ff for
    // the mark reads the length from the next two bytes, fe ff, and lands inside the comment.
    std::string comment = "\xff\xff\xfe\xff\xff";
    comment.resize(3 + 0xffff);
    // A frame header of 8 by 8 for the reader who lands there. FOUND counts from the file's start,
    // so the two bytes before the comment come off. The explicit 9 keeps the zero bytes, at the
    // first of which a plain literal would end.
    comment.replace(FOUND - 2, 9, std::string("\xff\xc0\0\x0b\x08\0\x08\0\x08", 9));
    return file.insert(2, comment);
}

TEST_F(ImageDownloadTest, WhatIsNoFitPictureIsRefusedAndNotKept) {
    std::string huge = m_Body;
    huge[18] = 1; // its header says 65544 pixels
    const std::string cases[] = {
        "", "<html>", huge, std::string(3 << 20, 'x'), "\xff\xd8\xff\xe0", MisleadingJpeg()};
    for (size_t i = 0; i < std::size(cases); ++i) {
        m_Body = cases[i];
        // An address of its own for each case, so that no file from an earlier one can answer.
        const std::string url = m_Server.Url("/" + std::to_string(i));
        EXPECT_EQ(Get(url), 0) << i;
        EXPECT_FALSE(FileHelper::ReadFileBytes(ImageCache::Path(url), false)) << i;
    }
    m_Body = Picture(8, 4);
    // The picture itself is fit again, so here the status alone decides.
    m_Status = 404;
    EXPECT_EQ(Get(m_Server.Url("/gone")), 0);
}

// The icon shows what was asked for last, whichever comes first.
TEST_F(ImageDownloadTest, ALatePictureNeverReplacesANewerOne) {
    AddPanel(UIDefine::PlayerIconItem);
    Node* node = Node::Create("Icon", m_Root);
    const auto part = [&](const char* name) { return Node::Create(name, node); };
    auto icon = node->AddComponent<PlayerIcon>();
    icon->m_Sprite = part("Head")->AddComponent<UISprite>();
    icon->m_Texture = part("Picture")->AddComponent<UITexture>();
    icon->m_WaitAnim = part("Waiting");
    icon->m_Frame = part("Frame")->AddComponent<UISprite>();
    icon->m_EffectRoot = part("Effect")->AddComponent<UIWidget>();
    const std::string late = m_Server.Url("/late");
    // Starts a download whose picture is outdated before it arrives, as the next Init asks for a
    // sprite instead.
    icon->Init(false, late, -1, false);
    EXPECT_TRUE(icon->m_WaitAnim->IsActive());
    icon->Init(true, "icon_fox", -1, false);
    // The address file shows that the late picture did arrive. Without this wait the test could
    // pass just because nothing had come yet.
    RunUntil([&] { return FileHelper::ReadFileBytes(ImageCache::Path(late) + ".url", false) == late; });
    const auto work = BackgroundWork::Start([] {}); // after all that comes with the picture
    RunUntil([&] { return work->IsDone(); });
    Frames(2);
    EXPECT_TRUE(icon->m_Sprite->GetNode()->IsActive());
    EXPECT_EQ(icon->m_Sprite->SpriteName(), "icon_fox");
    EXPECT_FALSE(icon->m_Texture->GetNode()->IsActive());
}

} // namespace
} // namespace client
