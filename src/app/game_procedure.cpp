/*
 * Starts the application and its phases, and keeps a std::exception in one of them from reaching
 * the caller. StartUp creates the application object, whose Start then calls Launch; EnterScene
 * fills in the dictionary texts of the scene.
 */
#include "app/game_procedure.h"

#include "app/dictionary_text.h"
#include "app/game_manager.h"
#include "app/procedure_state_launch.h"
#include "core/log_util.h"
#include "engine/assets/resource_manager.h"
#include "engine/scene/node_tree.h"
#include "engine/scene/scene_loader.h"

namespace client {

namespace {

// The placeholder {0} in errorText takes the exception's message.
template <typename F>
void Guarded(const char* errorText, F state) {
    try {
        state();
    } catch (const std::exception& e) {
        LogUtil::ErrorLog(errorText, e.what());
    }
}

} // namespace

bool GameProcedure::CheckNeedStartUp() {
    return GameManager::gameManager() == nullptr;
}

void GameProcedure::StartUp(Args) {
    Guarded("startup error info: {0}", [] {
        // Does nothing in a scene other than Lobby, or when the application object exists, so
        // repeated calls don't create a second one.
        if (SceneLoader::ActiveScene() == "Lobby" && CheckNeedStartUp())
            ResourceManager::InstantiateResource("Prefab/Logic/GameManager", false);
    });
}

void GameProcedure::Launch(Args paramArr) {
    Guarded("launch error info: {0}", [&] { ProcedureState_Launch::Execute(paramArr); });
}

void GameProcedure::EnterScene(Args) {
    Guarded("enter scene error info: {0}", [] {
        for (Node* top : NodeTree::SceneNodes()) {
            for (DictionaryText* text : top->GetComponentsBelow<DictionaryText>(true))
                text->Show();
        }
    });
}

} // namespace client
