-- What a player reads at the fire in a panel of its own: one after the other. What a battle takes away comes again.
local Moments = {}

local Routines = require("Routines")
local Screen = require("Screen")
local Data = Game.Lua.LuaDataUtil
local UIManager = Game.UI.UIManager

local MESSAGE = 6 -- the layer

local waiting = {} -- the first one shows, or will
local isTelling = false

local function IsAtTheFire()
    return Game.Scene.SceneManager.Instance():IsOnLobbyScene() and not UIManager.IsShowLoadingPanel()
end

local function IsShown(moment)
    return moment.view ~= nil and not IsNil(moment.view.node) and moment.view.node.IsActiveSelf
end

-- As long as its panel is there.
local function Show(moment)
    local name = moment.path:match("[^/]+$")
    UIManager.ShowUI(moment.path, MESSAGE, function(isOpen)
        if not isOpen then return end
        local view = Screen.Panel(name, UIManager.Instance():GetUIObjByPath(name))
        moment.view = view
        if view.node:Find("Back") then
            view:OnClick("Back", function()
                UIManager.CloseUI(moment.path, MESSAGE)
                if moment.onRead then moment.onRead() end
            end)
        end
        if moment.show then moment.show(view) end
    end)
    while UIManager.IsOpening(name) do Routines.Wait() end -- nobody tells of one that was given up
    while IsShown(moment) do Routines.Wait() end
end

local function TellAll()
    isTelling = true
    while waiting[1] do
        local moment = waiting[1]
        local isHis = moment.player == Data.GetPlayerGuid() -- else somebody has signed out
        if isHis and IsAtTheFire() then Show(moment) end
        if not isHis or IsAtTheFire() then
            table.remove(waiting, 1)
        else
            moment.view = nil
            Routines.Wait()
        end
    end
    isTelling = false
end

-- A panel closes by its button "Back", or by itself. What the player has yet to read he isn't told twice: the last word
-- counts.
function Moments.Tell(path, show, onRead)
    for _, moment in ipairs(waiting) do
        if moment.path == path and (IsShown(moment) or not moment.view) then
            moment.show, moment.onRead = show, onRead
            if show and moment.view then show(moment.view) end
            return
        end
    end
    waiting[#waiting + 1] = {path = path, show = show, onRead = onRead, player = Data.GetPlayerGuid()}
    if not isTelling then Routines.Start(TellAll) end
end

return Moments
