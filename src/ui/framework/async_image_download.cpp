/*
 * Gets a picture by its address, first from ImageCache, then over HTTP, and hands it to a callback
 * as a texture. GetTexture starts Load, which sends reading, decoding and storing to
 * BackgroundWork and awaits each step before it looks at the result. An Image without pixels
 * stands for failure all the way through. The main player's icon is held in memory once loaded and
 * returned directly.
 */
#include "ui/framework/async_image_download.h"

#include "core/log_util.h"
#include "engine/scene/background_work.h"
#include "engine/scene/coroutine_helper.h"
#include "net/http/http_transfer.h"
#include "ui/framework/image_cache.h"

#include <algorithm>

namespace client {

namespace {

constexpr size_t MOST_BYTES = 2 << 20;
constexpr int32_t MOST_PIXELS = 2048; // each way
constexpr int32_t MOST_SHOWN = 384;   // no head is larger on any screen
constexpr int32_t TIMEOUT = 20000;    // ms
constexpr int32_t STATUS_OK = 200;

// ---- beside the frames; no picture when it can't be had

Image Read(std::string_view bytes, const std::string& name) {
    try {
        Image picture = Image::Decode(bytes, name, MOST_PIXELS);
        // Halves until the longer side fits: 1000 by 600 becomes 500 by 300, then 250 by 150. It
        // also stops when the shorter side is down to 1, so a thin strip may stay longer than
        // MOST_SHOWN.
        while (std::max(picture.width, picture.height) > MOST_SHOWN &&
               std::min(picture.width, picture.height) > 1)
            picture = picture.Halved();
        return picture;
    } catch (const std::runtime_error& error) {
        LogUtil::WarningLog(error.what());
        return {};
    }
}

} // namespace

std::shared_ptr<Texture2D> AsyncImageDownload::GetTexture(Component* monoObj, const std::string& url,
                                                          const DownFinishDelegate& downFinishDelegate) {
    // The callback isn't called in this case; the caller has to use the returned picture.
    if (mainPlayerIcon && url == mainPlayerIconUrl)
        return mainPlayerIcon;
    const Routine loading = Load(url, downFinishDelegate);
    if (monoObj && monoObj->IsActiveAndEnabled())
        monoObj->StartRoutine(loading);
    else
        CoroutineHelper::StartCoroutine(loading);
    return nullptr;
}

Routine AsyncImageDownload::Load(std::string url, DownFinishDelegate finished) {
    if (url.empty()) {
        co_await FrameEnd();
        finished(url, nullptr);
        co_return;
    }
    // Shared, because the work's lambda and this coroutine both hold it; the awaits keep them from
    // using it at the same time.
    const auto picture = std::make_shared<Image>();
    const auto look = BackgroundWork::Start([=] {
        if (const std::optional<std::string> bytes = ImageCache::Read(url))
            *picture = Read(*bytes, url);
    });
    co_await look;
    if (picture->pixels.empty()) { // never fetched, or the file is damaged
        HttpTransfer::Request request;
        request.url = url;
        request.timeout = TIMEOUT;
        request.mostBytes = MOST_BYTES;
        request.nearest = NetPlace::OfServer();
        auto transfer = std::make_shared<WebRequest>(std::move(request));
        co_await transfer;
        if (transfer->Answer().ResponseCode() == STATUS_OK) {
            const auto work = BackgroundWork::Start([=, bytes = transfer->Answer().Body()] {
                *picture = Read(bytes, url);
                // Only what could be decoded is kept, and in its reduced size, so the next read
                // from the cache needs no halving.
                if (!picture->pixels.empty())
                    ImageCache::Keep(url, picture->EncodePng());
            });
            co_await work;
        } else {
            LogUtil::WarningLog("no picture from {0}: {1}", url, transfer->Answer().Outcome());
        }
    }
    finished(url, picture->pixels.empty() ? nullptr : std::make_shared<Texture2D>(std::move(*picture), true));
}

void AsyncImageDownload::LoadMainPlayerIcon(const std::string& url) {
    if (!mainPlayerIcon && !url.empty())
        GetTexture(nullptr, url, DownFinishDelegate::Of<&OnLoadMainPlayerIcon>());
}

void AsyncImageDownload::OnLoadMainPlayerIcon(const std::string& url,
                                              const std::shared_ptr<Texture2D>& picture) {
    // After a failure the icon stays unset, so a later LoadMainPlayerIcon tries again.
    if (!picture)
        return;
    mainPlayerIcon = picture;
    mainPlayerIconUrl = url;
}

} // namespace client
