-- What a player meets after a battle. This device has counted his deeds itself; what they bring is the lobby server's
-- business.
local BattleResult = {}

local LuaNetwork = require("LuaNetwork")
local RankSteps = require("RankSteps")
local Routines = require("Routines")
local Screen = require("Screen")
local TiedBoxes = require("TiedBoxes")
local Toast = require("Toast")
local TextId = require("Rows").TextId
local Data = Game.Lua.LuaDataUtil
local Report = Game.UI.BattleReport
local Tables = Game.Table.TableManager
local TextHelper = Game.TextHelper
local UIManager = Game.UI.UIManager
local UITools = Game.UI.UITools

local PANEL, POP_COVER, POP_HIDE = "BattleResultPanel", 3, 4
local LOOK_AROUND = 3 -- seconds, for the end itself
local MOMENT = 0.2    -- in which whoever leaves is gone
local REST = 0.5      -- of its button, which lies where the thumb strikes
local COUNTING = 0.33 -- for each deed
local ROWS, ROW_HEIGHT = 5, 64
local CROWNS = {"crown_1", "crown_silver", "crown_copper"}

-- Which deeds show: those that went best, measured by what a good battle brings.
local deeds = {
    {count = "EliminateTribeNum", good = 3, text = TextId.DEED_TRIBES, icon = "Skull"},
    {count = "EliminateMerNum", good = 20, text = TextId.DEED_FOES, icon = "Crossed"},
    {count = "MaxMerNum", good = 12, text = TextId.DEED_BAND, icon = "People"},
    {count = "SaveOtherCount", good = 2, text = TextId.DEED_HELP, icon = "Flame", isRare = true},
    {count = "AltarCount", good = 3, text = TextId.DEED_ALTARS, icon = "Horn"},
    {count = "CampsiteCount", good = 5, text = TextId.DEED_CAMPS, icon = "Fire"},
    {count = "DodgeCount", good = 30, text = TextId.DEED_ROLLS, icon = "Roll"},
}
local SHELLS = {text = TextId.DEED_SHELLS, icon = "Shell"} -- first of all where one fights for them

local function Find(path)
    return UITools.FindSubPathObj(PANEL, path)
end

local function SetText(path, text)
    Find(path):GetComponent("UILabel"):SetText(text)
end

