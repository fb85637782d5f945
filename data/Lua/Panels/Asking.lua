-- What the player asks of the lobby server by a button, which turns until the answer has come.
--
-- What he spends or takes (View.OnAsk) goes once: until the server has answered he can ask for nothing else of that
-- kind, so that a second tap never buys twice. The answer may come between the two taps of a double one, and the same
-- button offer something else by then: so it rests for a moment in any case. An answer may also get lost with its
-- connection. Then nothing can be asked until he is signed in again and reads of it. Over a new connection the screens
-- ask how things stand.
--
-- What he chooses (View.OnChoose) is told as he touches it, arrives whatever becomes of the line, and shows once the
-- server has said so. It hears all in his order: the last one holds.
local Asking = {}

local LuaNetwork = require("LuaNetwork")
local Routines = require("Routines")
local Toast = require("Toast")
local TextId = require("Rows").TextId

local PATIENCE, GIVE_UP = 0.5, 20 -- seconds, until the button turns, and until an answer that could come is none
local DOUBLE_TAP, READING = 0.5, 1.5 -- seconds that the button rests: after a tap, and after he reads of a loss
local UNABLE, PRESSED, OTHERS = Color(0.5, 0.5, 0.5, 1), Color(0.66, 0.6, 0.58, 1), Color(1, 1, 1, 0.4)
local SILENT = -1

local buttons = setmetatable({}, {__mode = "k"}) -- that spend, by view and path: their sounds
local heard = {}                                 -- answers
local asked                                      -- what he spends: its view, path, answer, and whether that got lost
local last                                       -- what was asked before, and how long its button rests
local underway = {}                              -- lists of what he chose, by answer, the oldest first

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
local function Turn(question, isTurning)
    if IsNil(question.view.node) then return end
    local button = question.view:Find(question.path)
    local sign = button:Find("Turning")
    if not sign or sign.IsActiveSelf == isTurning then return end
    sign:SetActive(isTurning)
    for i = 0, button.ChildCount - 1 do
        local widget = button:Child(i) ~= sign and button:Child(i):GetComponent("UIWidget")
        if widget then widget.Alpha = isTurning and 0 or 1 end
    end
end

-- Calls giveUp() if the server, which can hear him, doesn't answer for long.
local function Watch(question, giveUp)
    Routines.Start(function()
        local waited = 0
        while waited < GIVE_UP do
            Routines.Wait(PATIENCE)
            if question.isDone then return end
            Turn(question, true)
            waited = LuaNetwork.IsSignedIn() and waited + PATIENCE or 0
        end
        giveUp()
    end)
end

local function End(question)
    question.isDone = true
    Turn(question, false)
end

local function EndAsked()
    if not asked then return end
    End(asked)
    asked = nil
    ShowAll()
end

-- Nobody knows whether it was done. Who taps on and on would pay again before he has read of it.
local function TellLoss()
    last = asked
    last.restEnd = Routines.Now() + READING
    EndAsked()
    Toast.Say(TextId.ANSWER_LOST)
end

local function EndChoice(answer)
    local choice = table.remove(underway[answer] or {}, 1)
    if choice then End(choice) end
end

local function Hear(answer)
    if heard[answer] then return end
    heard[answer] = true
    LuaNetwork.Hear(answer, function()
        if asked and asked.answer == answer then EndAsked() end
        EndChoice(answer)
    end)
end

function Asking.Add(view, path)
    buttons[view] = buttons[view] or {}
    buttons[view][path] = buttons[view][path] or view:Widget(path, "UIButton").m_SoundId
    Asking.Show(view, path)
end

-- Whether a tap on that button is the second of a double one, or was meant for what got lost.
function Asking.IsResting(view, path)
    return last and last.view == view and last.path == path and Routines.Now() < last.restEnd
end

-- For that answer, which can still come, or for any.
function Asking.IsWaiting(answer)
    return asked ~= nil and (answer == nil or asked.answer == answer and not asked.isLost)
end

local function Question(view, path, answer)
    Hear(answer)
    last = {view = view, path = path, answer = answer, restEnd = Routines.Now() + DOUBLE_TAP}
    return last
end

-- Sends, unless something is asked already. The answer is a message's name, without its beginning.
function Asking.Send(view, path, answer, send)
    if asked then return end
    local mine = Question(view, path, answer)
    mine.isLost = not LuaNetwork.IsSignedIn()
    asked = mine
    ShowAll()
    send()
    Watch(mine, TellLoss)
end

-- tell() tells the server at once, and returns what, if anybody wants to know it until the answer has come.
function Asking.Choose(view, path, answer, tell)
    local choice = Question(view, path, answer)
    underway[answer] = underway[answer] or {}
    table.insert(underway[answer], choice)
    choice.told = tell()
    Watch(choice, function() EndChoice(answer) end)
end

-- What he chose and that answer hasn't confirmed yet, the oldest first. Who hears the answer finds there what it is
-- about.
function Asking.Underway(answer)
    local told = {}
    for i, choice in ipairs(underway[answer] or {}) do told[i] = choice.told end
    return told
end

-- Somebody else may sign in next.
LuaRoot.AddListener("SignsOut", function()
    EndAsked()
    for answer, choices in pairs(underway) do
        while choices[1] do EndChoice(answer) end
    end
end)

-- No answer outlasts its connection, and none comes to who asks too much.
LuaNetwork.Hear("ShakeHandsRet", function()
    if asked then asked.isLost = true end
end)
LuaRoot.AddListener("SignedIn", function()
    if asked and asked.isLost then TellLoss() end
end)
LuaNetwork.Hear("TooManyOperations", EndAsked)

return Asking
