-- What the player asks of the lobby server by a button (View.OnAsk). Until it has answered he can ask nothing else, so
-- that a second tap never buys twice. The answer may come between the two taps of a double one, and the same button offer
-- something else by then: so it rests for a moment in any case.
local Asking = {}

local LuaNetwork = require("LuaNetwork")
local Routines = require("Routines")

local PATIENCE, GIVE_UP = 0.5, 20 -- seconds, until the button turns, and until he may ask again
local DOUBLE_TAP = 0.5            -- seconds
local UNABLE, PRESSED, OTHERS = Color(0.5, 0.5, 0.5, 1), Color(0.66, 0.6, 0.58, 1), Color(1, 1, 1, 0.4)
local SILENT = -1
-- No answer outlasts its connection, and none comes to who asks too much.
local ENDS = {ShakeHandsRet = true, TooManyOperations = true}

local buttons = setmetatable({}, {__mode = "k"}) -- by view and path: their sounds
local heard = {}                                 -- answers
local asked                                      -- what waits: its view, path and answer
local last                                       -- what was asked before, and when

-- How a button of a view looks, and whether it can be pressed.
function Asking.Show(view, path)
    local button, sound = view:Widget(path, "UIButton"), buttons[view] and buttons[view][path]
    local isFree = not (asked and sound)
    local isPressed = asked and asked.view == view and asked.path == path
    button.m_DisabledColor = isFree and UNABLE or isPressed and PRESSED or OTHERS
    button.IsClickable = isFree and not view.unable[path]
    if sound then button.m_SoundId = isFree and sound or SILENT end
end

local function ShowAll()
    for view, paths in pairs(buttons) do
        for path in pairs(IsNil(view.node) and {} or paths) do
            Asking.Show(view, path)
        end
    end
end

-- In place of the button's words.
local function Turn(isTurning)
    if IsNil(asked.view.node) then return end
    local button = asked.view:Find(asked.path)
    for i = 0, button.ChildCount - 1 do
        local part = button:Child(i)
        if part.Name == "Turning" then
            part:SetActive(isTurning)
        elseif part:GetComponent("UIWidget") then
            part:GetComponent("UIWidget").Alpha = isTurning and 0 or 1
        end
    end
end

local function End()
    Turn(false)
    asked = nil
    ShowAll()
end

function Asking.Add(view, path)
    buttons[view] = buttons[view] or {}
    buttons[view][path] = buttons[view][path] or view:Widget(path, "UIButton").m_SoundId
    Asking.Show(view, path)
end

local function Hear(answer)
    if asked and (answer == asked.answer or ENDS[answer]) then End() end
end

-- Whether a tap on that button is the second of a double one.
function Asking.IsResting(view, path)
    return last and last.view == view and last.path == path and Routines.Now() - last.time < DOUBLE_TAP
end

-- For that answer, or for any.
function Asking.IsWaiting(answer)
    return asked ~= nil and (answer == nil or asked.answer == answer)
end

-- Sends, unless something is asked already. The answer is a message's name, without its beginning.
function Asking.Send(view, path, answer, send)
    if asked then return end
    if not heard[answer] then
        heard[answer] = true
        LuaNetwork.Hear(answer, function() Hear(answer) end)
    end
    local mine = {view = view, path = path, answer = answer, time = Routines.Now()}
    asked, last = mine, mine
    ShowAll()
    send()
    Routines.Start(function()
        Routines.Wait(PATIENCE)
        if asked == mine then Turn(true) end
        Routines.Wait(GIVE_UP - PATIENCE)
        if asked == mine then End() end
    end)
end

-- The client's own messages, once they are handled.
LuaRoot.AddListener("WaitingPanel_InMessagesCTL", function(id)
    local name = asked and pb.ClientMessageName(id)
    if name then Hear(name:match("_Lobby2Client_(.+)") or name:match("Msg_(.+)")) end
end)

return Asking
