#pragma once

#include "battle/flow/lockstep/lockstep_cmd.h"
#include "core/math/my_int3.h"

namespace client {

enum class CampsiteResBtnType : int32_t;
enum class SkillIndex : int32_t;
enum class TalentSlot : int32_t;

// The one way from the player's input into the battle: to the server, or into the current turn of a battle
// without one. lockstep_cmd.cpp has each command, packed and unpacked side by side. Of a way only the
// direction on the ground counts.
namespace LockstepSender {

void Move(Vector3 way);
void StopMove();
void Aim(SkillIndex slot, Vector3 way);
void CancelAim(SkillIndex slot, Vector3 way);
void UseSkill(SkillIndex slot, Vector3 way);
void Revive(int32_t tribeBaseAttrId = 0); // what scripts chose
void BeginCampsite();
void EndCampsite();
void Buy(CampsiteResBtnType offer, int32_t rowId); // in a camp
void PickPedestal();
void TakeWeapon(TalentSlot slot);
void JoinVoiceRoom(int32_t memberId);
void SetVoicePublicChannel(bool isOpen);
void UseSocialSkill(int32_t skillId, int32_t cardId); // -1 for no card
void UseTauntSkill();
void SetAutoRevive(bool isOn);

// Any of them.
void SendLockstepCmd(LockstepCmdType cmdType, std::span<const int32_t> paramArr = {});

} // namespace LockstepSender

} // namespace client
