/*
 * Puts ByteBuffer within reach of the scripts by listing its methods and constructors in one
 * constant table and registering that under a script name.
 */
#include "script/byte_buffer.h"
#include "script/expose.h"
#include "script/exposed/exposed.h"

namespace client {

void ExposeByteBuffer() {
    using C = ByteBuffer;
    // Both constructors are named New and differ in their parameters: without any the buffer
    // starts empty for writing, with a text it starts with those bytes for reading.
    static constexpr ScriptMember members[] = {
        SCRIPT_METHOD(C, Close),       SCRIPT_METHOD(C, WriteByte),        SCRIPT_METHOD(C, WriteInt),
        SCRIPT_METHOD(C, WriteShort),  SCRIPT_METHOD(C, WriteLong),        SCRIPT_METHOD(C, WriteFloat),
        SCRIPT_METHOD(C, WriteDouble), SCRIPT_METHOD(C, WriteString),      SCRIPT_METHOD(C, WriteBytes),
        SCRIPT_METHOD(C, WriteBuffer), SCRIPT_METHOD(C, ReadByte),         SCRIPT_METHOD(C, ReadInt),
        SCRIPT_METHOD(C, ReadShort),   SCRIPT_METHOD(C, ReadLong),         SCRIPT_METHOD(C, ReadFloat),
        SCRIPT_METHOD(C, ReadDouble),  SCRIPT_METHOD(C, ReadString),       SCRIPT_METHOD(C, ReadBytes),
        SCRIPT_METHOD(C, ReadBuffer),  SCRIPT_METHOD(C, ToBytes),          SCRIPT_METHOD(C, Flush),
        SCRIPT_CONSTRUCTOR(C),         SCRIPT_CONSTRUCTOR(C, std::string),
    };
    Expose<C>("Game.NetWork.ByteBuffer", members);
}

} // namespace client
