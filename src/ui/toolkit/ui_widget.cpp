#include "ui/toolkit/ui_widget.h"

namespace client {

CLIENT_COMPONENT_FIELDS(UIWidget, m_Width, m_Height, m_Depth)
CLIENT_COMPONENT_FIELDS(UISprite)
CLIENT_COMPONENT_FIELDS(UITexture)

} // namespace client
