/*
 * Drives the single SoundManager through frames of silent playback and reads the results off its
 * audio sources. The fixture fills the Sounds table, starts the manager and looks up the music
 * source and the effect channels. The tests then call the manager, let time pass with Run and
 * compare Playing() or Volume(). Manager and tables outlive a test, so the fixture releases and
 * empties them again at its end.
 */
#include "sound/sound_manager.h"

#include "config/running_scene.h"
#include "core/profiler_helper.h"
#include "engine/assets_fixture.h"
#include "engine/effects/effect_focus.h"
#include "engine/make_sound.h"
#include "event/async_show_center.h"
#include "event/show_actions.h"
#include "lobby/user_preference_data.h"
#include "sound/effect_sound.h"
#include "support/table_rows.h"
#include "support/tribe_fixture.h"

namespace client {

CLIENT_COMPONENT_FIELDS(RoutineHost)

namespace {

// Frames take a tenth of a second. Without a sound device the sources keep their time in silence.
class SoundManagerTest : public PackedAssetsTest {
protected:
    // The tables and the bundle are in place before Init. Ids 0 to 39 share one clip and equal
    // values, so a test that needs a difference writes its own rows.
    SoundManagerTest() {
        SetTableRows("SoundsLink", {});
        std::vector<TableCells> rows;
        for (int32_t id = 0; id < 40; ++id)
            rows.push_back(Row(id, {}));
        SetTableRows("Sounds", rows);
        AddBundle({{"Sound/Drum.ogg", MakeTone(1)}});
        m_Sound.Init();
        const Node* node = Node::FindActive("Sound");
        m_Music = node->GetComponent<AudioSource>();
        for (const Node* channel : node->Children())
            m_Channels.push_back(channel->GetComponent<AudioSource>());
        Run(6); // after the start the music rises
    }
    ~SoundManagerTest() override {
        m_Sound.Release();
        SetTableRows("Sounds", {});
        SetTableRows("SoundsLink", {});
    }

    static TableCells Row(int32_t id, const TableCells& cells) {
        TableCells row{{"Id", std::to_string(id)}, {"ResPath", "Sound/Drum"},     {"Volume", "1"},
                       {"Priority", "128"},        {"CurMaxPlayingCount", "100"}, {"MinDistance", "10"}};
        for (const auto& [column, cell] : cells)
            row[column] = cell;
        return row;
    }
    void Run(int32_t frames) {
        for (int32_t i = 0; i < frames; ++i) {
            Frames();
            m_Sound.Update();
        }
    }
    // The volumes of the effects that play, in percent, by channel.
    std::string Playing() const {
        // Silent channels leave no gap, so a number's place in the text matches its channel only
        // while all lower channels play.
        std::string text;
        for (const AudioSource* channel : m_Channels)
            text += channel->IsPlaying() ? std::to_string(std::lround(channel->m_Volume * 100)) + " " : "";
        return text;
    }
    int32_t Volume() const {
        return m_Music->IsPlaying() ? int32_t(std::lround(m_Music->m_Volume * 100)) : -1;
    }

