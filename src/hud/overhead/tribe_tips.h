#pragma once

#include "event/event_records.h"
#include "event/listening.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_picture.h"
#include "ui/toolkit/widget_bounds.h"

#include <deque>
#include <map>

namespace client {

class Obj_Tribe;
class UIGrid;
class WordsRoom;

// What floats over a tribe: short texts that push each other up, a feeling, who speaks, how its camp heals
// it, and in coin battles its name, health and coins.
class TribeTips : public Component {
    CLIENT_COMPONENT(TribeTips, Component)
public:
    Ref<Node> m_BodyItemTipItem, m_EmotionItem, m_VoiceNode, m_CoinScoreItem; // copied
    Ref<Node> m_CampsiteItem;                                                 // copied for those that camp
    Ref<Node> m_HpItemRes, m_ExpItemRes;                                      // cells of the last one's rows

    void Awake() override;
    void Start() override;
    void UpdateForPlayer(WordsRoom& room);

private:
    struct BodyTip {
        Ref<Node> item;
        float age = 0, life = 0, height = 0; // it glides to that height
    };
    struct Voice {
        Ref<Node> item;
        float time = 0;
        int32_t dots = 0;
    };
    struct Campsite {
        Ref<Node> item, percent; // all of it; what shows while it heals
        Ref<UILabel> hpLabel, secondLabel;
        Ref<UISprite> percentSprite;
    };
    struct CoinScore {
        Ref<Node> item;
        int32_t room = 0;                           // companions that it can have
        std::vector<Ref<UISprite>> hp, shield, exp; // one for each of them
    };
    struct Tips {
        Ref<Node> root; // over the tribe
        std::deque<BodyTip> bodyTips;
        Ref<Node> emotion;
        int32_t emotionId = -1;
        float emotionTime = 0; // left to show
        Voice voice;
        Campsite campsite;
        CoinScore coinScore;
    };

    void Listen();
    void OnShowBodyTip(Events::BodyTip event);
    void OnShowEmotion(Events::Emotion event);
    Tips& TipsOf(const Obj_Tribe& tribe);
    void AddCoinScore(const Obj_Tribe& tribe, CoinScore& score, Node* root) const;
    static std::vector<Ref<UISprite>> FillRow(UIGrid& grid, Node* cell, int32_t count, std::string_view part);
    static void UpdateBodyTips(std::deque<BodyTip>& tips);
    void UpdateCampsite(const Obj_Tribe& tribe, Tips& tips) const;
    static void UpdateVoice(Tips& tips, bool isSpeaking);
    void UpdateCoinScore(const Obj_Tribe& tribe, CoinScore& score, WordsRoom& room);
    WidgetBounds MakeRoom(Node& name, bool isOwn); // and tells where it is then

    bool m_IsCoinMode = false;
    std::map<int32_t, Tips> m_Tips;  // by tribe
    std::vector<Vector3> m_Names;    // where those of this frame stand
    Vector3 m_OwnName{0, -10000, 0}; // nowhere yet
    Listening m_Listening;
};

} // namespace client
