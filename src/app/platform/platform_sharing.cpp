// How the player shares pictures: they are written to a file that the platform's service shows and sends.

#include "app/platform/platform_listener.h"
#include "config/settings/global_config.h"
#include "config/text/text_helper.h"
#include "core/log_util.h"
#include "engine/render/image.h"
#include "engine/render/texture.h"
#include "files/file_helper.h"
#include "net/lobby/lobby_msg_sender.h"

namespace client {

namespace {

constexpr const char* SCREENSHOT = "/Shot4Share.png";

} // namespace

// Who can't share is told so at once.
void PlatformListener::ShareScreenshot(int32_t titleId, int32_t contentId, int32_t shareType,
                                       const ShareResult& onShareOver) {
    if (!Platform::Instance().HasSocialService())
        return onShareOver(static_cast<int32_t>(SocialState::FAIL));
    // The picture may come a frame later, when this call's parameters are gone, so the lambda
    // copies them. It reaches the listener through the static m_instance and not through a pointer
    // that might have outlived it.
    Platform::Instance().CaptureScreen([=](const Image& picture) {
        const std::string file = FileHelper::Roots().persistentDataPath + SCREENSHOT;
        // Without a listener the sharing ends here, and onShareOver isn't called.
        if (!m_instance)
            return;
        // An empty picture is what a platform that can't capture hands over. It is tested first,
        // so that nothing is encoded or written for it.
        if (picture.pixels.empty() || !FileHelper::WriteFileBytes(file, picture.EncodePng()))
            return onShareOver(static_cast<int32_t>(SocialState::FAIL));
        m_instance->Share(file, titleId, contentId, shareType, onShareOver);
    });
}

void PlatformListener::ShareTexture(const Texture* texture, int32_t titleId, int32_t contentId,
                                    int32_t shareType, const ShareResult& onShareOver) {
    // Gives null for a null texture and for one of another kind. The condition below tests that
    // before it reads the pixels, and writes no file when there is no social service.
    const auto* picture = dynamic_cast<const Texture2D*>(texture);
    const std::string file = FileHelper::Roots().persistentDataPath + "/Shared.png";
    if (!Platform::Instance().HasSocialService() || !picture ||
        !FileHelper::WriteFileBytes(file, picture->Pixels().EncodePng()))
        return onShareOver(static_cast<int32_t>(SocialState::FAIL));
    Share(file, titleId, contentId, shareType, onShareOver);
}

void PlatformListener::Share(const std::string& file, int32_t titleId, int32_t contentId, int32_t shareType,
                             const ShareResult& onShareOver) {
    const int32_t request = Platform::Instance().ShowShareMenu({TextHelper::GetStrDicByID(titleId),
                                                                TextHelper::GetStrDicByID(contentId),
                                                                GlobalConfig::ShareOfficialWebUrl(), file});
    // Kept under the request's number, since the result names only the request and not what the
    // lobby server is to be told.
    m_ShareType[request] = shareType;
    m_OnShareResult = onShareOver;
}

void PlatformListener::ShareResultHandler(int32_t requestId, SocialState state, const SocialResult&) {
    LogUtil::DebugLog("sharing ended with {0}", static_cast<int32_t>(state));
    const auto type = m_ShareType.find(requestId);
    // The server hears only of a success whose request is known. As the entry is erased below, the
    // same success reported twice is sent once.
    if (type != m_ShareType.end() && state == SocialState::SUCCESS)
        LobbyMsgSender::SendShareSuccess(type->second);
    // BEGIN and BEGIN_UPLOAD are steps on the way, so the entry must outlast them for the final
    // result. SUCCESS, FAIL and CANCEL end the request.
    const bool isOver = state != SocialState::BEGIN && state != SocialState::BEGIN_UPLOAD;
    if (type != m_ShareType.end() && isOver)
        m_ShareType.erase(type);
    // Passes on every state, also the ones on the way: BEGIN_UPLOAD arrives as 4. Whoever waits
    // for the end must tell them apart.
    m_OnShareResult(static_cast<int32_t>(state));
}

} // namespace client
