#include "ui/framework/async_image_download.h"

#include "core/log_util.h"
#include "core/text.h"
#include "engine/scene/coroutine_helper.h"
#include "files/file_helper.h"
#include "net/http/http_transfer.h"

namespace client {

namespace {

constexpr size_t MOST_BYTES = 2 << 20;
constexpr int32_t MOST_PIXELS = 2048; // each way
constexpr int32_t TIMEOUT = 20000;    // ms
constexpr int32_t STATUS_OK = 200;

// Over 16-bit units, as the files have always been named.
int32_t HashOf(const std::string& url) {
    uint32_t hash = 0;
    for (char16_t unit : Text::ToUtf16(url))
        hash = hash * 31 + unit;
    return static_cast<int32_t>(hash);
}

int32_t Number(std::string_view bytes, size_t place, std::initializer_list<size_t> order) {
    int32_t number = 0;
    for (size_t i : order)
        number = number << 8 | static_cast<uint8_t>(bytes[place + i]);
    return number;
}

// What a picture's header says, before anything is unpacked. Zero for what is none.
std::pair<int32_t, int32_t> SizeOf(std::string_view bytes) {
    if (bytes.starts_with("\x89PNG") && bytes.size() > 24)
        return {Number(bytes, 16, {0, 1, 2, 3}), Number(bytes, 20, {0, 1, 2, 3})};
    if (Image::IsGif(bytes) && bytes.size() > 10)
        return {Number(bytes, 6, {1, 0}), Number(bytes, 8, {1, 0})};
    if (!bytes.starts_with("\xff\xd8"))
        return {};
    // A JPEG's size stands in the first of its frame headers.
    for (size_t place = 2; place + 9 < bytes.size();) {
        const int32_t mark = Number(bytes, place, {0, 1});
        if (mark >= 0xffc0 && mark <= 0xffcf && mark != 0xffc4 && mark != 0xffc8 && mark != 0xffcc)
            return {Number(bytes, place + 7, {0, 1}), Number(bytes, place + 5, {0, 1})};
        place += 2 + size_t(Number(bytes, place + 2, {0, 1}));
    }
    return {};
}

std::shared_ptr<Texture2D> Read(std::string_view bytes, const std::string& name, Image& picture) {
    const auto [width, height] = SizeOf(bytes);
    if (width <= 0 || height <= 0 || width > MOST_PIXELS || height > MOST_PIXELS)
        return nullptr;
    try {
        picture = Image::Decode(bytes, name);
        return std::make_shared<Texture2D>(picture, true);
    } catch (const std::runtime_error& error) {
        LogUtil::WarningLog(error.what());
        return nullptr;
    }
}

} // namespace

std::string AsyncImageDownload::CachePath(const std::string& url) {
    return FileHelper::Roots().persistentDataPath + "/ImageCache/" + std::to_string(HashOf(url));
}

std::shared_ptr<Texture2D> AsyncImageDownload::GetTexture(Component* monoObj, const std::string& url,
                                                          const DownFinishDelegate& downFinishDelegate) {
    if (mainPlayerIcon && !url.empty() && HashOf(url) == mainPlayerIconHashcode)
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
    const std::string path = CachePath(url);
    Image picture;
    std::shared_ptr<Texture2D> texture =
        Read(FileHelper::ReadFileBytes(path, false).value_or(""), path, picture);
    if (texture) {
        co_await NextFrame();
    } else { // never fetched, or the file is damaged
        HttpTransfer::Request request;
        request.url = url;
        request.timeout = TIMEOUT;
        request.mostBytes = MOST_BYTES;
        auto transfer = std::make_shared<WebRequest>(std::move(request));
        co_await transfer;
        if (transfer->Answer().ResponseCode() == STATUS_OK)
            texture = Read(transfer->Answer().Body(), url, picture);
        if (texture && !FileHelper::WriteFileBytes(path, picture.EncodePng()))
            LogUtil::WarningLog("can't keep the picture {0}", path);
    }
    finished(url, texture);
}

void AsyncImageDownload::LoadMainPlayerIcon(const std::string& url) {
    if (!mainPlayerIcon && !url.empty())
        GetTexture(nullptr, url, DownFinishDelegate::Of<&OnLoadMainPlayerIcon>());
}

void AsyncImageDownload::OnLoadMainPlayerIcon(const std::string& url,
                                              const std::shared_ptr<Texture2D>& picture) {
    if (!picture)
        return;
    mainPlayerIcon = picture;
    mainPlayerIconHashcode = HashOf(url);
}

} // namespace client
