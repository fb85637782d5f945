/*
 * Connects the sound and voice actions of the show layer with the managers that carry them out. A
 * sound to be played is placed at its object and heard from the listener's position. Sounds of the
 * main player's own band may come twice, once ahead of the turn and once with it, so a short list
 * of those already played ahead decides whether the second is dropped.
 */
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "core/clock.h"
#include "show/objects/band_lead.h"
#include "show/objects/on_object.h"
#include "show/objects/own_sounds.h"
#include "show/show_layer.h"
#include "show/shown_scene.h"
#include "show/voice/voice_manager.h"
#include "sound/sound_manager.h"

#include <optional>

namespace client {

namespace {

// The player hears from where he stands, and who is out from where the one stands whom he watches.
std::optional<Vector3> ListenerPos() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (ShownScene::Current().IsFocused)
        return ShownScene::Current().FollowedPos;
    const ObjBehaviour* visual =
        player ? ObjBehaviourManager::Instance().GetLogicObjBehaviour(player->ObjID()) : nullptr;
    return visual ? std::optional(visual->GetNode()->Position()) : std::nullopt;
}

// Also of an object that has just left the battle, as a stone that hit.
void PlaySound(const ObjBehaviour& behaviour, int32_t soundId) {
    if (behaviour.IsPreShow())
        return;
    const int32_t objId = behaviour.OwnerObj() ? behaviour.OwnerObj()->ObjID() : -1;
    // Without a listener there is no distance to reckon with, so the sound is played without a
    // place.
    if (const std::optional<Vector3> listener = ListenerPos())
        SoundManager::Instance().PlaySoundEffectAtPos(soundId, behaviour.GetNode()->Position(), *listener,
                                                      objId);
    else
        SoundManager::Instance().PlaySoundEffect(soundId, 1, objId);
}

// What the player's own band was heard doing before its turn isn't heard again then.
bool WasHeard(int32_t soundId, bool isAhead) {
    struct Sound {
        int32_t id;
        float time;
    };
    static std::vector<Sound> s_Ahead;
    // Old entries go first, so that a sound whose turn never came can't silence a much later one.
    std::erase_if(s_Ahead,
                  [](const Sound& sound) { return Clock::Time() - sound.time > BandLead::PATIENCE; });
    // Played ahead, sound 7 is noted and heard; ahead again, it is silent and the note stays. The
    // turn then finds the note, removes it and is silent too, and the next turn with sound 7 is
    // heard again.
    const auto heard = std::ranges::find(s_Ahead, soundId, &Sound::id);
    const bool wasHeard = heard != s_Ahead.end();
    if (isAhead && !wasHeard)
        s_Ahead.push_back({soundId, Clock::Time()});
    else if (!isAhead && wasHeard)
        s_Ahead.erase(heard);
    return wasHeard;
}

void OnPlaySound(const Show::PlaySound& play, const ShowActionData& data) {
    const ObjBehaviour* shown = ObjBehaviourManager::Instance().GetLogicObjBehaviour(data.ObjId);
    const bool isOwn = shown && shown->GetObjType() == ObjType::OBJ_MAIN_PLAYER;
    // Other objects don't reach WasHeard, so their sounds neither use up nor leave notes in the
    // list.
    if (shown && !(isOwn && WasHeard(play.SoundId, data.IsImmediateShow)))
        PlaySound(*shown, play.SoundId);
}

} // namespace

void ShowLayer::HandleSoundActions() {
    HandleShow<Show::PlaySound>(OnPlaySound);
    OnObject([](ObjBehaviour&, const Show::StopSound& stop) {
        SoundManager::Instance().StopSoundEffect(stop.SoundId);
    });
    OnObject([](ObjBehaviour&, const Show::PlayCommunicationSound& play) {
        SoundManager::Instance().PlayCommunicationSound(play.SoundId);
    });
    HandleShow<Show::VoiceMuteMember>([](const Show::VoiceMuteMember& mute) {
        VoiceManager::Instance().ForbidMemberVoice(mute.MemberId, mute.IsMuted);
    });
    OwnSounds::Instance().Start();
}

} // namespace client
