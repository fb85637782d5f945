/*
 * Finds a node's listener, or adds one, for code elsewhere.
 */
#include "ui/toolkit/ui_event_listener.h"

namespace client {

CLIENT_COMPONENT_FIELDS(UIEventListener)

UIEventListener* UIEventListener::Get(Node* node) {
    return node->EnsureComponent<UIEventListener>();
}

} // namespace client
