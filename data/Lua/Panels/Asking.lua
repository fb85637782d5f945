-- What the player asks of the lobby server by a button, which turns until the answer has come.
--
-- What he spends or takes (View.OnAsk) goes once: until the server has answered he can ask for nothing else of that
-- kind, so that a second tap never buys twice. The answer may come between the two taps of a double one, and the same
-- button offer something else by then: so it rests for a moment in any case. Over a new connection the screens ask how
-- things stand.
--
-- What he chooses (View.OnChoose) arrives whatever becomes of the line, and shows once the server has said so. Of each
-- kind one thing goes at a time, in the order of his choices: the last one holds.
local Asking = {}

local LuaNetwork = require("LuaNetwork")
local Routines = require("Routines")
local Toast = require("Toast")
local TextId = require("Rows").TextId

local PATIENCE, GIVE_UP = 0.5, 20 -- seconds, until the button turns, and until he may ask again
local DOUBLE_TAP, READING = 0.5, 1.5 -- seconds that the button rests: after a tap, and after an answer got lost
local UNABLE, PRESSED, OTHERS = Color(0.5, 0.5, 0.5, 1), Color(0.66, 0.6, 0.58, 1), Color(1, 1, 1, 0.4)
local SILENT = -1

local buttons = setmetatable({}, {__mode = "k"}) -- that spend, by view and path: their sounds
local heard = {}                                 -- answers
local asked                                      -- what he spends: its view, path and answer
local last                                       -- what was asked before, and how long its button rests
local chosen = {}                                -- lists of what he chooses, by answer: the first has gone
local isLost = false                             -- an answer, with its connection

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

-- Calls giveUp() if there is no answer for long. isWaiting() says whether it is still due.
local function Watch(question, isWaiting, giveUp)
    Routines.Start(function()
        Routines.Wait(PATIENCE)
        if isWaiting() then Turn(question, true) end
        Routines.Wait(GIVE_UP - PATIENCE)
        if isWaiting() then giveUp() end
    end)
end

local function End()
    Turn(asked, false)
    asked = nil
    ShowAll()
end

-- Nobody knows whether it was done.
local function Lose()
    if not asked then return end
    last = asked
    last.restEnd = Routines.Now() + READING -- or who taps on and on pays again before he has read of it
    End()
    isLost = true
end

local function TellLoss()
    Lose()
    if isLost then Toast.Say(TextId.ANSWER_LOST) end
    isLost = false
end

local function EndChoice(answer)
    local done = table.remove(chosen[answer] or {}, 1)
    if not done then return end
    done.isDone = true
    Turn(done, false)
    if chosen[answer][1] then chosen[answer][1].send() end
end

local function Hear(answer)
    if heard[answer] then return end
    heard[answer] = true
    LuaNetwork.Hear(answer, function()
        if asked and answer == asked.answer then End() end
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

-- For that answer, or for any.
function Asking.IsWaiting(answer)
    return asked ~= nil and (answer == nil or asked.answer == answer)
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
    asked = mine
    ShowAll()
    send()
    Watch(mine, function() return asked == mine end, TellLoss)
end

-- Sends, once no earlier choice waits for that answer.
function Asking.Choose(view, path, answer, send)
    local mine = Question(view, path, answer)
    mine.send = send
    chosen[answer] = chosen[answer] or {}
    table.insert(chosen[answer], mine)
    if #chosen[answer] == 1 then send() end
    Watch(mine, function() return not mine.isDone end, function() EndChoice(answer) end)
end

-- All that he has chosen goes while it still goes in his name. Somebody else may sign in next.
LuaRoot.AddListener("SignsOut", function()
    Lose()
    isLost = false
    for answer, choices in pairs(chosen) do
        while choices[1] do EndChoice(answer) end
    end
end)

-- No answer outlasts its connection, and none comes to who asks too much.
LuaNetwork.Hear("ShakeHandsRet", Lose)
LuaRoot.AddListener("SignedIn", TellLoss)
LuaNetwork.Hear("TooManyOperations", function()
    if asked then End() end
end)

return Asking
