#pragma once

#include "ui/framework/player_icon.h"
#include "ui/toolkit/ui_picture.h"

// Players' heads as the lobby describes them; config/tables/utils_tables.h tells the types of icons. The
// frame is a row of the frame table.
namespace client::Utils {

void UpdatePlayerIcon(PlayerIcon* pi, int32_t iconType, int32_t iconId, const std::string& socialIconUrl,
                      int32_t iconBgId, bool squareMode, bool fitTexture);
// Shows the icon where the sprite stood, as large as that, and switches the sprite off.
void ReplacePlayerIconFromUISprite(UISprite* sprite, int32_t iconType, int32_t IconId,
                                   const std::string& socialIconUrl, int32_t iconBgId, bool squareMode,
                                   bool fitTexture);
// Of the sprite's icon; one that is still loading will have that frame.
void UpdatePlayerIconFrame(UISprite* sprite, int32_t iconFrameId);

} // namespace client::Utils
