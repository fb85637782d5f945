#include "ui/toolkit/ui_event_listener.h"

namespace client {

CLIENT_COMPONENT_FIELDS(UIEventListener)

UIEventListener* UIEventListener::Get(Node* node) {
    auto listener = node->GetComponent<UIEventListener>();
    return listener ? listener : node->AddComponent<UIEventListener>();
}

} // namespace client
