#pragma once

namespace client::Text {

// What shows in a character's place: the Japanese "〜", which few fonts have, as the "～" that other
// keyboards write.
constexpr char32_t ShownAs(char32_t character) {
    return character == U'〜' ? U'～' : character;
}

} // namespace client::Text
