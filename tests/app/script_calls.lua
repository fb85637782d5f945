-- Uses all that scripts can reach. `Probe` belongs to the test, and so do the lists.
local ScriptCalls = {}

local calls = require("CallList")         -- {class, name, isMethod, kinds, classes}
local properties = require("PropertyList") -- {class, name, isStatic, isWritten}
local bases = require("BaseList")         -- the base by the class; false without one
local things = {}                         -- an object of each class

-- An object, or the first of a list or map.
local function Keep(thing)
    if type(thing) ~= "userdata" then return end
    local name = Probe.ClassOf(thing)
    if not name then
        return pcall(function()
            for _, each in thing:Each() do return Keep(each) end
        end)
    end
    while name and IsNil(things[name]) do
        things[name] = thing
        name = bases[name]
    end
end

local function ClassAt(path)
    local found = _G
    for name in path:gmatch("[^.]+") do found = found[name] end
    return found
end

local WANTED = {"SkillAction_Tribe", "SkillAction_Summoned", "SkillAction_Npc", "SkillAction_Mercenary"}

-- Components of every kind, rows of every table, and all that can be read from there, the player and the battle. Tells
-- what of the battle isn't there.
function ScriptCalls.Collect()
    local Data = Game.Lua.LuaDataUtil
    for _, name in ipairs({"GetMainPlayer", "GetPlayerCombatDataContainer", "GetTribeChooseDataContainer",
                           "GetMainPlayerOwnSkillInfo", "GetMainPlayerBaseAttr", "GetBackpackItems"}) do
        Keep(Data[name]())
    end
    for _, object in pairs(Seen) do Keep(object) end
    if not things.Node then
        Keep(Probe.Node())
        for name in pairs(bases) do
            local node = Probe.Node()
            local isMade, component = pcall(node.AddComponent, node, name:match("[^.]+$"))
            if isMade then Keep(component) end
        end
        for _, call in ipairs(calls) do
            if call[1] == "Game.Table.TableManager" and call[4] == "" and call[2]:find("^Get") then
                Keep(Game.Table.TableManager[call[2]]())
            end
        end
    end
    for _ = 1, 3 do
        for _, property in ipairs(properties) do
            local class, name, isStatic = unpack(property)
            local owner = isStatic and ClassAt(class) or things[class]
            pcall(function() Keep(owner[name]) end)
        end
    end
    for _, name in ipairs(WANTED) do
        if IsNil(things["Game.Logic.Skill." .. name]) then Probe.Lose(name) end
    end
    if IsNil(things["Game.Logic.Impact.ImpactAction"]) then Probe.Lose("ImpactAction") end
end

local function Nothing() end
local HUGE = 2 ^ 31 - 1

-- By a parameter's kind: anything, truth, integer, real, text, function, list. What is missing is nil.
local rounds = {
    {},
    {a = -1, b = false, i = -1, r = -1, t = "", f = Nothing, l = {}},
    {a = HUGE, b = true, i = HUGE, r = 1e30, t = "nothing/there", f = Nothing, l = {-1}},
    {a = 0, b = true, i = 0, r = 0 / 0, t = "0", f = Nothing, l = {0}, hasObjects = true},
    {a = "1", b = false, i = 1, r = 1, t = "1", f = Nothing, l = {1}, hasObjects = true},
}

-- Every function of the class, with nothing, nil and wrong values.
function ScriptCalls.CallAll(class)
    for _, call in ipairs(calls) do
        if call[1] == class then
            local name, isMethod, kinds, classes = call[2], call[3], call[4], call[5]
            local func = rawget(ClassAt(class), name)
            for number, round in ipairs(rounds) do
                local values = {}
                for i = 1, #kinds do
                    local kind = kinds:sub(i, i)
                    values[i] = round[kind]
                    if kind == "o" and round.hasObjects then values[i] = things[classes[i]] end
                end
                Probe.Note(class .. "." .. name .. ", round " .. number)
                if isMethod then
                    pcall(func, things[class], unpack(values, 1, #kinds))
                else
                    pcall(func, unpack(values, 1, #kinds))
                end
            end
            pcall(func)
        end
    end
    Probe.Note("what follows the calls of " .. class)
end

-- Other values that a property may take: some have limits.
local function OthersThan(value)
    if type(value) == "boolean" then return {not value} end
    if type(value) == "string" then return {value .. "x", "7"} end
    if type(value) == "number" then return {value + 1, value - 1, value / 2, 0.5} end
    return {}
end

-- Each property that scripts may write holds what they write; what they only have a copy of says so. Tells those that
-- don't.
function ScriptCalls.SetAll(class)
    for _, property in ipairs(properties) do
        local name, isStatic, isWritten = property[2], property[3], property[4]
        local owner = property[1] == class and isWritten and (isStatic and ClassAt(class) or things[class])
        local isRead, before = pcall(function() return owner[name] end)
        local others = isRead and OthersThan(before) or {}
        local isKept = #others == 0
        for _, other in ipairs(others) do
            local _, text = pcall(function() owner[name] = other end)
            isKept = isKept or owner[name] == other or tostring(text):find("is a copy") ~= nil
        end
        if not isKept then Probe.Lose(class .. "." .. name) end
    end
end

return ScriptCalls
