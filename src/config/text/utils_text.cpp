/*
 * Judges typed text one UTF-16 unit at a time: a check converts its text and holds the units
 * against a set of characters. The sets for names, verify texts and chat messages build on each
 * other in that order, so a character added to an earlier one is also allowed in the later ones.
 * The set of blanks stands apart from them.
 */
#include "config/text/utils_text.h"

#include "core/text.h"

#include <algorithm>

namespace client::Utils {

namespace {

bool IsBetween(char16_t ch, char16_t first, char16_t last) {
    return ch >= first && ch <= last;
}

bool IsOneOf(char16_t ch, std::u16string_view characters) {
    return characters.find(ch) != std::u16string_view::npos;
}

bool IsValidateFirstCharacter(char16_t ch) {
    return IsBetween(ch, u'a', u'z') || IsBetween(ch, u'A', u'Z') || IsBetween(ch, 0x4E00, 0x9FA5);
}

bool IsValidateCharacter(char16_t ch) {
    return IsValidateFirstCharacter(ch) || IsBetween(ch, u'0', u'9') || IsOneOf(ch, u"._");
}

bool IsValidateCharacterForVerifyInfo(char16_t ch) {
    return IsValidateCharacter(ch) || IsOneOf(ch, u"!,?\u3002\uFF01\uFF0C\uFF1F");
}

bool IsValidateCharacterForChatMsgInfo(char16_t ch) {
    return IsValidateCharacterForVerifyInfo(ch) || ch == u' ';
}

bool IsWhiteSpace(char16_t ch) {
    return IsBetween(ch, 0x09, 0x0D) || IsBetween(ch, 0x2000, 0x200A) ||
           IsOneOf(ch, u" \u0085\u00A0\u1680\u2028\u2029\u202F\u205F\u3000");
}

// No units at all pass, as std::all_of is true of an empty range; that is how IsNullOrWhiteSpace
// counts an empty text as blank. An emoji beyond U+FFFF comes as two surrogates, which none of the
// sets here holds, so it fails.
bool AreAll(std::string_view text, bool (*is)(char16_t)) {
    std::u16string units = Text::ToUtf16(text);
    return std::all_of(units.begin(), units.end(), is);
}

} // namespace

bool VerifyNickname(std::string_view nickname) {
    return AreAll(nickname, IsValidateCharacter);
}

bool VerifyNicknameFirstCharacter(std::string_view nickname) {
    std::u16string units = Text::ToUtf16(nickname);
    // Emptiness is tested first, since units[0] of an empty text is no character to judge.
    return !units.empty() && IsValidateFirstCharacter(units[0]);
}

bool CheckVerifyInfo(std::string_view info) {
    return AreAll(info, IsValidateCharacterForVerifyInfo);
}

bool CheckChatMsgInfo(std::string_view info) {
    return AreAll(info, IsValidateCharacterForChatMsgInfo);
}

bool IsNullOrWhiteSpace(std::string_view s) {
    return AreAll(s, IsWhiteSpace);
}

} // namespace client::Utils
