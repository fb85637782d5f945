-- What a player reads at the fire in a panel of its own: one after the other.
local Moments = {}

local Screen = require("Screen")
local UIManager = Game.UI.UIManager

local FOLDER, MESSAGE = "Prefab/Lobby/", 6 -- the layer

local waiting = {}
local last, view -- the panel that was told last; none while it loads

local function IsOpen()
    return last ~= nil and (view == nil or not IsNil(view.node) and view.node.IsActiveSelf)
end

local function Next()
    local moment = not IsOpen() and table.remove(waiting, 1)
    if not moment then return end
    local path = FOLDER .. moment.panel
    last, view = moment.panel, nil
    UIManager.ShowUI(path, MESSAGE, function(isThere)
        if not isThere then
            last = nil
            return Next()
        end
        view = Screen.Panel(moment.panel, Game.UI.UITools.FindSubPathObj(path, "Back").Parent)
        view:OnClick("Back", function()
            UIManager.CloseUI(path, MESSAGE)
            if moment.onRead then moment.onRead() end
        end)
        moment.show(view)
        view:WhenGone(Next)
    end)
end

-- Its button is called "Back". What the player has yet to read, he isn't told twice.
function Moments.Tell(panel, show, onRead)
    if IsOpen() and last == panel then return end
    for _, moment in ipairs(waiting) do
        if moment.panel == panel then return end
    end
    waiting[#waiting + 1] = {panel = panel, show = show, onRead = onRead}
    Next()
end

return Moments