    SoundManager& m_Sound = SoundManager::Instance();
    std::vector<AudioSource*> m_Channels;
    AudioSource* m_Music;
};

TEST_F(SoundManagerTest, WhatIsFarIsQuieter) {
    for (float distance : {0.0f, 26.3f, 49.9f, 50.0f, 500.0f})
        m_Sound.PlaySoundEffectAtPos(1, {distance, 700, 0}, {});
    // Five requests leave three numbers: from a distance of 50 on, no channel is taken at all. The
    // height of 700 doesn't count, or the first wouldn't be at 100.
    EXPECT_EQ(Playing(), "100 50 5 ");
    AudioListener::SetVolume(0);
    m_Sound.PlaySoundEffect(1);
    AudioListener::SetVolume(1);
    m_Sound.SetEnableSFX(false);
    m_Sound.PlaySoundEffect(1);
    m_Sound.SetEnableSFX(true);
    m_Sound.SetLoading(true);
    m_Sound.PlaySoundEffect(1);
    m_Sound.SetLoading(false);
    m_Sound.PlaySoundEffect(-1);
    m_Sound.PlaySoundEffect(777); // unknown ones are passed over
    EXPECT_EQ(Playing(), "100 50 5 ");
    m_Sound.StopSoundEffect(1);
    EXPECT_EQ(Playing(), "");
    EXPECT_EQ(m_Errors.Take(), "");
}

TEST_F(SoundManagerTest, ChannelsServeByPriority) {
    SetTableRows("Sounds", {Row(1, {{"CurMaxPlayingCount", "2"}, {"Priority", "10"}}),
                            Row(2, {{"Priority", "200"}}), Row(3, {{"Volume", "0.5"}})});
    for (int32_t i = 0; i < 4; ++i)
        m_Sound.PlaySoundEffect(1); // two at once
    EXPECT_EQ(Playing(), "100 100 ");
    // Two of sound 1 and thirteen of sound 2 fill the fifteen channels. A lower number is more
    // important: sound 3 has the usual 128 and so pushes out the first 200, at channel 2.
    for (int32_t i = 0; i < 13; ++i)
        m_Sound.PlaySoundEffect(2);
    m_Sound.PlaySoundEffect(3); // in place of the least important one that comes first
    EXPECT_EQ(Playing(), "100 100 50 100 100 100 100 100 100 100 100 100 100 100 100 ");
    // Channels 0 and 2 are both free now, so the choice of 2 shows that a sound prefers its former
    // channel to the first free one.
    m_Channels[0]->Stop();
    m_Channels[2]->Stop();
    m_Sound.PlaySoundEffect(3); // where it was before
    EXPECT_FALSE(m_Channels[0]->IsPlaying());
    EXPECT_TRUE(m_Channels[2]->IsPlaying());
    m_Sound.OnSceneExit();
    EXPECT_EQ(Playing(), "");
}

TEST_F(SoundManagerTest, AQuickChatReplacesTheLastOne) {
    m_Sound.PlayCommunicationSound(1);
    m_Sound.PlaySoundEffect(3, 0.3f);
    m_Sound.PlayCommunicationSound(2);
    EXPECT_EQ(Playing(), "100 30 ");
    m_Sound.PlayCommunicationSound(777);
    EXPECT_EQ(Playing(), "100 30 ");
}

TEST_F(SoundManagerTest, MusicFadesOutAndIn) {
    SetTableRows("Sounds", {Row(1, {{"IsLoop", "1"}}), Row(2, {{"IsLoop", "1"}, {"Volume", "0.8"}}),
                            Row(3, {{"IsLoop", "1"}})});
    m_Sound.PlayBGMusic(1);
    EXPECT_EQ(Volume(), 100);
    // The second argument is the fade-out time in seconds, the third the fade-in time. One second
    // is ten frames, so 100 falls by 10 a frame; half a second makes it rise by 20 a frame.
    m_Sound.PlayBGMusic(2, 1, 0.5f);
    Run(5);
    EXPECT_EQ(Volume(), 50);
    m_Sound.PlayBGMusic(2, 1, 0.5f); // is coming already
    Run(1);
    EXPECT_EQ(Volume(), 40);
    m_Sound.PlayBGMusic(3, 1, 0.5f); // instead, and nothing becomes louder
    Run(1);
    EXPECT_EQ(Volume(), 30);
    m_Sound.PlayBGMusic(2, 1, 0.5f);
    // 20, 10, 0: the music changes at silence, and only the last one asked for comes up. Then 20,
    // 40, 60, and the next step reaches 80, where sound 2's Volume of 0.8 holds it.
    Run(3);
    EXPECT_EQ(Volume(), 0);
    Run(3);
    EXPECT_EQ(Volume(), 60);
    Run(2);
    EXPECT_EQ(Volume(), 80); // its own
    m_Sound.PlayBGMusic(2);  // plays already
    EXPECT_EQ(Volume(), 80);
    m_Sound.PlayBGMusic(-1);
    EXPECT_EQ(m_Errors.Take(), "PlayBGM id < 0\n");
}

TEST_F(SoundManagerTest, MusicCanBeSwitchedOffAndOn) {
    m_Sound.PlayBGMusic(1);
    m_Sound.BGMPause();
    Run(2);
    EXPECT_EQ(Volume(), 60);
    m_Sound.BGMGoesOn(); // before it is gone: it stays on
    Run(5);
    EXPECT_EQ(Volume(), 100);
    // Switching off fades by 20 a frame, so five frames reach 0 and the source no longer plays
    // after the sixth.
    m_Sound.BGMPause();
    Run(6);
    EXPECT_EQ(Volume(), -1);
    m_Sound.PlayBGMusic(2, 1, 1);
    Run(3);
    EXPECT_EQ(Volume(), -1);
    // The music returns by 20 a frame, not by the 10 that the request's fade-in of one second
    // would give.
    m_Sound.BGMGoesOn();
    Run(2);
    EXPECT_EQ(Volume(), 40);
    EXPECT_TRUE(m_Sound.EnableBGM());
}

TEST_F(SoundManagerTest, EffectsAreHeardWhereTheyStand) {
    struct : EffectFocus {
        std::optional<Vector3> Place() const override { return Vector3{26.3f, 0, 0}; }
    } focus;
    Node* effect = Node::Create("Effect");
    effect->AddComponent<EffectSound>()->m_SoundId = 1;
    effect->SetPosition({52.6f, 0, 0});
    Run(1);
    EXPECT_EQ(Playing(), "50 ");
    // Another frame adds no second 50, since a sound starts once for each activation. A position
    // set right after the activation still counts: the distance is measured in the next frame.
    Run(1);
    effect->SetActive(false);
    effect->SetActive(true); // taken from the pool again
    effect->SetPosition({26.3f, 9, 0});
    Run(1);
    EXPECT_EQ(Playing(), "50 100 ");
}

TEST_F(SoundManagerTest, ScenesAndShowActionsNameTheirMusic) {
    SetTableRows("SceneClass", {{{"SceneID", "0"}, {"BGMusic", "5"}}, {{"SceneID", "1"}, {"BGMusic", "-1"}}});
    std::vector<TableCells> rows; // which their priorities tell
    for (int32_t id = 5; id < 9; ++id)
        rows.push_back(Row(id, {{"Priority", std::to_string(id)}}));
    SetTableRows("Sounds", rows);
    m_Sound.PlaySceneMusic(); // the lobby's
    EXPECT_EQ(Volume(), 100);
    m_Sound.PlaySceneMusic(1);
    EXPECT_EQ(Volume(), 100);
    // The change stands in for the scene's own music until the scene ends: PlaySceneMusic returns
    // to 6 after the 8, but to 5 after OnSceneExit.
    m_Sound.ChangeSceneMusic(6);
    EXPECT_EQ(m_Music->m_Priority, 6);
    m_Sound.PlayBGMusic(8);
    m_Sound.PlaySceneMusic(); // back to that
    EXPECT_EQ(m_Music->m_Priority, 6);
    m_Sound.OnSceneExit();
    m_Sound.PlaySceneMusic();
    EXPECT_EQ(m_Music->m_Priority, 5);

    auto& shows = *Singleton<AsyncShowCenter>::GetInstance();
    shows.Init();
    // Fading out takes 0.2 seconds, so one frame of 0.1 brings 100 down to 50.
    QueueShow(Show::BgMusicPlayWithId{7, 0.2f, 0});
    ProfilerHelper::StartWatch();
    shows.Update();
    Run(1);
    EXPECT_EQ(Volume(), 50);
    shows.Release();
    SetTableRows("SceneClass", {});
}

TEST_F(SoundManagerTest, ThePoolForgetsWhatWasNotPlayedForLong) {
    SoundClipPools pool;
    SetTableRows("Sounds", {Row(50, {{"IsLoop", "1"}})});
    const auto add = [&](int32_t id) { return pool.GetSoundClip(id); };
    add(50);
    std::vector<TableCells> rows;
    for (int32_t id = 0; id < 40; ++id)
        rows.push_back(Row(id, {}));
    SetTableRows("Sounds", rows);
    const SoundClipPtr held = add(0);
    const std::weak_ptr<SoundClip> first = add(1), second = add(2);
    for (int32_t id = 3; id < 15; ++id)
        add(id);
    EXPECT_EQ(pool.Count(), 16u);
    // The pool has 50, 0, 1, 2 and the twelve from 3 to 14. Asking for 1 again makes it recent, so
    // when 20 needs room, 50 loops, 0 is held and 2 has to go.
    add(1);
    add(20);
    EXPECT_EQ(pool.Count(), 16u);
    EXPECT_FALSE(first.expired());
    EXPECT_TRUE(second.expired()); // the oldest that neither goes round nor is held
    EXPECT_EQ(add(0), held);
    // An unknown id still makes the pool give up a clip: 16 become 15.
    EXPECT_EQ(add(777), nullptr);
    EXPECT_EQ(pool.Count(), 15u);
    EXPECT_EQ(m_Errors.Take(), "sound id 777 is null\n");
    pool.ForceRemoveClipByID(-1);
    pool.ForceRemoveClipByID(20);
    EXPECT_EQ(pool.Count(), 14u);
}

class TribeSoundTest : public TribeFixture {
protected:
    TribeSoundTest() { SoundManager::Instance().Init(); }
    ~TribeSoundTest() override { SoundManager::Instance().Release(); }
    TempRoots m_Roots;
};

TEST_F(TribeSoundTest, ASoundCanDifferWithTheTribe) {
    // With no sounds at all, each request ends in an error that names the id it was turned into.
    // The tribe's base id goes before the digits of the sound: 1 and 5 give 15, 1 and 123 give
    // 1123. Row 902 isn't marked IsDiffTribe and stays 7.
    SetTableRows("Sounds", {});
    SetTableRows("SoundsLink", {{{"Id", "900"}, {"SoundBaseId", "5"}, {"IsDiffTribe", "1"}},
                                {{"Id", "901"}, {"SoundBaseId", "123"}, {"IsDiffTribe", "1"}},
                                {{"Id", "902"}, {"SoundBaseId", "7"}}});
    const Obj_Tribe& tribe = MakeTribe(2, 2); // its base id is 1
    m_Errors.Take();
    for (int32_t id : {900, 901, 902})
        SoundManager::Instance().PlaySoundEffect(id, 1, tribe.ObjID());
    EXPECT_EQ(m_Errors.Take(), "sound id 15 is null\nsound id 1123 is null\nsound id 7 is null\n");
    // For an object that isn't a tribe, or for none, the request ends without a sound id and
    // without an error.
    for (int32_t nobody : {Mer(tribe, 0).ObjID(), -1})
        SoundManager::Instance().PlaySoundEffect(900, 1, nobody);
    EXPECT_EQ(m_Errors.Take(), "");
    SetTableRows("SoundsLink", {});
}

} // namespace
} // namespace client
