/*
 * Checks a value that holds one of many types, and the field descriptions that read and write
 * struct members through it. Reading demands the exact type, apart from enums, which pass as their
 * int32_t. Copies share a list, while objects are only referred to, so a value doesn't keep them
 * alive.
 */
#include "core/field.h"
#include "core/value.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace client {
namespace {

enum class Kind : int32_t { A = 3 };

struct Thing : Referable {
    int n = 0;
};
struct Special : Thing {};

TEST(Value, KeepsExactTypesApart) {
    EXPECT_TRUE(Value(1).Is<int32_t>());
    EXPECT_FALSE(Value(1).Is<int64_t>());
    EXPECT_TRUE(Value(int64_t{1}).Is<int64_t>());
    EXPECT_TRUE(Value(uint64_t{1}).Is<uint64_t>());
    EXPECT_TRUE(Value(1.0f).Is<float>());
    EXPECT_TRUE(Value("text").Is<std::string>());
    EXPECT_EQ(Value("text").Get<std::string>(), "text");
    EXPECT_EQ(Value(Kind::A).Get<int32_t>(), 3);
    EXPECT_EQ(Value(3).Get<Kind>(), Kind::A);
    EXPECT_THROW(Value(1).Get<float>(), InvalidCastError);
    EXPECT_THROW(Value().Get<int32_t>(), InvalidCastError);
    EXPECT_THAT([] { Value(ValueList()).Get<float>(); },
                testing::ThrowsMessage<InvalidCastError>(
                    "a value of type std::vector<client::Value> was read as float"));
}

TEST(Value, SharesWhatDoesNotFitInside) {
    Value list = ValueList{1, "two", ValueList{3.5f}};
    Value copy = list;
    // Equal addresses prove that the copy shares the list, which must then outlive the first
    // holder's change below.
    EXPECT_EQ(&copy.Get<ValueList>(), &list.Get<ValueList>());
    list = Value();
    EXPECT_EQ(copy.ToText(), "[1, two, [3.5]]");
    copy = copy.Get<ValueList>()[1]; // drops the list that holds the new value
    EXPECT_EQ(copy.Get<std::string>(), "two");
}

TEST(Value, ObjectsReadAsNoneOnceGone) {
    auto special = std::make_unique<Special>();
    Thing plain;
    // The pointer says Thing, but text and casts go by the object's real type. A plain Thing read
    // as Special gives a null reference instead of an exception.
    Value value = static_cast<Thing*>(special.get());
    EXPECT_TRUE(value.ToText().ends_with("::Special")) << value.ToText();
    EXPECT_EQ(value.Get<Ref<Special>>().Get(), special.get());
    EXPECT_EQ(Value(&plain).Get<Ref<Special>>().Get(), nullptr);
    EXPECT_EQ(Value().Get<Ref<Thing>>().Get(), nullptr);
    Ref<Thing> ref = special.get();
    special.reset();
    // A reference that compared addresses alone would come back to life here and point to the new
    // object.
    special = std::make_unique<Special>(); // most likely in the same memory
    Ref<Thing> other = special.get();
    EXPECT_EQ(ref.Get(), nullptr);
    EXPECT_EQ(value.Get<Ref<Thing>>().Get(), nullptr);
    EXPECT_EQ(other.Get(), special.get());
}

TEST(Field, ReadsAndWritesByDescription) {
    struct Row {
        int32_t id = 1;
        Kind kind = Kind::A;
        std::string name = "n";
    } row;
    const Field fields[] = {CLIENT_FIELD(Row, id), CLIENT_FIELD(Row, kind),
                            CLIENT_FIELD_AS(Row, name, "Name")};
    EXPECT_EQ(fields[1].Read(&row).Get<int32_t>(), 3);
    // An enum member takes a plain integer, whereas a text for an integer member throws below.
    fields[1].Write(&row, 0);
    fields[2].Write(&row, "other");
    EXPECT_EQ(row.kind, Kind{});
    EXPECT_EQ(row.name, "other");
    EXPECT_THROW(fields[0].Write(&row, "text"), InvalidCastError);
}

} // namespace
} // namespace client
