-- People as flat figures (UI/Prefab/Common/Figure), in the clothes that the server tells of.
local Figures = {}

local ItemShowId = require("Rows").ItemShowId
local Tables = Game.Table.TableManager

-- The skins are those that he wears; the tribe, if it is known, is that of who wears none.
function Figures.Dress(view, path, skinIds, tribeId)
    local dress = table.concat(skinIds, " ") .. "/" .. (tribeId or "")
    local figure = view:Widget(path, "SpineChangeSkin")
    if view.dress == dress then return end
    view.dress = dress
    figure:Reset()
    if tribeId then figure:GetInfo(ItemShowId.FIRST_TRIBE_CLOTHES + tribeId - 1) end
    for _, id in ipairs(skinIds) do
        local skin = Tables.GetTribeSkinByID(id, 0)
        if skin then figure:GetInfo(skin.DataID) end
    end
    figure:DoTweenAlphe()
end

function Figures.Wave(view, path, isWaving)
    view:Widget(path, "AnimationPlayer"):CrossFade(isWaving and "Wave" or "Stand")
end

return Figures
