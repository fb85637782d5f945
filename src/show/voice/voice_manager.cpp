/*
 * Ties the voice engine's room to the battle: it asks the engine to join, announces its own member
 * id through LockstepSender, and marks the tribes of those who speak. Answers come through the
 * listener methods while Update runs Poll, and m_IsInRoom becomes true only with such an answer.
 * Two maps lead from member to guid and back, while m_HeardGuids records by guid who may be heard,
 * since a player who joins again may get another member id.
 */
#include "show/voice/voice_manager.h"

#include "battle/battle_host.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/rows/tip_id.h"
#include "config/running_scene.h"
#include "config/settings/global_config.h"
#include "core/clock.h"
#include "core/log_util.h"
#include "event/event_define.h"
#include "event/show_actions.h"
#include "lobby/user_preference_data.h"
#include "net/net_host.h"

namespace client {

namespace {

constexpr int32_t ROOM_TIMEOUT = 15000; // milliseconds

// The service is foreign code: what it throws ends no more than this operation.
template <typename F>
void Guarded(std::string_view operation, F steps) {
    // The steps after a throwing one are skipped, what was already changed stays changed, and the
    // caller isn't told.
    try {
        steps();
    } catch (...) {
        LogUtil::ErrorLog("VoiceManager {0} Exception Occured", operation);
    }
}

} // namespace

// ---- life

bool VoiceManager::HasService() {
    return VoiceHost::Instance().GetVoiceEngine() != nullptr;
}

// QuitRoom needs m_Engine and m_IsInRoom, so it comes before they are cleared. Without an engine
// Update no longer polls, so no answer will clear m_IsInRoom later; it has to happen here.
void VoiceManager::Release() {
    QuitRoom();
    CleanUp();
    m_Engine = nullptr; // goes with its host
    m_IsInitialized = m_IsInRoom = false;
}

void VoiceManager::CleanUp() {
    m_MemberVoiceStates.clear();
    m_MemberGuids.clear();
    m_GuidMembers.clear();
    m_HeardGuids.clear();
}

void VoiceManager::ReadPreferences() {
    m_IsSpeakerOpen = UserPreferenceData::SpeakerIsOpen();
    // With the speaker off and the microphone on in the preferences, both start closed;
    // OnChangeSpeaker then brings the microphone back.
    m_IsMicOpen = m_IsSpeakerOpen && UserPreferenceData::MicIsOpen();
}

void VoiceManager::Init() {
    // The flag is set before the work, so a missing engine or a throwing step isn't tried again
    // until Release clears it.
    if (std::exchange(m_IsInitialized, true))
        return;
    // Who is who may be known already: the turns that one catches up on tell it.
    Guarded("Init", [this] {
        ReadPreferences();
        VoiceEngine* engine = VoiceHost::Instance().GetVoiceEngine();
        if (!engine)
            return;
        engine->SetAppInfo(GlobalConfig::VoiceAppId(), GlobalConfig::VoiceAppKey(),
                           NetHost::Instance().GetUniqueAccount(LoginType::DIRECT));
        m_Engine = engine; // also one that fails: its answers tell
        if (engine->Init() == 0)
            engine->StartRealTime(*this);
    });
}

void VoiceManager::Update() {
    if (!m_Engine)
        return;
    Guarded("Update", [this] {
        // Poll may report a join or a quit, so m_IsInRoom is read only afterwards.
        m_Engine->Poll();
        if (!m_IsInRoom)
            return;
        CheckSelfSpeaking(Clock::DeltaTime());
        UpdatePlayerVoiceState();
    });
}

void VoiceManager::Pause() {
    if (m_Engine)
        Guarded("Pause", [this] { m_Engine->Pause(); });
}
void VoiceManager::Resume() {
    if (m_Engine)
        Guarded("Resume", [this] { m_Engine->Resume(); });
}

// ---- the room

void VoiceManager::JoinRoom(const std::string& roomName) {
    Guarded("JoinRoom", [&] {
        Init();
        if (!m_Engine)
            return LogUtil::DebugLog("there is no voice service to join room {0}", roomName);
        const int32_t result = m_Engine->JoinTeamRoom(roomName, ROOM_TIMEOUT);
        LogUtil::DebugLog("joint room {0} ret {1}", roomName, result);
    });
}

void VoiceManager::OnJoinRoomComplete(const VoiceEngine::RoomReport& report) {
    Guarded("OnJoinRoomComplete", [&] {
        LogUtil::DebugLog("join room {0} code {1} memberID {2}", report.RoomName, report.Code,
                          report.MemberId);
        // A failed join is only logged; nothing here asks again.
        if (report.IsDone)
            EnterRoom(report);
    });
}

void VoiceManager::EnterRoom(const VoiceEngine::RoomReport& report) {
    // These come first: QuitRoom, OpenSpeaker and ForbidMemberVoice don't reach the engine while
    // m_IsInRoom is false, and they use the room's name or the own id.
    m_OwnMemberId = report.MemberId;
    m_LastRoomName = report.RoomName;
    m_IsInRoom = true;
    if (!RunningScene::Current().IsOnBattleScene())
        return QuitRoom(); // the player has left the battle meanwhile
    // So every client learns at the same turn who this member is.
    LockstepSender::JoinVoiceRoom(m_OwnMemberId);
    if (m_IsSpeakerOpen) {
        OpenSpeaker();
        if (m_IsMicOpen)
            OpenMic();
    } else {
        // Keeps the rule that the microphone is open only together with the speaker.
        m_IsMicOpen = false;
    }
    SetSpeakerVolume(UserPreferenceData::SpeakerVolumePercent());
    SetMicVolume(UserPreferenceData::MicVolumePercent());
    // Passes on what was decided before this client was inside. ForbidMemberVoice writes back to
    // m_HeardGuids just what was read from it and leaves m_MemberGuids alone, so the loop stays
    // valid.
    for (const auto& [memberId, guid] : m_MemberGuids)
        ForbidMemberVoice(memberId, !m_HeardGuids.contains(guid));
    m_CheckSelfSpeakingTime = GlobalConfig::CheckSelfSpeakingTime();
}

void VoiceManager::QuitRoom() {
    // A join that is still unanswered isn't quit here; EnterRoom leaves by itself if the battle
    // scene is gone by then.
    if (!m_Engine || !m_IsInRoom)
        return;
    Guarded("QuitRoom", [this] {
        const int32_t result = m_Engine->QuitRoom(m_LastRoomName, ROOM_TIMEOUT);
        LogUtil::DebugLog("quit room {0} ret {1}", m_LastRoomName, result);
    });
}

void VoiceManager::OnQuitRoomComplete(const VoiceEngine::RoomReport& report) {
    LogUtil::DebugLog("quit room {0} code {1} memeberID {2}", report.RoomName, report.Code, report.MemberId);
    if (!report.IsDone)
        return;
    m_IsInRoom = false;
    // Update skips the tribes once m_IsInRoom is false, so they are told here; otherwise the last
    // speakers would stay marked.
    OnMemberVoice({});
    UpdatePlayerVoiceState();
}

// ---- speaker and microphone

void VoiceManager::OpenSpeaker() {
    if (m_Engine && m_IsInRoom)
        Guarded("OpenSpeaker",
                [this] { LogUtil::DebugLog("open speaker ret {0}", m_Engine->OpenSpeaker()); });
}

void VoiceManager::CloseSpeaker() {
    if (!m_Engine || !m_IsInRoom)
        return;
    Guarded("CloseSpeaker", [this] {
        const int32_t result = m_Engine->CloseSpeaker();
        // On success those heard until now no longer count as speaking, and the next Update tells
        // their tribes. After a failure the table stays.
        if (result == 0)
            OnMemberVoice({});
        LogUtil::DebugLog("close speaker ret {0}", result);
    });
}

void VoiceManager::OpenMic() {
    if (!m_Engine)
        return;
    Guarded("OpenMic", [this] {
        // Runs outside a room, too, so the question can come as soon as the button is pressed.
        m_Engine->TestMic(); // asks for the player's permission
        if (m_IsInRoom)
            LogUtil::DebugLog("open mic ret {0}", m_Engine->OpenMic());
    });
}

void VoiceManager::CloseMic() {
    if (m_Engine && m_IsInRoom)
        Guarded("CloseMic", [this] { LogUtil::DebugLog("close mic ret {0}", m_Engine->CloseMic()); });
}

static bool TellIfMissing() {
    if (!VoiceManager::HasService())
        CCEventDefine::ShowBattleNoticeTip.Dispatch(TipId::NO_VOICE_CHAT, {});
    return !VoiceManager::HasService();
}

void VoiceManager::OnChangeSpeaker() {
    if (TellIfMissing())
        return;
    Guarded("OnChangeSpeaker", [this] {
        m_IsSpeakerOpen = !m_IsSpeakerOpen;
        UserPreferenceData::SetSpeakerIsOpen(m_IsSpeakerOpen);
        if (m_IsSpeakerOpen) {
            OpenSpeaker();
            // With both on, switching the speaker off closes both but saves only the speaker as
            // off, so switching it on again finds the microphone's preference and reopens both.
            if (UserPreferenceData::MicIsOpen() && !std::exchange(m_IsMicOpen, true))
                OpenMic();
        } else {
            CloseSpeaker();
            if (std::exchange(m_IsMicOpen, false)) // the preference stays, and brings it back
                CloseMic();
        }
    });
}

void VoiceManager::OnChangeMic() {
    if (TellIfMissing())
        return;
    Guarded("OnChangeMic", [this] {
        m_IsMicOpen = !m_IsMicOpen;
        UserPreferenceData::SetMicIsOpen(m_IsMicOpen);
        if (!m_IsMicOpen)
            return CloseMic();
        OpenMic();
        // Opening the microphone also opens a closed speaker and saves that; closing it leaves the
        // speaker as it is.
        if (!std::exchange(m_IsSpeakerOpen, true)) {
            UserPreferenceData::SetSpeakerIsOpen(true);
            OpenSpeaker();
        }
    });
}

// He may plug one in and try again; the preference stays.
void VoiceManager::OnMicMissing() {
    m_IsMicOpen = false;
    CCEventDefine::ShowBattleNoticeTip.Dispatch(TipId::NO_MICROPHONE, {});
}

void VoiceManager::SetSpeakerVolume(float percent) {
    Guarded("SetSpeakerVolume", [&] {
        // Saved even without an engine, since EnterRoom hands the saved value over later. A
        // maximum of 150 and a percent of 0.5 give 75; fractions are cut off.
        UserPreferenceData::SetSpeakerVolumePercent(percent);
        if (m_Engine)
            m_Engine->SetSpeakerVolume(
                static_cast<int32_t>(static_cast<float>(GlobalConfig::SpeakerMaxVolumeMobile()) * percent));
    });
}

void VoiceManager::SetMicVolume(float percent) {
    Guarded("SetMicVolume", [&] {
        UserPreferenceData::SetMicVolumePercent(percent);
        if (m_Engine)
            m_Engine->SetMicVolume(
                static_cast<int32_t>(static_cast<float>(GlobalConfig::MicMaxVolumeMobile()) * percent));
    });
}

// ---- who is who

void VoiceManager::ForbidMemberVoice(int32_t memberId, bool isForbidden) {
    // The decision is kept by guid even outside a room, and EnterRoom passes it on. For a member
    // whose guid is unknown nothing is kept, though the engine is still told. The own id never
    // goes to the engine.
    if (const auto member = m_MemberGuids.find(memberId); member != m_MemberGuids.end()) {
        if (isForbidden)
            m_HeardGuids.erase(member->second);
        else
            m_HeardGuids.insert(member->second);
    }
    if (m_Engine && m_IsInRoom && memberId != m_OwnMemberId)
        Guarded("ForbidMemberVoice",
                [&] { m_Engine->ForbidMemberVoice(memberId, isForbidden, m_LastRoomName); });
}

void VoiceManager::SetVoiceMemberGuid(int32_t memberId, uint64_t guid) {
    LogUtil::DebugLog("set player guid {0} voice member id {1}", guid, memberId);
    // Who joins again is one member, not two.
    if (const int32_t former = GetVoiceMember(guid); former != memberId)
        m_MemberGuids.erase(former);
    // If guid 7 was member 3 and now joins as 5, the entry for 3 is gone by now and 7 leads to 5.
    // A newcomer's former id is -1, and erasing that changes nothing.
    m_MemberGuids[memberId] = guid;
    m_GuidMembers[guid] = memberId;
    QueueShow(Show::VoiceMuteMember{memberId, !m_HeardGuids.contains(guid)}); // mute unless he comes back
}

void VoiceManager::RemoveVoiceMemberGuid(int32_t memberId, uint64_t guid) {
    // Both directions are dropped only if they still hold this very pair. Once guid 7 has moved
    // from 3 to 5, a late removal of 3 leaves the new entries alone.
    if (const auto member = m_MemberGuids.find(memberId);
        member != m_MemberGuids.end() && member->second == guid)
        m_MemberGuids.erase(member);
    if (const auto known = m_GuidMembers.find(guid);
        known != m_GuidMembers.end() && known->second == memberId)
        known->second = -1;
}

int32_t VoiceManager::GetVoiceMember(uint64_t guid) const {
    const auto known = m_GuidMembers.find(guid);
    return known == m_GuidMembers.end() ? -1 : known->second;
}

// ---- who speaks

void VoiceManager::OnMemberVoice(std::span<const VoiceEngine::MemberState> members) {
    // The list is complete, so whoever isn't in it counts as silent.
    m_MemberVoiceStates.clear();
    for (const VoiceEngine::MemberState& member : members)
        m_MemberVoiceStates[member.MemberId] = member.State;
}

void VoiceManager::CheckSelfSpeaking(float seconds) {
    m_CheckSelfSpeakingTime -= seconds;
    if (m_CheckSelfSpeakingTime > 0)
        return;
    // Starts again in full and drops what went below zero, so the real interval can be up to one
    // Update longer.
    m_CheckSelfSpeakingTime = GlobalConfig::CheckSelfSpeakingTime();
    // Guarded on its own, so UpdatePlayerVoiceState still runs in this Update if IsSpeaking
    // throws.
    Guarded("Check Self Is Speaking",
            [this] { m_MemberVoiceStates[m_OwnMemberId] = m_Engine->IsSpeaking(); });
}

void VoiceManager::UpdatePlayerVoiceState() {
    for (const PlayerCombatData* player :
         CombatManager::Instance().PlayerCombatDataContainer().PlayerCombatDataList()) {
        Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(player->ObjId);
        if (!tribe || tribe->IsAI())
            continue;
        // A player without a member id is looked up as -1; without an entry he counts as silent.
        const auto state = m_MemberVoiceStates.find(GetVoiceMember(tribe->Guid()));
        const bool isSpeaking = state != m_MemberVoiceStates.end() && state->second != 0;
        if (isSpeaking == tribe->IsSpeaking())
            continue;
        LogUtil::DebugLog("player {0} guid {1} is speaking change from {2} to {3}", player->ObjId,
                          tribe->Guid(), tribe->IsSpeaking(), isSpeaking);
        tribe->SetIsSpeaking(isSpeaking);
    }
}

} // namespace client
