#pragma once

#include <string_view>

// Which texts the player may type.
namespace client::Utils {

// Latin letters, digits, Chinese characters, "." and "_".
bool VerifyNickname(std::string_view nickname);
bool VerifyNicknameFirstCharacter(std::string_view nickname); // a letter or a Chinese character
bool CheckVerifyInfo(std::string_view info);  // what names may hold, and ! , ? with their wide forms
bool CheckChatMsgInfo(std::string_view info); // the same and blanks
bool IsNullOrWhiteSpace(std::string_view s);

} // namespace client::Utils
