#pragma once

#include "battle/objects/tribe/obj_tribe.h"

namespace client {

// The tribe of any player but the local one. In a battle without a server the AI plays them all.
class Obj_OtherPlayer final : public Obj_Tribe {
public:
    bool Init(const Obj_Init_Data& initData) override;
};

} // namespace client
