#pragma once

#include <string_view>

namespace client {

// Whether the client's fonts have all of its letters. Others show as empty boxes, each like the next one.
bool AreLettersShown(std::u16string_view text);

} // namespace client
