-- Who is how good, what ranks there are, and how the player did last season.
local Ranks = {WORKS_ALONE = true} -- which ranks there are can be read without a server

local Awards = require("Awards")
local LuaNetwork = require("LuaNetwork")
local RankSteps = require("RankSteps")
local Screen = require("Screen")
local TextId = require("Rows").TextId
local Data = Game.Lua.LuaDataUtil
local Tables = Game.Table.TableManager

local BY_SCORE = 0
local RISEN, FALLEN = "9fdc6a", "ff7058"
local kinds = {Everybody = 0, Friends = 1} -- RankPlayerType, by page

local lists = {} -- answers of the server, by page
local asked = {} -- the pages whose answers are on their way. These come in order, and don't say whose they are

local function ShowMine(screen, list)
    local score = Data.GetPlayerScore()
    local rank = RankSteps.At(score)
    local next = rank.HighSection > 0 and rank.HighSection + 1
    screen:Picture("Mine/Shield", rank.Icon)
    screen:Say("Mine/Rank", rank.NameDic)
    screen:Bar("Mine/Bar", RankSteps.Part(rank, score))
    screen:Say("Mine/Next", next and TextId.TO_NEXT_RANK or TextId.HIGHEST_RANK, next and next - score)
    screen:Say("Mine/Score", TextId.RANK_POINTS, score)
    local mine = list and list.MyRankInfo
    local hasPlace = mine and mine.Rank > 0
    screen:Show("Mine/Place", Screen.IsOnline)
    screen:Show("Mine/Of", hasPlace or false)
    screen:Show("Mine/Gifts", false)
    screen:Show("Mine/Bar", true)
    screen:Show("Mine/Next", true)
    screen:Say("Mine/Place", hasPlace and TextId.RANK_PLACE or TextId.NO_PLACE, hasPlace and mine.Rank)
    screen:Say("Mine/Of", TextId.OF_ALL, list and list.RankPlayerNum or 0)
end

local function ShowPeople(screen, people)
    screen:Fill("List/Rows", people, function(row, person)
        row:Show("Chosen", person.IsMyself)
        row:Text("Place", person.Rank)
        row:Text("Change", person.RankChange ~= 0 and ("%+d"):format(person.RankChange) or "")
        row:Colour("Change", person.RankChange > 0 and RISEN or FALLEN)
        row:Show("Head", true)
        Data.ReplacePlayerIcon(row:Widget("Head", "UISprite"), person.IconType, person.IconId,
            person.SocialIconUrl or "", person.IconBgId, true)
        row:Text("Name", person.Name or "")
        row:Picture("Shield", RankSteps.At(person.Score).Icon)
        row:Say("Score", TextId.RANK_POINTS, person.Score)
        row:OnClick("", function() require("Profile").Open(person.Guid) end)
    end)
end

-- What one of them, first the player's own, brings at a season's end.
local function ShowGifts(screen, rank)
    screen:Picture("Mine/Shield", rank.Icon)
    screen:Say("Mine/Rank", rank.NameDic)
    screen:Show("Mine/Place", false)
    screen:Show("Mine/Of", false)
    screen:Show("Mine/Gifts", Screen.IsOnline)
    local isMine = rank.Id == RankSteps.At(Data.GetPlayerScore()).Id
    screen:Show("Mine/Bar", isMine)
    screen:Show("Mine/Next", isMine)
    if not Screen.IsOnline then return end
    screen:Say("Mine/Score", TextId.SEASON_BRINGS)
    local gifts = {}
    for i = 0, rank:GetRewardCount() - 1 do
        local item = Tables.GetItemByID(rank:GetRewardbyIndex(i), 0)
        -- One frame is enough: who has it gets no other.
        if item and Data.GetBackpackItemCountByID(item.Id) < item.MaxSumCount then gifts[#gifts + 1] = i end
    end
    screen:Fill("Mine/Gifts", gifts, function(gift, i)
        Awards.Show(gift, "", rank:GetRewardbyIndex(i), rank:GetRewardNumbyIndex(i))
    end)
end

local function ShowRanks(screen, shown)
    local ranks = {}
    shown = shown or RankSteps.At(Data.GetPlayerScore())
    ShowGifts(screen, shown)
    for id in Tables.GetRank():Each() do
        table.insert(ranks, 1, Tables.GetRankByID(id, 0))
    end
    screen:Fill("List/Rows", ranks, function(row, rank)
        row:Show("Chosen", rank.Id == shown.Id)
        row:Text("Place", "")
        row:Text("Change", "")
        row:Show("Head", false)
        row:Say("Name", rank.NameDic)
        row:Picture("Shield", rank.Icon)
        row:Say("Score", TextId.FROM_POINTS, rank.LowSection)
        row:OnClick("", function() ShowRanks(screen, rank) end)
    end)
end

local function ShowPage(screen, name)
    ShowMine(screen, lists[name] or lists.Everybody)
    if not kinds[name] then
        return ShowRanks(screen)
    end
    ShowPeople(screen, lists[name] and lists[name].RankList or {})
end

local function Ask()
    for page, kind in pairs(Screen.IsOnline and kinds or {}) do
        asked[#asked + 1] = page
        LuaNetwork.Send("LuaMsg_Client2Lobby_RequestRankList", {RankType = BY_SCORE, RankPlayerType = kind})
    end
end

LuaNetwork.Listen("LuaMsg_Lobby2Client_ResponseRankList", function(message)
    local page = table.remove(asked, 1)
    if not page then return end
    lists[page] = message
    LuaRoot.OnEventListenByEventName("RanksChanged")
end)
LuaRoot.AddListener("SignedIn", function() asked = {} end) -- those will never come

function Ranks.Open()
    Screen.Open("RanksScreen", Ask, function(screen)
        screen:Show("Tabs/Everybody", Screen.IsOnline)
        screen:Show("Tabs/Friends", Screen.IsOnline)
        screen:Tabs(Screen.IsOnline and {"Everybody", "Friends", "Ranks"} or {"Ranks"},
            function(name) ShowPage(screen, name) end)
    end, "RanksChanged")
end

return Ranks
