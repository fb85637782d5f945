-- A player as others see him: head, name, words about himself, tags and deeds. One's own can be changed.
local Profile = {}

local Asking = require("Asking")
local BattleRecords = require("BattleRecords")
local Figures = require("Figures")
local Finery = require("Finery")
local Screen = require("Screen")
local LuaNetwork = require("LuaNetwork")
local Toast = require("Toast")
local Rows = require("Rows")
local HeadId, TextId = Rows.HeadId, Rows.TextId
local Data = Game.Lua.LuaDataUtil
local Tables = Game.Table.TableManager

local TAG_COUNT = 3
local LACKING = 0.3 -- what he can't choose yet, of its strength
local NAME_REFUSED = {TextId.NEW_NAME_TAKEN, TextId.NEW_NAME_FORBIDDEN, TextId.NEW_NAME_LENGTH}

local shown             -- the guid of the player who shows
local player            -- the message about him
local tags, frames = {}, {}

local RENAMED, INTRODUCED, TAGGED = "ResponseRename", "ChangeSlefIntroductio_Response", "SetTagInfo_Response"

local function IsMe()
    return tostring(player.PlayerGuid) == Data.GetPlayerGuid() -- short ones come as numbers
end

local function Average(season, count)
    return season.PlayCount > 0 and season[count] / season.PlayCount or 0
end

-- The corners of the chart, and what a good player reaches in a battle.
local corners = {
    {count = "KillCount", good = 3}, {count = "SurviveOverlay", good = 360}, {count = "DodgeCount", good = 25},
    {count = "GetResOverlay", good = 80}, {count = "SacrificeCount", good = 3},
}

local function ShowDeeds(view)
    local season = player.AllSeasonsData[1] or {PlayCount = 0, AceCount = 0, KillCount = 0}
    local values = {}
    for i, corner in ipairs(corners) do
        values[i] = math.max(math.min(Average(season, corner.count) / corner.good, 1), 0.12)
    end
    Data.SetPlayerInfoRadarValue(view:Find("Chart"), unpack(values))
    view:Text("Battles/Number", season.PlayCount)
    view:Text("Wins/Number", season.AceCount)
    view:Text("Beaten/Number", season.KillCount)
    view:Text("Place/Number", season.PlayCount > 0 and string.format("%.1f", Average(season, "RankOverlay")) or "–")
    view:Text("Likes/Number", player.Likes)
end

local function ShowTags(screen)
    for i = 1, TAG_COUNT do
        local words = ""
        for _, tag in ipairs(tags) do
            if tag.IsUsing and tag.TagIndex == i - 1 then
                words = Game.TextHelper.GetStrDicByID(Tables.GetNameTitleByID(tag.TagId, 0).StrId)
            end
        end
        screen:Text("Who/Tag" .. i .. "/Text", words)
        screen:Show("Who/Tag" .. i, words ~= "")
    end
end

-- The tribe that he has led most often; none before his first battle.
local function Favourite()
    local best
    for _, record in ipairs(player.UsedTribeRecord) do
        best = best and best.Count >= record.Count and best or record
    end
    return best and best.TribeId
end

