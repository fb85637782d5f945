-- What there is to do: missions, the awards for being active, today's gift, and the deeds of a lifetime.
local Missions = {}

local Asking = require("Asking")
local Awards = require("Awards")
local Routines = require("Routines")
local Screen = require("Screen")
local TextId = require("Rows").TextId
local Data = Game.Lua.LuaDataUtil
local Tables = Game.Table.TableManager

local AWARD_X, AWARD_Y = 132, 24           -- in a mission's row, above a second one
local ICON_X, ICON_Y = -318, 14            -- likewise, above the word below it
local COMPLETE, GOT = 3, 4                 -- states of a mission
local DAILY = 3                            -- a kind of them
local AWARD_GOT, AWARD_OPEN = 1, 2         -- states of an award for being active
local DEED_OPEN, DEED_DONE = 2, 3          -- states of a deed and of its stars' bonus

local function ShowProgress(row, progress, target)
    row:Bar("Bar", math.min(progress / math.max(target, 1), 1))
    row:Say("Progress", TextId.PROGRESS, math.min(progress, target), target)
end

-- Which of them count for today's awards.
local function ShowToday(row, isToday)
    row:Show("Today", isToday)
    row:Find("Icon").LocalPosition = Vector3(ICON_X, isToday and ICON_Y or 0, 0)
end

