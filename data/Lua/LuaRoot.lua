-- Where every call from the client arrives. A script is a file that returns its table; it is known by the file's
-- name and loaded when it is first called.
LuaRoot = {}

local Routines = require("Routines")

local scripts = {LuaRoot = LuaRoot} -- by name; false where there is none
local listeners = {}                -- lists of functions by event name

-- Calls `funcName` of the script `tabName`. A script without that function ignores the call.
function LuaRoot.OnEventListenByTabAndFunc(tabName, funcName, ...)
    local script = scripts[tabName]
    if script == nil then
        scripts[tabName] = false -- a script that fails to load is not tried again with every call
        script = FindScript(tabName) or false
        scripts[tabName] = script
    end
    local func = script and script[funcName]
    if func then
        func(...)
    end
end

function LuaRoot.OnEventListenByEventName(eventName, ...)
    local list = listeners[eventName]
    if list then
        for i = 1, #list do
            Guard(list[i], ...)
        end
    end
end

-- The lists are replaced, never changed, so that listeners may come and go while an event runs.
function LuaRoot.AddListener(eventName, listener)
    local list = {unpack(listeners[eventName] or {})}
    list[#list + 1] = listener
    listeners[eventName] = list
end

function LuaRoot.RemoveListener(eventName, listener)
    local list = {}
    for _, other in ipairs(listeners[eventName] or {}) do
        if other ~= listener then
            list[#list + 1] = other
        end
    end
    listeners[eventName] = list
end

function LuaRoot.Start()
    require("OnlineBattle")
    if Game.UI then -- a battle without a screen has none
        require("GuidePanels")
        require("BattleResult") -- which notes what there was before a battle
    end
    LuaRoot.AddListener("RegisterPanel_CreatRoleResultInfo", function(text)
        Game.UI.RegisterPanel.ShowError(text)
    end)
    LuaRoot.AddListener("RegisterPanel_SetProvidedNickNameList", function(names)
        Game.UI.RegisterPanel.OfferNames(names)
    end)
end

-- Before each battle. FindScript still knows those that need no new start.
function LuaRoot.ForgetScripts()
    scripts = {LuaRoot = LuaRoot}
end

-- Every frame, with the game time in seconds.
function LuaRoot.Update(time)
    Routines.Update(time)
end
