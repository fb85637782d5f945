/*
 * Checks the codec against an independent one. The fixture imports the schema, ForEach walks its
 * messages, Fill puts random values into a record by way of its field tables, and Copy carries
 * them over to a dynamic message of the library. Both sides must then give the same bytes, and
 * those bytes must survive being read and written again. A second test compares the id
 * enumerations of the schema with the id maps of the four channels.
 */
#include "protocol/battle_messages.h"
#include "protocol/battle_script_messages.h"
#include "protocol/id_type_map.h"
#include "protocol/lobby_messages.h"
#include "protocol/lobby_script_messages.h"
#include "protocol/message_reader.h"
#include "protocol/message_tables.h"
#include "protocol/message_writer.h"

#include <google/protobuf/compiler/importer.h>
#include <google/protobuf/dynamic_message.h>
#include <gtest/gtest.h>

#include <random>

// Every message of the schema, filled with made-up values, against the ordinary protobuf library, which reads
// the same .proto files.

namespace client {
namespace {

namespace pb = google::protobuf;

// Turns an error in the schema into a test failure. The library counts lines from 0, hence the 1
// that is added.
struct Errors : pb::compiler::MultiFileErrorCollector {
    void AddError(const std::string& file, int line, int, const std::string& message) override {
        ADD_FAILURE() << file << ":" << line + 1 << ": " << message;
    }
};

class ProtobufPeer : public testing::Test {
protected:
    // The importer keeps pointers to the tree and the error collector, so both are declared before
    // it. MapPath has to come before the first Import, as it tells where the files lie.
    ProtobufPeer() : m_Importer(&m_Tree, &m_Errors) {
        m_Tree.MapPath("", PROTOCOL_SCHEMA);
        for (const char* stem :
             {"common", "battle", "battle_script", "lobby", "lobby_script", "legacy_script", "server"})
            m_Files.push_back(m_Importer.Import(std::string(stem) + ".proto"));
    }

    // Calls `use` with every message of the schema, and with the enumerations that hold the ids.
    template <typename Use, typename UseIds>
    void ForEach(Use use, UseIds useIds) const {
        for (const pb::FileDescriptor* file : m_Files) {
            for (int i = 0; i < file->message_type_count(); ++i) {
                const pb::Descriptor* type = file->message_type(i);
                // MessageIds only wraps an enumeration and is not a message to compare, so it goes
                // to useIds alone.
                if (type->name() == "MessageIds") {
                    useIds(*type->enum_type(0));
                    continue;
                }
                use(*type);
                // Goes one level down: types nested within nested types would not be visited by
                // themselves.
                for (int inner = 0; inner < type->nested_type_count(); ++inner)
                    use(*type->nested_type(inner));
            }
        }
    }

    // The caller owns the message, but its prototype belongs to m_Factory, which must outlive it.
    std::unique_ptr<pb::Message> New(const pb::Descriptor& type) {
        return std::unique_ptr<pb::Message>(m_Factory.GetPrototype(&type)->New());
    }

    // Plain 64-bit values would nearly all take nine or ten bytes on the wire. The shift of 0 to
    // 63 spreads the lengths: a shift of 60 leaves four bits, a number below 16.
    uint64_t Bits() { return m_Random() >> m_Random() % 64; } // short and long numbers alike

    // Works on raw memory: the tables tell where each field lies and what it holds. About a
    // quarter of the fields keep their initial value, which exercises the rules for unset and
    // default fields.
    void Fill(const MessageInfo& info, void* record, int depth = 0) {
        for (const FieldInfo& field : info.Fields()) {
            if (m_Random() % 4 == 0)
                continue; // stays as it starts
            if (field.label != FieldLabel::REPEATED) {
                FillValue(field, record, field.In(record), depth);
                continue;
            }
            // Up to 39 elements in the outer two levels, at most one below them. Otherwise lists
            // within lists would multiply without bound.
            size_t count = m_Random() % (depth > 1 ? 2 : 40);
            void* first = ExtendList(field, record, count);
            // The size of an element is known only at run time, so the loop steps through the list
            // by bytes.
            size_t stride = ReadList(field, record).stride;
            for (size_t i = 0; i < count; ++i) {
                char* element = static_cast<char*>(first) + i * stride;
                // Messages and strings are filled here because FillValue reaches them through the
                // record, which would lead to the field itself and not to this element.
                if (field.kind == FieldKind::MESSAGE)
                    Fill(*field.Record(), element, depth + 1);
                else if (field.kind == FieldKind::STRING)
                    *reinterpret_cast<std::string*>(element) = MakeText();
                else
                    FillValue(field, record, element, depth);
            }
        }
    }

    std::string MakeText() {
        std::string text;
        // Up to 19 characters, one in eight of them three bytes long in UTF-8, so bytes and
        // characters differ in number. The text is always valid UTF-8, which the reader leaves as
        // it is, and it can be empty, a case that Copy treats apart.
        for (size_t left = m_Random() % 20; left > 0; --left)
            text += m_Random() % 8 ? "a" : "部";
        return text;
    }

