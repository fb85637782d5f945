-- Says that the game waits for the lobby server where no button can: after a battle, and on the way into the lobby.
local Waiting = {}

local Routines = require("Routines")
local UIManager = Game.UI.UIManager

local PANEL, ABOVE_ALL = "Prefab/Login/WaitingPanel", 9 -- the layer
local PATIENCE = 4                                      -- seconds; mostly the answer comes sooner

local waiting

local function Begin()
    if waiting then return end
    waiting = Routines.Start(function()
        Routines.Wait(PATIENCE)
        UIManager.ShowUI(PANEL, ABOVE_ALL)
        while Game.Lua.LuaDataUtil.IsLogin() do Routines.Wait(1) end
        Waiting.End() -- who has lost his sign-in gets no answer
    end)
end

function Waiting.End()
    if not waiting then return end
    Routines.Stop(waiting)
    waiting = nil
    UIManager.CloseUI(PANEL, ABOVE_ALL)
end

LuaRoot.AddListener("WaitingPanel_WaitingAni", Begin)
LuaRoot.AddListener("WaitingPanel_MessagesPair", function(_, _, isOver)
    if isOver then Waiting.End() else Begin() end
end)
LuaRoot.AddListener("LuaMsg_Lobby2Client_ResponseBattleSettlement", Waiting.End)

return Waiting
