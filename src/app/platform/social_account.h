#pragma once

#include "app/platform/platform.h"

#include <string>

namespace client {

// What a social network tells of a player's account.
struct LoginData {
    std::string Nickname, SocialIconUrl, SocialBigIconUrl, UserId;
    std::string Token; // a secret; never log it

    // From the stored authorisation and the latest answer. False, and an error is logged, when neither has an
    // id.
    bool TryLoginByAuthUserInfo(SocialPlatform platform, const SocialResult& user,
                                const SocialResult& result);

private:
    void ReadIcon(SocialPlatform platform, const SocialResult& user, const SocialResult& result);
    void GetSocialIcon(SocialPlatform platform, const SocialResult& result);
};

} // namespace client
