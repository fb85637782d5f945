-- What a player reads at the fire in a panel of its own: one after the other.
local Moments = {}

local Screen = require("Screen")
local UIManager = Game.UI.UIManager

local MESSAGE = 6 -- the layer

local waiting = {}
local last, view -- the panel that was told last; none while it loads

local function IsOpen()
    return last ~= nil and (view == nil or not IsNil(view.node) and view.node.IsActiveSelf)
end

local function Next()
    local moment = not IsOpen() and table.remove(waiting, 1)
    if not moment then return end
    last, view = moment.path, nil
    UIManager.ShowUI(last, MESSAGE, function(isThere)
        if not isThere then
            last = nil
            return Next()
        end
        view = Screen.Panel(last, UIManager.Instance():GetUIObjByPath(last:match("[^/]+$")))
        if moment.show then moment.show(view) end
        if view.node:Find("Back") then
            view:OnClick("Back", function()
                UIManager.CloseUI(moment.path, MESSAGE)
                if moment.onRead then moment.onRead() end
            end)
        end
        view:WhenGone(Next)
    end)
end

-- A panel closes by its button "Back", or by itself. What the player has yet to read, he isn't told twice.
function Moments.Tell(path, show, onRead)
    if IsOpen() and last == path then return end
    for _, moment in ipairs(waiting) do
        if moment.path == path then return end
    end
    waiting[#waiting + 1] = {path = path, show = show, onRead = onRead}
    Next()
end

return Moments
