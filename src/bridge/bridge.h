#pragma once

// Shows the scripts what they may use of the engine, the messages and the interface. To be called once,
// before they load.
namespace client {

void ExposeNodes();
void ExposeWidgets();
void ExposePanels();
void ExposeMessages();
void ExposePreferences();
void ExposeResources();
void ExposeUtils();
void ExposeGuide();
void ExposeBehaviours();
// Parts of Game.Lua.LuaDataUtil, and the records that they answer with.
void ExposeBattleData();
void ExposePlayerData();
void ExposeItemData();
void ExposeChatData();
void ExposeLobbyRecords();

inline void ExposeBridge() {
    ExposeNodes();
    ExposeWidgets();
    ExposePanels();
    ExposeMessages();
    ExposePreferences();
    ExposeResources();
    ExposeUtils();
    ExposeGuide();
    ExposeBehaviours();
    ExposeBattleData();
    ExposePlayerData();
    ExposeItemData();
    ExposeChatData();
    ExposeLobbyRecords();
}

} // namespace client