local function ShowMissions(screen)
    local missions = Screen.List(Data.GetMissions())
    screen:Show("Empty", #missions == 0)
    screen:Fill("List/Rows", missions, function(row, mission)
        local awards = Screen.List(mission.MissionAwards)
        row:Picture("Icon", mission.IconType)
        ShowToday(row, mission.Type == DAILY)
        row:Text("Text", Screen.Told(mission.Text, mission.Target))
        ShowProgress(row, mission.Progress, mission.Target)
        for i = 1, 2 do
            Awards.Show(row, "Award" .. i, awards[i] and awards[i].ItemId, awards[i] and awards[i].ItemCount)
        end
        row:Find("Award1").LocalPosition = Vector3(AWARD_X, #awards > 1 and AWARD_Y or 0, 0)
        row:Show("Take", mission.State == COMPLETE)
        row:Show("Done", mission.State == GOT)
        row:Show("Replace", mission.State < COMPLETE and mission.Type == DAILY and Data.CanRefresh())
        row:OnAsk("Take", "ResponseGetMissionAward", function() Data.SendMsgGetMissionAward(mission.Id) end)
        row:OnAsk("Replace", "ResponseRefeshDailyMission", function() Data.SendMsgRefreshMission(mission.Id) end)
    end)
end

local function ShowDeeds(screen)
    screen:Show("Empty", false)
    screen:Fill("List/Rows", Screen.List(Data.GetAchievements()), function(row, deed)
        row:Picture("Icon", deed.IconType)
        ShowToday(row, false)
        row:Text("Text", Screen.Told(deed.Title) .. "\n" .. Screen.Told(deed.Text, deed.Target))
        ShowProgress(row, deed.Progress, deed.Target)
        Awards.Show(row, "Award1")
        Awards.Show(row, "Award2")
        row:Show("Take", deed.State == DEED_OPEN)
        row:Show("Done", deed.State == DEED_DONE)
        row:Show("Replace", false)
        row:OnAsk("Take", "ResponseGetAchivementAward", function() Data.SendMsgGetAchievementAward(deed.Id) end)
    end)
end

-- The steps of what the player collects: a heading and its awards.
local function AddActivity(steps, heading, points, awards)
    steps[#steps + 1] = {heading = heading, total = points}
    for _, award in ipairs(Screen.List(awards)) do
        local row = Tables.GetActicityAwardConfigByID(award.Id, 0)
        if row then
            steps[#steps + 1] = {Id = award.Id, need = row.TargetActivity, item = row.ItemId, count = row.ItemCount,
                isOpen = award.State == AWARD_OPEN, isDone = award.State == AWARD_GOT,
                answer = "ResponseGetActivityAward", Take = function() Data.SendMsgGetActivityAward(award.Id) end}
        end
    end
end

-- Today's, which can be taken, and beside it those of the next days that he comes.
local function AddGifts(steps)
    local gifts, today = {}
    for id in Tables.GetLoginAward():Each() do
        gifts[#gifts + 1] = Tables.GetLoginAwardByID(id, 0)
        today = id == Data.GetCurrentLoginAwardId() and #gifts or today
    end
    if not today then return end
    local isTaken = Data.GetCurrentLoginAwardState() ~= 0
    steps[#steps + 1] = {Id = gifts[today].Id, heading = TextId.DAILY_GIFT, isOpen = not isTaken, isDone = isTaken,
        answer = "ResponseGetLoginAward", Take = Data.SendMsgGetLoginAward}
    local row = {}
    for i = 1, #gifts do row[i] = gifts[(today + i - 2) % #gifts + 1] end
    steps[#steps + 1] = {gifts = row}
end

local function AddStars(steps)
    steps[#steps + 1] = {heading = TextId.STARS, total = Data.GetCurrentStars()}
    for _, bonus in ipairs(Screen.List(Data.GetStarBonusInfos())) do
        local row = Tables.GetStarBonusByID(bonus.Id, 0)
        for i = 0, row and row:GetBonusCount() - 1 or -1 do
            if row:GetBonusbyIndex(i) > 0 then
                steps[#steps + 1] = {Id = bonus.Id, need = i == 0 and row.StarNum, item = row:GetBonusbyIndex(i),
                    count = row:GetBonusNumbyIndex(i), isOpen = i == 0 and bonus.State == DEED_OPEN,
                    isDone = bonus.State == DEED_DONE, answer = "ResponseGetStarBonus",
                    Take = function() Data.SendMsgGetStarBonus(bonus.Id) end}
            end
        end
    end
end

local function ShowSteps(screen, steps)
    screen:Fill("Steps/Rows", steps, function(row, step)
        row:Show("Heading", step.heading ~= nil)
        row:Show("Total", step.total ~= nil)
        row:Show("Step", step.item ~= nil)
        row:Show("Gifts", step.gifts ~= nil)
        row:Show("Take", step.isOpen or false)
        row:Show("Done", step.isDone or false)
        if step.heading then row:Say("Heading", step.heading) end
        if step.total then row:Text("Total", step.total) end
        if step.item then
            row:Text("Step/Need", step.need or "")
            Awards.Show(row, "Step/Award", step.item, step.count)
        end
        row:Fill("Gifts", step.gifts or {}, function(cell, gift, i)
            cell:Show("Today", i == 1)
            cell:Picture("Icon", Tables.GetItemByID(gift.ItemId, 0).Icon)
            cell:Text("Count", gift.ItemCount)
            cell:TellItem("", gift.ItemId)
        end)
        if step.Take then row:OnAsk("Take", step.answer, step.Take) end
    end)
end

local pages = {
    Missions = function(screen)
        local steps = {}
        AddActivity(steps, TextId.TODAY, Data.GetCurrentDailyActivity(), Data.GetDailyActivityAwards())
        AddActivity(steps, TextId.THIS_WEEK, Data.GetCurrentWeeklyActivity(), Data.GetWeeklyActivityAwards())
        AddGifts(steps)
        ShowMissions(screen)
        ShowSteps(screen, steps)
    end,
    Deeds = function(screen)
        local steps = {}
        AddStars(steps)
        ShowDeeds(screen)
        ShowSteps(screen, steps)
    end,
}

-- All that can be taken now, on both pages.
local function Open()
    local open, steps = {}, {}
    local function Add(entry, answer, Take) open[#open + 1] = {key = answer .. entry.Id, answer = answer, Take = Take} end
    for _, mission in ipairs(Screen.List(Data.GetMissions())) do
        if mission.State == COMPLETE then
            Add(mission, "ResponseGetMissionAward", function() Data.SendMsgGetMissionAward(mission.Id) end)
        end
    end
    for _, deed in ipairs(Screen.List(Data.GetAchievements())) do
        if deed.State == DEED_OPEN then
            Add(deed, "ResponseGetAchivementAward", function() Data.SendMsgGetAchievementAward(deed.Id) end)
        end
    end
    AddActivity(steps, TextId.TODAY, Data.GetCurrentDailyActivity(), Data.GetDailyActivityAwards())
    AddActivity(steps, TextId.THIS_WEEK, Data.GetCurrentWeeklyActivity(), Data.GetWeeklyActivityAwards())
    AddGifts(steps)
    AddStars(steps)
    for _, step in ipairs(steps) do
        if step.isOpen then Add(step, step.answer, step.Take) end
    end
    return open
end

-- One after the other, also what opens meanwhile; what the server refuses only once.
local function TakeAll(screen)
    local tried = {}
    local function Next()
        for _, award in ipairs(Open()) do
            if not tried[award.key] then return award end
        end
    end
    for award in Next do
        tried[award.key] = true
        Asking.Send(screen, "TakeAll", award.answer, award.Take)
        while Asking.IsWaiting() do Routines.Wait() end
    end
end

function Missions.Open()
    Screen.Open("MissionsScreen", nil, function(screen)
        screen:Tabs({"Missions", "Deeds"}, function(name) pages[name](screen) end)
        Asking.Add(screen, "TakeAll")
        screen:Show("TakeAll", #Open() > 1)
        screen:OnClick("TakeAll", function() Routines.Start(TakeAll, screen) end)
    end, "MissionPanel_UpdateMissions", "MissionPanel_RefreshDailyMissionResult", "MissionPanel_UpdateAchievementInfo",
        "MissionPanel_UpdateAchievementStarBonus", "LoginAwardMessageBoxPanel_SetGetAwardResult")
end

local function Count(list, isOpen)
    local count = 0
    for _, entry in list:Each() do
        count = count + (isOpen(entry) and 1 or 0)
    end
    return count
end

-- All that can be taken.
function Missions.Waiting()
    local function IsOpenAward(award) return award.State == AWARD_OPEN end
    local function IsOpenDeed(deed) return deed.State == DEED_OPEN end
    local hasGift = Data.GetCurrentLoginAwardId() > 0 and Data.GetCurrentLoginAwardState() == 0
    return Count(Data.GetMissions(), function(mission) return mission.State == COMPLETE end)
        + Count(Data.GetDailyActivityAwards(), IsOpenAward) + Count(Data.GetWeeklyActivityAwards(), IsOpenAward)
        + Count(Data.GetAchievements(), IsOpenDeed) + Count(Data.GetStarBonusInfos(), IsOpenDeed)
        + (hasGift and 1 or 0)
end

return Missions