local function BestDeeds()
    local best = {}
    for i, deed in ipairs(deeds) do
        local number = Report[deed.count]()
        if number > 0 or not deed.isRare then -- who has no mates raises none
            best[#best + 1] = {deed = deed, number = number, worth = number / deed.good, place = i}
        end
    end
    table.sort(best, function(a, b)
        if a.worth ~= b.worth then return a.worth > b.worth end
        return a.place < b.place
    end)
    if Report.Shells() >= 0 then table.insert(best, 1, {deed = SHELLS, number = Report.Shells()}) end
    return best
end

-- Their numbers count up, one after the other.
local function CountDeeds(best)
    local labels = {}
    for i = 1, 4 do labels[i] = Find("Box/Deeds/Deed" .. i .. "/Number"):GetComponent("UILabel") end
    for i, label in ipairs(labels) do
        local start, part = Routines.Now(), 0
        while part < 1 do
            Routines.Wait()
            if IsNil(label) then return end
            part = math.min((Routines.Now() - start) / COUNTING, 1)
            label:SetText(tostring(math.floor(best[i].number * part + 0.5)))
        end
    end
end

local function ShowDeeds(best)
    for i = 1, 4 do
        local tile = "Box/Deeds/Deed" .. i
        SetText(tile .. "/Number", "0")
        SetText(tile .. "/Text", TextHelper.GetStrDicByID(best[i].deed.text))
        Find(tile .. "/Icon"):GetComponent("UISprite").SpriteName = best[i].deed.icon
    end
    Routines.StartInBattle(CountDeeds, best)
end

-- The last row tells of those for whom there is no place. The box is as high as its rows need.
local function ShowBeaten(names, rows)
    local HEIGHT, FIRST, BOXES = 672, 96, 12
    local spare = math.max(rows - #names, 0) * ROW_HEIGHT
    local top = FIRST - (ROWS - rows) * ROW_HEIGHT - (rows < ROWS and BOXES or 0)
    Find("Box"):GetComponent("UISprite").Height = HEIGHT - spare
    Find("Box/Deeds").LocalPosition = Vector3(0, -spare / 2, 0)
    Find("Box/Back").LocalPosition = Vector3(0, (spare - HEIGHT) / 2 + 68, 0)
    Find("Box/Deeds/Beaten").LocalPosition = Vector3(0, top + 46, 0)
    SetText("Box/Deeds/Beaten", TextHelper.GetStrDicByID(#names > 0 and TextId.TRIBES_BEATEN or TextId.NO_TRIBE_BEATEN))
    for i = 1, ROWS do
        local row = "Box/Deeds/Row" .. i
        Find(row).LocalPosition = Vector3(0, top - (i - 1) * ROW_HEIGHT, 0)
        Find(row):SetActive(i <= math.min(#names, rows))
        if i == rows and #names > rows then
            SetText(row .. "/Name", TextHelper.GetStrDicByID(TextId.AND_MORE, #names - rows + 1))
        elseif i <= #names then
            SetText(row .. "/Name", names[i])
        end
    end
end

local function Signed(number)
    return (number > 0 and "+" or "") .. number
end

-- The rank's bar shows in gold what is new.
local function ShowGains(settlement)
    local own = settlement.PlayerSettlementDataList[1]
    local gains = "Box/Deeds/Gains/"
    local rank, old = RankSteps.At(own.Score), RankSteps.At(own.Score - own.AddScore)
    Find(gains .. "Shield"):GetComponent("UISprite").SpriteName = rank.Icon
    local name, news = TextHelper.GetStrDicByID(rank.NameDic), rank.Id > old.Id and TextId.RANK_RISE or TextId.RANK_FALL
    SetText(gains .. "Rank", rank.Id == old.Id and name or TextHelper.GetStrDicByID(news, name))
    Find(gains .. "Rank"):GetComponent("UILabel"):SetColor(rank.Id > old.Id and Screen.GOLD or Screen.PLAIN)
    SetText(gains .. "Score", Signed(own.AddScore))
    Find(gains .. "New"):GetComponent("UIProgressBar").Value = RankSteps.Part(rank, own.Score)
    Find(gains .. "Old"):GetComponent("UIProgressBar").Value =
        RankSteps.Part(rank, math.min(own.Score, own.Score - own.AddScore))
    SetText(gains .. "Gold", Signed(own.AddGold))
    SetText(gains .. "Exp", Signed(settlement.AddExp))
end

-- A bar towards the next level, with what is new in gold, and what a new level opens.
local function ShowLevel(settlement)
    local gains, old, level = "Box/Deeds/Gains/", settlement.OldLevel, settlement.CurLevel
    local row = Tables.GetUserExpByID(level, 0)
    local needed = row and row.LvUpNeedExp or 0
    local function Part(exp) return needed > 0 and math.min(exp / needed, 1) or 1 end
    SetText(gains .. "Level", TextHelper.GetStrDicByID(level > old and TextId.LEVEL_RISE or TextId.LEVEL, level))
    Find(gains .. "Level"):GetComponent("UILabel"):SetColor(level > old and Screen.GOLD or Screen.PLAIN)
    Find(gains .. "NewExp"):GetComponent("UIProgressBar").Value = Part(settlement.CurExp)
    Find(gains .. "OldExp"):GetComponent("UIProgressBar").Value = level > old and 0 or Part(settlement.OldExp)
    local opened = {}
    for _, boxes in Tables.GetTimeBox():Each() do
        if boxes[0].MinLv > old and boxes[0].MinLv <= level then
            opened[#opened + 1] = TextHelper.GetStrDicByID(boxes[0].DesDic)
        end
    end
    Find("Head/Opened"):SetActive(#opened > 0)
    SetText("Head/Opened/Text", TextHelper.GetStrDicByID(TextId.LEVEL_OPENS, Screen.Join(opened)))
end

local SUPPLY_BOX = require("Rows").ItemId.SUPPLY_BOX
local boxCount -- of these he had before the battle

LuaRoot.AddListener("MainUIPanel_AllUserReady", function() boxCount = Data.GetBackpackItemCountByID(SUPPLY_BOX) end)

local function ShowBoxes(result)
    local boxes, tied = {}, TiedBoxes.News()
    if tied then boxes[1] = {icon = tied.row.BoxIcon, name = tied.row.DesDic} end
    if boxCount and Data.GetBackpackItemCountByID(SUPPLY_BOX) > boxCount then
        local box = Tables.GetItemByID(SUPPLY_BOX, 0)
        boxes[#boxes + 1] = {icon = box.Icon, name = box.NameTxtId}
    end
    local names = {}
    for i, box in ipairs(boxes) do names[i] = TextHelper.GetStrDicByID(box.name) end
    result:Show("Deeds/Gains/Boxes", #boxes > 0 or tied == false)
    result:Picture("Deeds/Gains/Boxes/Icon", boxes[1] and boxes[1].icon or "BoxBasket")
    result:Text("Deeds/Gains/Boxes/Text", #boxes > 0 and TextHelper.GetStrDicByID(TextId.BOXES_BROUGHT, Screen.Join(names))
        or TextHelper.GetStrDicByID(TextId.NO_ROOM_FOR_BOX))
end

local strangers = {} -- their rows, by guid

-- Who fought beside the player, and what they are worth to him.
local function ShowMates(box, mates)
    strangers = {}
    box:Show("Mates", #mates > 0)
    Find("Box/Deeds/Beaten"):SetActive(#mates == 0)
    box:Part("Mates"):Fill("Rows", mates, function(row, mate)
        row:Text("Name", mate.UserName or "")
        row:Text("Number", mate.EliminateTribeNum)
        Data.ReplacePlayerIcon(row:Widget("Head", "UISprite"), mate.IconType, mate.IconId, mate.SocialIconUrl or "",
            mate.IconBgId, true)
        row:Show("Befriend", not mate.IsMyFriend)
        row:Colour("Befriend/Icon", "ffffff")
        row:OnClick("Befriend", function()
            row:Show("Befriend", false)
            require("Friends").Add(mate.UserGuid)
        end)
        strangers[mate.UserGuid] = not mate.IsMyFriend and row or nil
        row:OnClick("Like", function()
            row:Colour("Like/Heart", "ffd070")
            row:OnClick("Like", function() end) -- once
            LuaNetwork.Tell("LuaMsg_Client2Lobby_RequestLikeTeammate", {Guid = mate.UserGuid})
        end)
    end)
end

LuaNetwork.Listen("LuaMsg_Lobby2Client_ResponseLikeTeammate", function(message)
    Toast.Say(TextId.LIKES_YOU, message.Name or "")
    local row = not message.IsMyFriend and strangers[message.Guid]
    if row and not IsNil(row.node) then row:Colour("Befriend/Icon", "ffd070") end
end)

-- As it was settled: who leaves before his end has no place in the battle yet. Among waves of tribes it matters how many
-- of them one has held out against: all is as good as the first place.
local function Place(settlement)
    local rank, waves = settlement and settlement.Rank or Report.Rank(), Report.WaveCount()
    if waves > 0 then
        local overcome = settlement and waves + 1 - rank or Report.WavesOvercome()
        return TextHelper.GetStrDicByID(TextId.WAVES_OVERCOME, overcome, waves), overcome == waves and 1 or nil
    end
    return TextHelper.GetStrDicByID(TextId.PLACE, rank), rank
end

-- The first place shines over its fire. All others read in calm colours on a ground of their own.
local function ShowPlace(text, rank)
    local isFirst, crown = rank == 1, CROWNS[rank or 0]
    SetText("Head/Words/Place", text)
    local label = Find("Head/Words/Place"):GetComponent("UILabel")
    label:SetColor(Game.Utils.GetColorForHex(isFirst and "ffd070" or "f3ead2"))
    Find("Head/Ground"):SetActive(not isFirst)
    Find("Head/Crown"):SetActive(crown ~= nil)
    if rank == nil then Find("Head/Ground"):GetComponent("UISprite").Width = 552 end -- of waves it takes more words
    if crown then
        Find("Head/Crown"):GetComponent("UISprite").SpriteName = crown
    else
        Find("Head/Ground"):GetComponent("UISprite").Height = 192
        Find("Head/Words").LocalPosition = Vector3(0, 12, 0)
    end
end

-- What the battle still tells would open its layer over this. Nobody watches his team any more.
local function KeepBattleAway(box)
    Routines.StartInBattle(function()
        while not IsNil(box.node) and box.node.IsActive do
            UIManager.CloseUI("Prefab/BattlePop/EliminateLookPanel", POP_COVER)
            UIManager.CloseBattleBaseAndTipUI()
            Routines.Wait()
        end
    end)
end

local function Prepare(box)
    KeepBattleAway(box)
    box:Listen("TiedBoxesChanged", function() ShowBoxes(box) end)
    box:OnClick("Back", function() Game.Procedure.GameProcedure.ChangeToLobbyScene() end)
    box:Enable("Back", false)
    Routines.StartInBattle(function()
        Routines.Wait(REST)
        if not IsNil(box.node) then box:Enable("Back", true) end
    end)
end

-- Without a lobby server there is no settlement.
function BattleResult.Show(settlement)
    local place, rank = Place(settlement)
    require("BattleCounts").End(rank)
    local tribes, teams, seconds = Report.TribeCount(), Report.TeamCount(), Report.Seconds()
    local best, names = BestDeeds(), {}
    for _, name in Report.Beaten():Each() do
        names[#names + 1] = name
    end
    local function Fill(isOpen)
        if not isOpen then
            return Game.Procedure.GameProcedure.ChangeToLobbyScene()
        end
        local box = Screen.Panel(PANEL, Find("Box"))
        if not box.isNew then return end -- a settlement may come again, while its numbers count up
        Prepare(box)
        ShowPlace(place, rank)
        SetText("Head/Words/Valley", TextHelper.GetStrDicByID(teams > 0 and TextId.VALLEY_OF_TEAMS or TextId.VALLEY,
            teams > 0 and teams or tribes, TextHelper.GetFromatTimeMMSS(seconds)))
        ShowDeeds(best)
        Find("Box/Deeds/Gains"):SetActive(settlement ~= nil)
        if settlement then
            ShowGains(settlement)
            ShowLevel(settlement)
            ShowBoxes(box)
            box.ask = TiedBoxes.Ask
            TiedBoxes.Ask()
        end
        local mates = settlement and {select(2, unpack(settlement.PlayerSettlementDataList))} or {}
        ShowMates(box, mates)
        if #mates > 0 then
            ShowBeaten({}, 0)
        else
            ShowBeaten(names, settlement and ROWS - 3 or ROWS)
        end
    end
    Routines.StartInBattle(function()
        Routines.Wait(settlement and MOMENT or LOOK_AROUND) -- a settlement takes as long to come
        if Game.Scene.SceneManager.Instance():IsOnBattleScene() then -- else he has left
            UIManager.ShowUI("Prefab/BattlePop/" .. PANEL, POP_HIDE, Fill)
        end
    end)
end

return BattleResult
