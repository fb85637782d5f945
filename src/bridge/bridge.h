#pragma once

// Shows the scripts what they may use of the engine, the messages and the interface. To be called once,
// before they load.
namespace client {

void ExposeNodes();
void ExposeWidgets();
void ExposePanels();
void ExposeMessages();
void ExposePreferences();
void ExposeNetwork();
void ExposeResources();
void ExposeSceneParts();
void ExposeDeviceParts();
void ExposeUtils();
void ExposeGuide();
void ExposeBehaviours();
// Parts of Game.Lua.LuaDataUtil, and the records that they answer with.
void ExposeBattleData();
void ExposePlayerData();
void ExposePlayerObject();
void ExposeItemData();
void ExposeChatData();
void ExposeInterfaceData();
void ExposeLobbyRecords();

inline void ExposeBridge() {
    ExposeNodes();
    ExposeWidgets();
    ExposePanels();
    ExposeMessages();
    ExposePreferences();
    ExposeNetwork();
    ExposeResources();
    ExposeSceneParts();
    ExposeDeviceParts();
    ExposeUtils();
    ExposeGuide();
    ExposeBehaviours();
    ExposeBattleData();
    ExposePlayerData();
    ExposePlayerObject();
    ExposeItemData();
    ExposeChatData();
    ExposeInterfaceData();
    ExposeLobbyRecords();
}

} // namespace client
