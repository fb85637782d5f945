/*
 * Runs one list of sample texts through four character checks, so that each row shows where they
 * differ on the same text, and then tests the check for blank texts.
 */
#include "config/text/utils_text.h"

#include <gtest/gtest.h>

#include <string>

namespace client::Utils {
namespace {

TEST(TextChecks, EachTextHasItsCharacters) {
    struct Case {
        std::string text;
        bool isName, isNameStart, isVerifyInfo, isChat;
    };
    // Only the name start check needs a character, so it alone refuses the empty text. It looks no
    // further than the first one, which is why "a b" passes it. U+4E00 and U+9FA5 are accepted,
    // while the next code point, U+9FA6, is refused.
    const Case cases[] = {
        {"", true, false, true, true},
        {"aZ09._", true, true, true, true},
        {"\u4E00\u9FA5", true, true, true, true},
        {"_a", true, false, true, true},
        {".a", true, false, true, true},
        {"9a", true, false, true, true},
        {"a b", false, true, false, true},
        {"Hi!,?\uFF01\uFF0C\uFF1F\u3002", false, true, true, true},
        {"a-b", false, true, false, false},
        {"a\tb", false, true, false, false},
        {"a:", false, true, false, false},
        {"\u9FA6", false, false, false, false},
        {"\uFF21", false, false, false, false},     // a wide letter
        {"\U00024E00", false, false, false, false}, // two units
        {"a\xFF", false, true, false, false},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(VerifyNickname(c.text), c.isName) << c.text;
        EXPECT_EQ(VerifyNicknameFirstCharacter(c.text), c.isNameStart) << c.text;
        EXPECT_EQ(CheckVerifyInfo(c.text), c.isVerifyInfo) << c.text;
        EXPECT_EQ(CheckChatMsgInfo(c.text), c.isChat) << c.text;
    }
    EXPECT_TRUE(IsNullOrWhiteSpace({}) && IsNullOrWhiteSpace(" \t\n\u00A0\u3000"));
    EXPECT_FALSE(IsNullOrWhiteSpace(" a "));
}

} // namespace
} // namespace client::Utils