    void FillValue(const FieldInfo& field, void* record, void* at, int depth) {
        switch (field.kind) {
        // Signed and unsigned share a case, as only the low 32 bits matter. With a small shift the
        // top bit may be set, which gives negative int32 values and their ten-byte form.
        case FieldKind::INT32:
        case FieldKind::UINT32:
            *static_cast<uint32_t*>(at) = static_cast<uint32_t>(Bits());
            break;
        case FieldKind::INT64:
        case FieldKind::UINT64:
            *static_cast<uint64_t*>(at) = Bits();
            break;
        case FieldKind::BOOL:
            *static_cast<bool*>(at) = m_Random() % 2;
            break;
        // Picks among the declared members, since the writer throws on any other value.
        case FieldKind::ENUM:
            *static_cast<int32_t*>(at) = field.Enum()->members[m_Random() % field.Enum()->memberCount].value;
            break;
        // Dividing an int32 by 16 gives fractions, such as 5 / 16 = 0.3125, and never NaN, which
        // would not even equal itself in IsDefault.
        case FieldKind::FLOAT:
            *static_cast<float*>(at) = static_cast<float>(static_cast<int32_t>(Bits())) / 16;
            break;
        case FieldKind::STRING:
        case FieldKind::BYTES:
            WriteText(field, record, MakeText());
            break;
        case FieldKind::MESSAGE:
            Fill(*field.Record(), MakeRecord(field, record), depth + 1);
            break;
        }
    }

    // Sets in the library's message what the system's rules put on the wire.
    void Copy(const MessageInfo& info, const void* record, pb::Message& to) {
        for (const FieldInfo& field : info.Fields()) {
            // Matched by name and then checked by number, so a table whose numbers differ from the
            // schema is noticed here and not as a puzzling difference in bytes.
            const pb::FieldDescriptor* described = to.GetDescriptor()->FindFieldByName(field.name);
            ASSERT_EQ(described->number(), field.number) << info.fullName << "." << field.name;
            if (field.label == FieldLabel::REPEATED) {
                // Every element counts, also zeros and empty texts: leaving one out would shorten
                // the list.
                ListView list = ReadList(field, record);
                for (size_t i = 0; i < list.count; ++i)
                    CopyValue<true>(field, list.At(i), to, *described);
            } else if (field.kind == FieldKind::MESSAGE) {
                if (const void* inner = ReadRecord(field, record))
                    CopyValue<false>(field, inner, to, *described);
            } else if (field.kind == FieldKind::STRING || field.kind == FieldKind::BYTES) {
                // Null means unset and is left out whatever the label. An empty text is left out
                // only if it is a string that is not required; empty bytes are still sent.
                const std::string* text = ReadText(field, record);
                if (text &&
                    (*text != "" || field.label == FieldLabel::REQUIRED || field.kind == FieldKind::BYTES))
                    CopyValue<false>(field, text, to, *described);
            } else {
                // The value is set first so that IsDefault can read it back in its own type. The
                // library writes every field that was set, so an optional one equal to its default
                // has to be cleared again. With a default of -1, a 0 stays and a -1 goes.
                CopyValue<false>(field, field.In(record), to, *described);
                if (field.label == FieldLabel::OPTIONAL && IsDefault(to, *described))
                    to.GetReflection()->ClearField(&to, described);
            }
        }
    }

    // Compares with the default that the schema declares, which need not be zero.
    static bool IsDefault(const pb::Message& message, const pb::FieldDescriptor& field) {
        const pb::Reflection& reflection = *message.GetReflection();
        switch (field.cpp_type()) {
        case pb::FieldDescriptor::CPPTYPE_INT32:
            return reflection.GetInt32(message, &field) == field.default_value_int32();
        case pb::FieldDescriptor::CPPTYPE_UINT32:
            return reflection.GetUInt32(message, &field) == field.default_value_uint32();
        case pb::FieldDescriptor::CPPTYPE_UINT64:
            return reflection.GetUInt64(message, &field) == field.default_value_uint64();
        case pb::FieldDescriptor::CPPTYPE_BOOL:
            return reflection.GetBool(message, &field) == field.default_value_bool();
        case pb::FieldDescriptor::CPPTYPE_FLOAT:
            return reflection.GetFloat(message, &field) == field.default_value_float();
        case pb::FieldDescriptor::CPPTYPE_ENUM:
            return reflection.GetEnum(message, &field) == field.default_value_enum();
        default:
            // Types without a case, such as int64, fail the test instead of passing for not
            // default. An optional field of such a type needs a case of its own here.
            ADD_FAILURE() << field.full_name();
            return false;
        }
    }

