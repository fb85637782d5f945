/*
 * Exposes a few small C++ classes to Lua and runs short script lines against them, to fix what
 * scripts may do, which errors they get and how long the things they hold stay usable. The suite's
 * setup registers the classes once; after that a test passes objects to a script as arguments and
 * looks at the collected error text, which is empty on success. The later tests take apart
 * lifetimes: objects deleted while scripts still hold them, and callbacks that C++ still holds
 * after the scripts are closed.
 */
#include "script/expose.h"

#include "core/pooled_obj.h"
#include "support/script_fixture.h"

namespace client {
namespace {

struct Point {
    int32_t x = 0, y = 0;
    Point() = default;
    Point(int32_t x_, int32_t y_) : x(x_), y(y_) {}
    int32_t Sum() const { return x + y; }
    void Turn() { std::swap(x, y); }
    bool operator==(const Point&) const = default;
    // Scripts get this text from tostring, as in '(5,2)'.
    std::string ToString() const { return "(" + std::to_string(x) + "," + std::to_string(y) + ")"; }
};

// Lives in shared pointers inside Dog but is also returned by value from NewToy, so both ways of
// handing a record to scripts are covered.
struct Toy {
    int32_t Count = 1;
    std::vector<int32_t> Marks;
};

enum class Mood : uint8_t { CALM = 0, ANGRY = 1 };

// Serves as the exposed base class: scripts call Legs on a dog although it is registered here
// only, and Name is virtual so that the object's own class answers.
class Animal : public PooledObj {
public:
    virtual std::string Name() const { return "animal"; }
    int32_t Legs() const { return 4; }
};

// Collects one member for each kind of binding the tests need. Its return types matter: a const
// reference to a list is read-only in scripts, a plain reference to a list is live, and a const
// reference to a Point arrives as a copy that refuses changes.
class Dog : public Animal {
public:
    std::string Name() const override { return "dog"; }
    uint64_t Guid() const { return m_Guid; }
    void SetGuid(uint64_t guid) { m_Guid = guid; }
    // Returns the running total, so Bark(2) and then Bark(3) give 2 and 5, and Bark(0) reads
    // m_Barks without changing it.
    int32_t Bark(int32_t times) { return m_Barks += times; }
    std::string Bark(std::string_view at) { return "woof " + std::string(at); }
    // A null pointer is answered with "nobody", which lets a test see that a deleted dog reaches
    // C++ as null.
    std::string Bark(const Animal* at) { return "woof " + (at ? at->Name() : "nobody"); }
    Dog* Self() { return this; }
    const std::vector<Point>& Walk() const { return m_Walk; }
    std::vector<int32_t>& Bones() { return m_Bones; }
    std::map<int32_t, std::string>& Tricks() { return m_Tricks; }
    std::vector<std::shared_ptr<Toy>>& Toys() { return m_Toys; }
    // Names the dog as the owner of the list, so that scripts holding the list get an error once
    // the dog is gone.
    static ScriptPart<std::vector<int32_t>> BonesOf(Dog* dog) { return {dog, &dog->m_Bones}; }
    static Toy NewToy() { return Toy(); }
    // Sends a value from the script through Value and back, which must keep an object's identity.
    static Value Same(const Value& value) { return value; }
    const Point& Home() const { return m_Home; }
    // Stores the callback's result where Bark(0) can read it: a script returning n + #s gives 3 +
    // 1 = 4.
    void OnCome(const std::function<int32_t(int32_t, std::string)>& ask) { m_Barks = ask(3, "x"); }
    void Listen(MyAction<int32_t> action) {
        // The comparison has to come first, since the move below empties the argument. Passing the
        // same Lua function twice must give equal actions.
        m_IsSame = m_Listener == action;
        m_Listener = std::move(action);
    }
    void Tell(int32_t value) { m_Listener(value); }
    // Its exception has to arrive in the script as an error that names the method, the exception's
    // type and its text.
    [[noreturn]] void Fail() { throw std::out_of_range("no more dogs"); }
    static int32_t Count(const std::vector<std::string>& names) { return static_cast<int32_t>(names.size()); }
    static std::string Describe(Args values) {
        std::string text;
        for (const Value& value : values)
            text += std::to_string(static_cast<int>(value.Kind())) + value.ToText() + ";";
        return text;
    }

