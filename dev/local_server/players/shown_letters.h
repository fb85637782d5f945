#pragma once

namespace client {

// Whether the client's fonts draw it, or it is a space. Others show as empty boxes, each like the next one,
// or as nothing.
bool IsLetterShown(char32_t letter);

} // namespace client