-- What he has written, also while the server has yet to agree.
local function Written(answer, field, confirmed)
    local told = Asking.Underway(answer)
    return told[1] and told[#told][field] or confirmed
end

-- The name without its spare blanks, as the server keeps it. An empty one is none.
local function Rename(view, name)
    local before = Written(RENAMED, "NewName", Data.GetUserAccountDataNickName())
    local kept = name:gsub(" +", " "):match("^ ?(.-) ?$")
    if kept == "" or kept == before then return before end
    Asking.Choose(view, "Rename", RENAMED, function()
        return LuaNetwork.Tell("LuaMsg_Client2Lobby_RequestRename", {NewName = kept})
    end)
    return kept
end

local function Introduce(view, words)
    Asking.Choose(view, "Introduce", INTRODUCED, function()
        return LuaNetwork.Tell("LuaMsg_Client2Lobby_ChangeSlefIntroduction_Request", {ChangeIntro = words})
    end)
    return words
end

local function ShowWho(screen)
    local view = screen:Part("Who")
    view:Say("Level", TextId.LEVEL, player.Lv)
    local step = Tables.GetUserExpByID(player.Lv, 0)
    view:Bar("Exp", step and step.LvUpNeedExp > 0 and math.min(player.Exp / step.LvUpNeedExp, 1) or 1)
    Data.ReplacePlayerIcon(view:Widget("Head", "UISprite"), player.IconType, player.IconId,
        player.SocialIconUrl or "", player.IconBgId, true)
    Figures.Dress(view, "Figure", player.TribeSkinIds, Favourite())
    view:Show("Name", not IsMe())
    view:Show("Rename", IsMe())
    view:Show("Words", not IsMe())
    view:Show("Introduce", IsMe())
    view:Text("Name", player.PlayerName)
    local words = player.SelfIntroduction or ""
    view:Text("Words", words ~= "" and words or Game.TextHelper.GetStrDicByID(TextId.NO_WORDS))
    view:Widget("Introduce", "UIInput").m_DefaultText = Game.TextHelper.GetStrDicByID(TextId.NO_WORDS)
    if IsMe() then
        view:Edit("Rename", Written(RENAMED, "NewName", player.PlayerName), Rename)
        view:Edit("Introduce", Written(INTRODUCED, "ChangeIntro", words), Introduce)
    end
    ShowTags(screen)
end

-- What he lacks is pale, and a touch tells what brings it.
local function Offer(cell, entry, answer, choose)
    cell:Widget("", "UISprite").Alpha = entry.isOwned and 1 or LACKING
    if entry.isOwned then
        cell:OnChoose("", answer, choose)
    else
        cell:OnClick("", function() Finery.TellSource(entry) end)
    end
end

local function ShowHeads(screen)
    local heads = Finery.All(Finery.HEAD)
    table.insert(heads, 1, {id = Data.IsMalePlayer() and HeadId.BOY or HeadId.GIRL, isOwned = true})
    screen:Fill("Choices/Heads", heads, function(cell, head)
        cell:Show("Chosen", player.IconId == head.id)
        Data.ReplacePlayerIcon(cell:Widget("Head", "UISprite"), 1, head.id, "", -1, true)
        Offer(cell, head, "ResponseUpdateSocialIcon", function() Data.SendMsgSetPlayerIcon(head.id) end)
    end)
end

local function ShowFrames(screen)
    local all = Finery.All(Finery.FRAME)
    for _, frame in ipairs(frames) do
        if Tables.GetIconFrameByID(frame.IconFrameId, 0).Default then
            table.insert(all, 1, {id = frame.IconFrameId, isOwned = true})
        end
    end
    screen:Fill("Choices/Heads", all, function(cell, frame)
        cell:Show("Chosen", player.IconBgId == frame.id)
        Data.ReplacePlayerIcon(cell:Widget("Head", "UISprite"), player.IconType, player.IconId,
            player.SocialIconUrl or "", frame.id, true)
        Offer(cell, frame, "UsePlayerIconFrame_Response", function()
            LuaNetwork.Tell("LuaMsg_Client2Lobby_UsePlayerIconFrame_Request", {TargetIconFrameId = frame.id})
        end)
    end)
end

-- The tags' ids by place, once the server has heard all that he chose.
local function TagsToBe()
    local places = {}
    for _, tag in ipairs(tags) do
        if tag.IsUsing then places[tag.TagIndex] = tag.TagId end
    end
    for _, choice in ipairs(Asking.Underway(TAGGED)) do
        places[choice.TagIndex] = choice.TagId ~= 0 and choice.TagId or nil
    end
    return places
end

-- A tag takes the first free place, or the last one; a chosen one goes.
local function ToggleTag(tag)
    local places, id, place = TagsToBe(), tag.TagId, 0
    for taken, other in pairs(places) do
        if other == tag.TagId then id, place = 0, taken end
    end
    while id ~= 0 and place < TAG_COUNT - 1 and places[place] do
        place = place + 1
    end
    return LuaNetwork.Tell("LuaMsg_Client2Lobby_SetTagInfo_Request", {TagId = id, TagIndex = place})
end

local function ShowTagChoice(screen)
    local mine = {}
    for _, tag in ipairs(tags) do mine[tag.TagId] = tag end
    screen:Fill("TagChoices", Finery.All(Finery.TITLE), function(button, title)
        local tag = mine[title.id]
        title.isOwned = tag ~= nil
        button:Say("Text", Tables.GetNameTitleByID(title.id, 0).StrId)
        button:Show("Chosen", tag and tag.IsUsing or false)
        Offer(button, title, TAGGED, function() return ToggleTag(tag) end)
    end)
end

local shows = {Deeds = function(screen) ShowDeeds(screen:Part("Deeds")) end, Battles = BattleRecords.Show, Heads = ShowHeads, Frames = ShowFrames,
    Tags = ShowTagChoice}

local function Show(screen)
    screen:Show("Who", player ~= nil)
    screen:Show("Deeds", player ~= nil)
    screen:Show("Tabs", player ~= nil)
    screen:Show("Befriend", player ~= nil and not IsMe() and not player.IsMyFriend)
    screen:Show("Battles", false)
    screen:Show("Choices", false)
    screen:Show("TagChoices", false)
    if not player then return end
    screen:OnClick("Befriend", function()
        screen:Show("Befriend", false) -- once
        require("Friends").Add(player.PlayerGuid)
    end)
    ShowWho(screen)
    for _, tab in ipairs({"Heads", "Frames", "Tags"}) do
        screen:Show("Tabs/" .. tab, IsMe())
    end
    screen:Tabs(IsMe() and {"Deeds", "Battles", "Heads", "Frames", "Tags"} or {"Deeds", "Battles"}, function(tab)
        screen:Show("Deeds", tab == "Deeds")
        screen:Show("Battles", tab == "Battles")
        screen:Show("Choices", tab == "Heads" or tab == "Frames")
        screen:Show("TagChoices", tab == "Tags")
        shows[tab](screen)
    end)
end

local function AskForTags()
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetTagInfo_Request", {PlayerGuid = shown})
end

local function Ask()
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetPlayerInfo_Request", {PlayerGuid = shown})
    AskForTags()
    LuaNetwork.Send("LuaMsg_Client2Lobby_GetPlayerIconFrameList_Request")
    BattleRecords.Ask(shown)
end

-- Of another player by his guid, else one's own.
function Profile.Open(guid)
    shown = guid and tostring(guid) or Data.GetPlayerGuid()
    player, tags = nil, {}
    Screen.Open("ProfileScreen", Ask, Show, "LuaMsg_Lobby2Client_GetPlayerInfo_Response",
        "LuaMsg_Lobby2Client_GetTagInfo_Response", "LuaMsg_Lobby2Client_GetPlayerIconFrameList_Response",
        "LuaMsg_Lobby2Client_UsePlayerIconFrame_Response", "LuaMsg_Lobby2Client_ResponseRename",
        "LuaMsg_Lobby2Client_ResponseUpdateSocialIcon", "LuaMsg_Lobby2Client_ChangeSlefIntroductio_Response",
        "LuaMsg_Lobby2Client_GetPlayerBattleRecords_Response")
end

-- ---- what the server tells

LuaNetwork.Hear("GetPlayerInfo_Response", function(message) player = message end)
LuaNetwork.Hear("GetTagInfo_Response", function(message) tags = message.TagIdList end)
LuaNetwork.Hear("GetPlayerIconFrameList_Response", function(message) frames = message.PlayerIconFrameList end)

LuaNetwork.Hear(TAGGED, function(message)
    local told = message.Type == 0 and player and IsMe() and Asking.Underway(TAGGED)[1]
    for _, tag in ipairs(told and tags or {}) do
        if tag.TagId == told.TagId then
            tag.IsUsing, tag.TagIndex = true, told.TagIndex
        elseif tag.TagIndex == told.TagIndex then
            tag.IsUsing = false
        end
    end
    if message.Type ~= 0 then Screen.Sound(Screen.REFUSED) end
    AskForTags()
end)

LuaNetwork.Hear("ResponseUpdateSocialIcon", function()
    if player and IsMe() then
        player.IconType, player.IconId = Data.GetMainPlayerIconType(), Data.GetMainPlayerIconId()
    end
    require("Lobby").Refresh()
end)

LuaNetwork.Hear(INTRODUCED, function(message)
    if message.ResultCode ~= 0 then return Toast.Say(TextId.FAILED) end
    local told = Asking.Underway(INTRODUCED)[1]
    if told and player and IsMe() then player.SelfIntroduction = told.ChangeIntro end
end)

LuaNetwork.Hear("UsePlayerIconFrame_Response", function(message)
    if message.UseResult ~= 1 then return Screen.Sound(Screen.REFUSED) end
    for _, frame in ipairs(frames) do
        frame.IsUsing = frame.IconFrameId == message.IconFrameId
    end
    if player and IsMe() then player.IconBgId = message.IconFrameId end
    Game.GlobeData.UserGameData.IconBgId = message.IconFrameId
    require("Lobby").Refresh()
end)

LuaNetwork.Hear(RENAMED, function(message)
    local told = Asking.Underway(RENAMED)[1]
    if message.ResultCode ~= 0 then return Toast.Say(NAME_REFUSED[message.ResultCode] or NAME_REFUSED[2]) end
    if not told then return end -- it has come twice
    if player and IsMe() then player.PlayerName = told.NewName end
    Data.SetUseNickName(told.NewName)
    require("Lobby").Refresh()
    Toast.Say(TextId.NAME_CHANGED)
end)

return Profile