    Mood mood = Mood::CALM;
    bool m_IsSame = false;
    static inline float s_Speed = 1.5f;
    static constexpr int32_t c_Max = 9;

private:
    // The largest 64-bit value. A Lua number that is a double holds whole numbers exactly only up
    // to 2^53, so scripts read this as a string of digits, while a small id such as 12 reads as a
    // number.
    uint64_t m_Guid = 18446744073709551615u;
    int32_t m_Barks = 0;
    std::vector<Point> m_Walk{{1, 2}, {3, 4}};
    std::vector<int32_t> m_Bones{5, 6};
    // Three entries, so that a script can remove the second while it stands on the first and must
    // then go on with the third.
    std::map<int32_t, std::string> m_Tricks{{1, "sit"}, {2, "run"}, {3, "roll"}};
    Point m_Home{7, 8};
    std::vector<std::shared_ptr<Toy>> m_Toys{std::make_shared<Toy>()};
    MyAction<int32_t> m_Listener;
};

// Not exposed, so that scripts know it as a dog.
class Poodle : public Dog {
    std::string Name() const override { return "poodle"; }
};

// Its fields are described by CAT_FIELDS, except m_Lives, which the suite's setup exposes through
// Cat itself. Scripts thus see members from both sources on one object.
struct CatState {
    int32_t m_Lives = 9;
    Point m_Place{1, 2};
    std::vector<int32_t> m_Prey{3};
    // Starts out empty; a script assigns a dog to it and must read the same dog back.
    Ref<Dog> m_Foe;
};
constexpr Field CAT_FIELDS[] = {CLIENT_FIELD(CatState, m_Place), CLIENT_FIELD(CatState, m_Prey),
                                CLIENT_FIELD(CatState, m_Foe)};
class Cat : public Pooled<CatState> {
public:
    using CatState::m_Lives;
};

struct Row {
    int32_t Id = 3;
    std::string Text = "three";
    float Rate = 0.5f;
    // 1152921504606846976, too large to be sure of every digit in a double, so scripts read it as
    // text.
    uint64_t Big = 1ull << 60;
    Mood Kind = Mood::ANGRY;
};
// Used twice: for rows that scripts may change, and for the read-only Settings, whose members come
// from one fixed row.
constexpr Field ROW_FIELDS[] = {CLIENT_FIELD(Row, Id), CLIENT_FIELD(Row, Text), CLIENT_FIELD(Row, Rate),
                                CLIENT_FIELD(Row, Big), CLIENT_FIELD(Row, Kind)};

class ExposeTest : public ScriptFixture {
protected:
    // Runs once for the suite. Animal is registered before Dog, which names it as its base.
    static void SetUpTestSuite() {
        static constexpr ScriptMember animal[] = {SCRIPT_GETTER(Animal, Name), SCRIPT_METHOD(Animal, Legs)};
        Expose<Animal, PooledObj>("Zoo.Animal", animal);
        using C = Dog;
        // The three Bark entries share one name; their signatures tell them apart, and a call
        // picks by the types of its arguments.
        static constexpr ScriptMember dog[] = {
            SCRIPT_PROPERTY(C, Guid, SetGuid),
            SCRIPT_OVERLOAD(C, Bark, int32_t(int32_t)),
            SCRIPT_OVERLOAD(C, Bark, std::string(std::string_view)),
            SCRIPT_OVERLOAD(C, Bark, std::string(const Animal*)),
            SCRIPT_METHOD(C, Self),
            SCRIPT_METHOD(C, Walk),
            SCRIPT_GETTER(C, Bones),
            SCRIPT_GETTER(C, Tricks),
            SCRIPT_GETTER(C, Toys),
            SCRIPT_METHOD(C, BonesOf),
            SCRIPT_METHOD(C, NewToy),
            SCRIPT_METHOD(C, Same),
            SCRIPT_GETTER(C, Home),
            SCRIPT_METHOD(C, OnCome),
            SCRIPT_METHOD(C, Listen),
            SCRIPT_METHOD(C, Tell),
            SCRIPT_METHOD(C, Fail),
            SCRIPT_METHOD(C, Count),
            SCRIPT_METHOD(C, Describe),
            SCRIPT_FIELD(C, mood),
            SCRIPT_READONLY_FIELD(C, m_IsSame),
            SCRIPT_FIELD(C, s_Speed),
            SCRIPT_FIELD(C, c_Max),
        };
        Expose<Dog, Animal>("Zoo.Dog", dog);
        static constexpr ScriptMember point[] = {
            SCRIPT_FIELD(Point, x),    SCRIPT_FIELD(Point, y),
            SCRIPT_METHOD(Point, Sum), SCRIPT_METHOD(Point, Turn),
            SCRIPT_CONSTRUCTOR(Point), SCRIPT_CONSTRUCTOR(Point, int32_t, int32_t)};
        Expose<Point>("Zoo.Dog.Point", point); // hangs below another class
        static constexpr ScriptMember toy[] = {SCRIPT_FIELD(Toy, Count), SCRIPT_FIELD(Toy, Marks)};
        Expose<Toy>("Zoo.Toy", toy);
        static constexpr ScriptMember cat[] = {SCRIPT_FIELD(Cat, m_Lives)};
        Expose<Cat, PooledObj>("Zoo.Cat", cat);
        // The flag lets scripts set the described fields; the call for Settings below passes
        // false, and there an assignment fails.
        ExposeFields<Cat, CatState>(CAT_FIELDS, true);
        // Static because its address is handed over below and scripts read Zoo.Settings long after
        // this function has returned.
        static Row s_Row;
        Expose<Row>("Zoo.Row", {});
        ExposeFields<Row>(ROW_FIELDS, true);
        struct Settings {};
        Expose<Settings>("Zoo.Settings", {});
        // With a row given, the fields belong to the class itself, so scripts write
        // Zoo.Settings.Id without an object.
        ExposeFields<Settings>(ROW_FIELDS, false, &s_Row);
    }
    Poodle m_Dog;
};

TEST_F(ExposeTest, WhatScriptsCanDo) {
    // Each entry is an expression that has to be true; steps are wrapped in a function that is
    // called at once. Bones starts as 5, 6: adding 7, setting the first to 1 and removing index 1
    // leaves 1, 7, hence '0=1 1=7 '. The cat's lives go from 9 to 8, and that 8 lands behind the 3
    // in m_Prey. Indexes into C++ lists start at 0, and reading past the end gives nil.
    const char* const lines[] = {
        // inherited members, the object's own class, identity
        "dog.Name == 'poodle' and dog:Legs() == 4",
        "dog:Self() == dog and dog:Self() ~= nil",
        "({[dog] = 1})[dog:Self()] == 1",
        // every digit of an id
        "dog.Guid == '18446744073709551615'",
        "(function() dog.Guid = 12 return dog.Guid == 12 end)()",
        "(function() dog.Guid = '9007199254740993' return dog.Guid == '9007199254740993' end)()",
        // overloads by type
        "dog:Bark(2) == 2 and dog:Bark(3) == 5 and dog:Bark('you') == 'woof you'",
        "dog:Bark(dog) == 'woof poodle'",
        // lists, as live parts of their object and as tables
        "dog:Walk().Count == 2 and #dog:Walk() == 2 and dog:Walk()[1].x == 3 and dog:Walk()[2] == nil",
        "(function() dog.Bones:Add(7) dog.Bones[0] = 1 dog.Bones:RemoveAt(1) local t = '' "
        "for i, bone in dog.Bones:Each() do t = t .. i .. '=' .. bone .. ' ' end return t == '0=1 1=7 ' "
        "end)()",
        "(function() local t = '' for key, trick in dog.Tricks:Each() do t = t .. key .. trick "
        "dog.Tricks:Remove(2) end return t == '1sit3roll' end)()",
        "Zoo.Dog.Same(dog:Walk())[1].x == 3 and Zoo.Dog.Same(dog) == dog",
        "Zoo.Dog.Count({'a', 'b'}) == 2 and Zoo.Dog.Count({}) == 0",
        "Zoo.Dog.Describe({1, 2.5, 'x', true, {3}}) == '21;72.5;8x;1True;9[3];'",
        // copies and constructors
        "(function() local p = Zoo.Dog.Point(1, 2) p.x = 5 return p:Sum() == 7 and tostring(p) == '(5,2)' "
        "end)()",
        "Zoo.Dog.Point.New():Sum() == 0 and dog.Home.y == 8",
        "(function() local p = Zoo.Dog.Point(1, 2) p:Turn() return p == Zoo.Dog.Point(2, 1) end)()",
        "(function() local toy = Zoo.Dog.NewToy() toy.Marks:Add(4) return toy.Marks[0] == 4 end)()",
        // shared records are the real thing, and outlive their list
        "(function() dog.Toys[0].Count = 5 return dog.Toys[0].Count == 5 end)()",
        "(function() dog.Toys:Add(dog.Toys[0]) dog.Toys[1].Count = 6 "
        "return dog.Toys[0].Count == 6 and dog.Toys[0] == dog.Toys[1] end)()",
        "(function() local marks = dog.Toys[0].Marks dog.Toys:Clear() collectgarbage() marks:Add(3) "
        "return marks[0] == 3 end)()",
        "(function() dog.Toys:Add(Zoo.Dog.NewToy()) dog.Toys[1].Count = 7 return dog.Toys[1].Count == 7 "
        "end)()",
        // callbacks
        "(function() dog:OnCome(function(n, s) return n + #s end) return dog:Bark(0) == 4 end)()",
        "(function() local n = 0 local f = function(v) n = n + v end dog:Listen(f) dog:Tell(3) dog:Listen(f) "
        "return n == 3 and dog.m_IsSame end)()",
        // fields, enumerations, statics, described members
        "(function() dog.mood = 1 return dog.mood == 1 end)()",
        "(function() Zoo.Dog.s_Speed = 2 return Zoo.Dog.s_Speed == 2 and Zoo.Dog.c_Max == 9 end)()",
        "Zoo.Settings.Id == 3 and Zoo.Settings.Text == 'three' and Zoo.Settings.Rate == 0.5",
        "Zoo.Settings.Big == '1152921504606846976' and Zoo.Settings.Kind == 1",
        "(function() cat.m_Lives = cat.m_Lives - 1 cat.m_Prey:Add(cat.m_Lives) cat.m_Foe = dog "
        "return cat.m_Prey[1] == 8 and cat.m_Foe == dog end)()",
        "(function() local old = cat.m_Place cat.m_Place = Zoo.Dog.Point(3, 4) return old.x + cat.m_Place.x "
        "== 4 "
        "end)()",
        "(function() row.Id = 4 row.Text = 't' row.Big = '77' row.Kind = 0 "
        "return row.Id == 4 and row.Text == 't' and row.Big == 77 and row.Kind == 0 end)()",
    };
    for (const char* line : lines) {
        // New objects for each line keep its changes away from the next one. The static s_Speed
        // does keep the 2 that a line gives it.
        Poodle dog;
        Cat cat;
        // The dog and the cat go in by address, so scripts work on these very objects; the row
        // goes in by value.
        EXPECT_EQ(Run(std::string("local dog, cat, row = ... assert(") + line + ")", &dog, &cat, Row()), "")
            << line;
    }
}

TEST_F(ExposeTest, WhatScriptsGetWrong) {
    // Pairs of a faulty script and a part of the error it must give. '18446744073709551616' is one
    // more than 64 bits can hold. In the last case the error inside the callback doesn't stop the
    // caller, which goes on to raise its own.
    const std::pair<const char*, const char*> cases[] = {
        {"dog:Bark(1, 2)", "no Bark takes these arguments"},
        {"dog:Bark({})", "no Bark takes these arguments"},
        {"dog:Tell('x')", "Tell: argument 1: a number is needed, not string"},
        {"dog:Tell(0/0)", "Tell: argument 1: an integer is needed, not number"},
        {"dog:Tell()", "Tell needs 1 arguments, not 0"},
        {"dog.Legs()", "Zoo.Animal is needed, not no value"},
        {"dog:Bark(1e300)", "an integer is needed, not number"},
        {"dog.Tell(5, 5)", "Zoo.Dog is needed, not number"},
        {"dog:Fail()", "Fail: std::out_of_range: no more dogs"},
        {"dog.Name = 'x'", "Name of Zoo.Dog can't be set"},
        {"Zoo.Dog.c_Max = 1", "c_Max of the class can't be set"},
        {"print(dog.Tail)", "Zoo.Dog has no member Tail"},
        {"print(Zoo.Dog.Tail)", "the class has no member Tail"},
        {"dog:Walk():Clear()", "this list is only to be read"},
        {"dog:Walk()[1].x = 5", "this Zoo.Dog.Point is a copy: set the whole value instead"},
        {"dog.Home.x = 5", "this Zoo.Dog.Point is a copy"},
        {"dog.Home:Turn()", "this Zoo.Dog.Point is a copy"},
        {"Zoo.Dog.Same({{1}})[0]:Add(2)", "this list is a copy"},
        {"Zoo.Settings.Id = 1", "can't be set"},
        {"Zoo.Animal()", "scripts can't create"},
        {"dog.Guid = '18446744073709551616'", "Guid"},
        {"dog.Guid = 1e300", "Guid: an integer is needed"},
        {"dog:OnCome(5)", "a function is needed"},
        {"getmetatable(dog).__index = nil", "attempt to index"},
        {"getmetatable(Zoo.Dog).__call(5)", "attempt to index"},
        {"dog:Listen(function(v) error('inner') end) dog:Tell(1) error('outer')", "outer"},
    };
    for (const auto& [line, error] : cases) {
        Poodle dog;
        const std::string errors = Run(std::string("local dog = ... ") + line, &dog);
        EXPECT_NE(errors.find(error), std::string::npos) << line << "\n" << errors;
        EXPECT_NE(errors.find("LuaRoot.lua:3:"), std::string::npos) << line << "\n" << errors;
    }
}

TEST_F(ExposeTest, ACallbacksWrongResultIsItsOwn) {
    // The table can't become the int32_t that OnCome expects. That is reported by itself, the
    // callback counts as having returned 0, and the script goes on, so its assert holds.
    const std::string errors =
        Run("local dog = ... dog:OnCome(function() return {} end) assert(dog:Bark(0) == 0)", &m_Dog);
    EXPECT_TRUE(errors.starts_with("client::ScriptError: a number is needed, not table")) << errors;
    EXPECT_EQ(errors.find("assertion"), std::string::npos) << errors;
}

TEST_F(ExposeTest, AnObjectThatIsGoneReadsAsNil) {
    auto dog = std::make_unique<Poodle>();
    // The script picks its step by the event's name. The names "member" and "part" fall through to
    // the last branch, which reads the list kept under that name.
    ASSERT_TRUE(Load("local name, dog = ... if name == 'keep' then "
                     "kept = dog lists = {member = dog.Bones, part = Zoo.Dog.BonesOf(dog)} "
                     "elseif name == 'check' then assert(IsNil(kept) and kept ~= dog and dog ~= nil) "
                     "assert(dog:Bark(kept) == 'woof nobody') elseif name == 'use' then kept:Legs() "
                     "else print(lists[name].Count) end"));
    m_Manager.DispatchEventToL("keep", ValueList{dog.get()});
    dog.reset();
    // A new dog may get the address of the old one. The handle that scripts kept must still read
    // as gone and must not equal the newcomer.
    auto next = std::make_unique<Poodle>(); // takes the place of the old one
    m_Manager.DispatchEventToL("check", ValueList{next.get()});
    EXPECT_EQ(m_Errors.Take(), "");
    m_Manager.DispatchEventToL("use", {});
    EXPECT_NE(m_Errors.Take().find("not an object that is gone"), std::string::npos);
    // Both lists belonged to the deleted dog, one read as a member and one returned by BonesOf;
    // reading either must fail instead of touching freed memory.
    for (const char* list : {"member", "part"}) {
        m_Manager.DispatchEventToL(list, {});
        EXPECT_NE(m_Errors.Take().find("is gone"), std::string::npos) << list;
    }
}

TEST_F(ExposeTest, CallbacksOutliveTheirScriptsWithoutHarm) {
    Poodle dog;
    EXPECT_EQ(Run("local dog = ... dog:Listen(function(v) error('called') end)", &dog), "");
    // The dog still holds a callback into the scripts that are closed here. Calling it must do
    // nothing, also after new scripts are loaded, and dropping it later must not fail either.
    m_Manager.Release();
    dog.Tell(1);
    EXPECT_TRUE(Load(""));
    dog.Tell(1);
    dog.Listen(nullptr);
    EXPECT_EQ(m_Errors.Take(), "");
}

} // namespace
} // namespace client