    // Adds an element if IS_LIST, or else sets the single field. `at` points to the value itself:
    // a number, a std::string or the record of an inner message.
    template <bool IS_LIST>
    void CopyValue(const FieldInfo& field, const void* at, pb::Message& to,
                   const pb::FieldDescriptor& described) {
        const pb::Reflection& reflection = *to.GetReflection();
#define COPY(KIND, TYPE, NAME)                                                                               \
    case FieldKind::KIND:                                                                                    \
        if constexpr (IS_LIST)                                                                               \
            reflection.Add##NAME(&to, &described, *static_cast<const TYPE*>(at));                            \
        else                                                                                                 \
            reflection.Set##NAME(&to, &described, *static_cast<const TYPE*>(at));                            \
        break
        switch (field.kind) {
            COPY(INT32, int32_t, Int32);
            COPY(UINT32, uint32_t, UInt32);
            COPY(INT64, int64_t, Int64);
            COPY(UINT64, uint64_t, UInt64);
            COPY(BOOL, bool, Bool);
            COPY(FLOAT, float, Float);
            COPY(ENUM, int32_t, EnumValue);
            COPY(STRING, std::string, String);
            // The library has one setter for both texts and bytes.
            COPY(BYTES, std::string, String);
        // The inner message is created within `to`, which owns it, and Copy fills it in place.
        case FieldKind::MESSAGE:
            Copy(*field.Record(), at,
                 IS_LIST ? *reflection.AddMessage(&to, &described)
                         : *reflection.MutableMessage(&to, &described));
        }
#undef COPY
    }

private:
    pb::compiler::DiskSourceTree m_Tree;
    Errors m_Errors;
    std::vector<const pb::FileDescriptor*> m_Files;
    pb::compiler::Importer m_Importer;
    pb::DynamicMessageFactory m_Factory;
    // A fixed seed, and a new fixture for each test, make every run produce the same values, so a
    // failure can be repeated.
    std::mt19937_64 m_Random{5};
};

TEST_F(ProtobufPeer, AgreesOnEveryMessage) {
    auto agree = [&](const pb::Descriptor& type) {
        SCOPED_TRACE(type.full_name());
        const MessageInfo* info = FindMessage(type.full_name());
        // Leaves only this call of the lambda. ForEach goes on with the next type.
        ASSERT_TRUE(info);
        for (int round = 0; round < 8; ++round) {
            AnyMessage ours(*info);
            Fill(*info, ours.Data());
            std::unique_ptr<pb::Message> theirs = New(type);
            Copy(*info, ours.Data(), *theirs);
            // A required text may have been left unset by Fill, and the ordinary call insists on
            // all required fields. The partial one does not.
            std::string bytes = theirs->SerializePartialAsString();
            // Equal bytes mean equal order, labels and number lengths as well, not just equal
            // values.
            ASSERT_EQ(WriteMessage(ours), bytes);

            AnyMessage back = ReadMessage(*info, bytes);
            // Compares by writing again, which shows any value that was lost or altered in
            // reading.
            ASSERT_EQ(WriteMessage(back), bytes);
            std::unique_ptr<pb::Message> read = New(type);
            ASSERT_TRUE(read->ParsePartialFromString(WriteMessage(back)));
            ASSERT_EQ(read->SerializePartialAsString(), bytes);
        }
    };
    ForEach(agree, [](const pb::EnumDescriptor&) {});
}

TEST_F(ProtobufPeer, EveryIdHasItsMessage) {
    const std::map<std::string, const IdTypeMap*> channels = {
        {"ClientBattleCSharpMessage", &ClientBattleCSharpMessage::ClientBattleCSharpMessageEnum2Type},
        {"ClientBattleLuaMessage", &ClientBattleLuaMessage::ClientBattleLuaMessageEnum2Type},
        {"ClientLobbyCSharpMessage", &ClientLobbyCSharpMessage::ClientLobbyCSharpMessageEnum2Type},
        {"ClientLobbyLuaMessage", &ClientLobbyLuaMessage::ClientLobbyLuaMessageEnum2Type}};
    size_t found = 0;
    auto checkIds = [&](const pb::EnumDescriptor& enumeration) {
        ++found;
        // Looked up by the package of the file. An enumeration of ids in a fifth package would
        // throw here.
        const IdTypeMap& ids = *channels.at(enumeration.file()->package());
        std::set<int32_t> known;
        for (int i = 0; i < enumeration.value_count(); ++i) {
            const pb::EnumValueDescriptor& value = *enumeration.value(i);
            SCOPED_TRACE(value.full_name());
            // MaxNum is the bound of the ids and not a message, so it is left out of `known`.
            if (value.name() == "MaxNum") {
                EXPECT_EQ(ids.MaxNum(), value.number());
                continue;
            }
            const MessageInfo* type = ids.Query(value.number());
            ASSERT_TRUE(type);
            EXPECT_EQ(type->Name(), value.name());
            EXPECT_EQ(ids.Query(type), value.number());
            known.insert(value.number());
        }
        // Checks the gaps too: numbers that the schema does not use, as well as -1 and MaxNum
        // itself, must give no message.
        for (int32_t id = -1; id <= ids.MaxNum(); ++id)
            EXPECT_EQ(ids.Query(id) != nullptr, known.contains(id)) << id;
    };
    ForEach([](const pb::Descriptor&) {}, checkIds);
    // Without this count the test would pass if no enumeration had been found at all.
    EXPECT_EQ(found, channels.size());
    // The same number means another message on each channel.
    EXPECT_EQ(channels.at("ClientBattleCSharpMessage")->Query(&ClientLobbyCSharpMessage::Msg_Ping::s_Info),
              0);
}

} // namespace
} // namespace client
