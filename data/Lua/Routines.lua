-- Functions that wait between their steps, moved on by the frames:
--     local Routines = require("Routines")
--     Routines.Start(function() ShowTip() Routines.Wait(2) HideTip() end)
local Routines = {}

local running = {}
local now -- game time in seconds; nil before the first frame

local function Resume(routine, ...)
    local thread = routine.thread
    local isDone, wakeTime = coroutine.resume(thread, ...)
    if not isDone then
        Game.LogUtil.ErrorLog(debug.traceback(thread, tostring(wakeTime)))
    end
    if coroutine.status(thread) == "dead" then
        routine.thread = nil
    end
    routine.wakeTime = tonumber(wakeTime) or 0
end

-- Runs the function up to its first wait.
function Routines.Start(func, ...)
    local routine = {thread = coroutine.create(func)}
    Resume(routine, ...)
    if routine.thread then
        running[#running + 1] = routine
    end
    return routine
end

function Routines.Stop(routine)
    routine.thread = nil
end

-- One that ends on the way into the next battle, which would be told of the last one.
function Routines.StartInBattle(func, ...)
    local routine = Routines.Start(func, ...)
    routine.isOfBattle = true
    return routine
end

function Routines.EndBattle()
    for _, routine in ipairs(running) do
        if routine.isOfBattle then Routines.Stop(routine) end
    end
end

-- Seconds of game time; without a number until the next frame.
function Routines.Wait(seconds)
    coroutine.yield((now or 0) + (seconds or 0))
end

-- The game time in seconds.
function Routines.Now()
    return now or 0
end

function Routines.Update(time)
    if not now then -- those that wait already couldn't know the time
        for _, routine in ipairs(running) do
            routine.wakeTime = routine.wakeTime + time
        end
    end
    now = time
    -- Those that start meanwhile stand behind these and wait for the next frame.
    for i = 1, #running do
        local routine = running[i]
        if routine.thread and time >= routine.wakeTime then
            Resume(routine)
        end
    end
    for i = #running, 1, -1 do
        if not running[i].thread then
            table.remove(running, i)
        end
    end
end

return Routines
