#pragma once

#include <string>

namespace client {

// For other applications to paste. False when there is no display, and so no clipboard.
bool CopyToClipboard(const std::string& text);

} // namespace client
