-- The last battles of a player, as his profile shows them.
local BattleRecords = {}

local LuaNetwork = require("LuaNetwork")
local Join = require("Screen").Join
local TextId = require("Rows").TextId
local Tables = Game.Table.TableManager
local TextHelper = Game.TextHelper

local WAVES = 5 -- a BattleType: everybody fights on the same side there, and nobody has a place
local ROOM = 30 -- for names, in letters as wide as those of English
local RISEN, FALLEN, SAME = "9fdc6a", "ff7058", "c9b18c"

local answer -- the server's, one list for each of a battle's facts, the newest battle first

function BattleRecords.Ask(guid)
    answer = nil
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetPlayerBattleRecords_Request", {PlayerGuid = guid})
end

local function List()
    local battles = {}
    for i, mode in ipairs(answer and answer.BattleRecordMode or {}) do
        local time, names = answer.BattleRecordTime[i]:match("^([^\n]*)\n?(.*)$")
        battles[#battles + 1] = {row = Tables.GetCopySceneByID(mode, 0), time = time, names = names,
            tribe = answer.BattleRecordUseTribe[i], beaten = answer.BattleRecordKillCount[i],
            place = answer.BattleRecordRank[i], change = answer.BattleRecordChangeScore[i]}
    end
    return battles
end

-- As many as there is room for, and how many more there were. Whom one has beaten twice stands there as "Oak x2".
local function Some(names, count)
    local some, told = "", 0
    for name in (names .. ", "):gmatch("(.-), ") do
        local more = told == 0 and name or Join({some, name})
        if told > 0 and TextHelper.GetStrCharNum(more) > ROOM then break end
        some, told = more, told + (tonumber(name:match(" x(%d+)$")) or 1)
    end
    return some ~= "" and count > told and some .. " +" .. count - told or some
end

function BattleRecords.Show(screen)
    local battles = List()
    screen:Show("Battles/Empty", answer ~= nil and #battles == 0)
    screen:Fill("Battles/List/Rows", battles, function(row, battle)
        local tribe = Tables.GetObjTribeBaseAttrByID(battle.tribe, 0)
        local name = TextHelper.GetStrDicByID(battle.row.BattleNameTxtId)
        row:Show("Head", tribe ~= nil)
        if tribe then row:Picture("Head", tribe.HeadIcon) end
        row:Text("Mode", battle.row.PlayerNumPerTeam > 1 and TextHelper.GetStrDicByID(TextId.IN_TEAMS, name) or name)
        row:Text("Time", battle.time)
        row:Text("Names", Some(battle.names, battle.beaten))
        row:Show("Crown", battle.place == 1 and battle.row.BattleType ~= WAVES)
        row:Say("Place", TextId.RANK_PLACE, battle.place)
        row:Show("Place", battle.row.BattleType ~= WAVES)
        row:Say("Beaten", TextId.BEATEN_COUNT, battle.beaten)
        row:Text("Change", battle.change == 0 and "0" or ("%+d"):format(battle.change))
        row:Colour("Change", battle.change < 0 and FALLEN or battle.change > 0 and RISEN or SAME)
    end)
end

LuaNetwork.Hear("GetPlayerBattleRecords_Response", function(message) answer = message end)

return BattleRecords
