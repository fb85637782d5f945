/*
 * Registers the basic classes with the scripts: value records, helper functions, logging, texts,
 * events and the pooled base class. Each group has a function that lists its members in a constant
 * table and hands it to Expose under the name that scripts use. Where a C++ signature doesn't suit
 * a script, a wrapper stands between: ValuesFrom gathers a varying number of arguments into a
 * list, and tuples carry back what C++ returns through references. ExposeFoundations runs the
 * groups and is the one entry from outside, since the rest lies in an unnamed namespace.
 */
#include "config/settings/utils_settings.h"
#include "config/tables/tab_str_dictionary.h"
#include "config/tables/utils_tables.h"
#include "config/text/text_helper.h"
#include "config/text/utils_text.h"
#include "core/log_util.h"
#include "core/math/my_factor.h"
#include "core/math/utils_geometry.h"
#include "core/math/utils_stick_angle.h"
#include "core/pooled_obj.h"
#include "core/utils_hex.h"
#include "event/game_event_dispatch.h"
#include "script/expose.h"
#include "script/exposed/exposed.h"

#include <climits>

namespace client {

namespace {

// The arguments from there on.
ValueList ValuesFrom(lua_State* L, int first, int most = INT_MAX) {
    const int count = Script::ArgumentCount(L);
    // Checked before any value is read. With first 2 and most 7, eight arguments give 8 - 2 = 6
    // and pass as seven values; a ninth gives 7 and throws. With fewer arguments than first, the
    // difference is negative and the list stays empty.
    if (count - first >= most)
        throw ScriptError(Text::Format("no more than {0} values are taken", most));
    ValueList values;
    // Lua counts arguments from 1, so the last one lies at count itself.
    for (int i = first; i <= count; ++i)
        values.push_back(Script::ToValue(L, i));
    return values;
}

// A format and its values, as many as there are.
template <void (*Log)(std::string_view text)>
int LogWith(lua_State* L, const ScriptMember&) {
    const std::string_view format = Script::ToText(L, 1);
    const ValueList values = ValuesFrom(L, 2);
    // Starts as the plain format, which is what gets logged when no values follow. Such a text is
    // not parsed at all, so braces in it appear as written.
    std::string text(format);
    if (!values.empty()) {
        // The assignment happens only after FormatArgs has returned, so text still holds the whole
        // format if it throws. Exceptions not derived from runtime_error pass through, and nothing
        // is logged then.
        try {
            text = Text::FormatArgs(format, values);
        } catch (const std::runtime_error&) { // a bad format is logged as it stands
        }
    }
    Log(text);
    return 0;
}

// For functions that read the Lua stack themselves. Their entries name no parameters, whereas the
// SCRIPT_ macros derive a parameter list from the C++ signature.
constexpr auto ANY = ScriptMemberKind::FUNCTION_OF_ANY;

void ExposeLog() {
    using C = LogUtil;
    // The first four go through LogWith because the number of their values varies. The empty <>
    // picks the form that takes just a text, as LogWith has already put the values in.
    static constexpr ScriptMember members[] = {
        {"ErrorLog", ANY, &LogWith<&LogUtil::ErrorLog<>>},
        {"WarningLog", ANY, &LogWith<&LogUtil::WarningLog<>>},
        {"DebugLog", ANY, &LogWith<&LogUtil::DebugLog<>>},
        {"TextLog", ANY, &LogWith<&LogUtil::TextLog<>>},
        SCRIPT_METHOD(C, GenerateLogName),
        SCRIPT_METHOD(C, LogAI),
        SCRIPT_GETTER(C, LogFileName),
        SCRIPT_FIELD(C, onOutputLog),
        SCRIPT_FIELD(C, m_AILogObjId),
        SCRIPT_FIELD(C, m_AIDebugRate),
        SCRIPT_FIELD(C, m_AIDebugChange),
        SCRIPT_FIELD(C, m_AIDebugOther),
        SCRIPT_FIELD(C, DrawAIPath),
        SCRIPT_FIELD(C, AIPathColor),
        SCRIPT_FIELD(C, DrawAIMoveTarget),
        SCRIPT_FIELD(C, AIMoveTargetColor),
        SCRIPT_FIELD(C, DrawAITargetAltar),
        SCRIPT_FIELD(C, AITargetAltarColor),
        SCRIPT_DELEGATE(OnOutputLog),
    };
    Expose<LogUtil>("Game.LogUtil", members);
}

std::tuple<std::string, std::string> GetSizeUrl(std::string_view data, int32_t miniSize, int32_t bigSize) {
    std::tuple<std::string, std::string> icons;
    // Both texts come back through references. The tuple makes PushResult give them to the script
    // as two results, in the order of its elements.
    TextHelper::GetSizeUrl(data, std::get<0>(icons), std::get<1>(icons), miniSize, bigSize);
    return icons;
}

int GetStrDicByID(lua_State* L, const ScriptMember&) {
    const ValueList values = ValuesFrom(L, 2);
    const auto dicID = static_cast<int32_t>(Script::ToInteger(L, 1));
    // A call with 12 alone uses the overload without values; one with 12, "a" and 5 passes a list
    // of two.
    PushScript(L,
               values.empty() ? TextHelper::GetStrDicByID(dicID) : TextHelper::GetStrDicByID(dicID, values));
    return 1;
}

void ExposeTexts() {
    using C = TextHelper;
    // The macros turn the C++ name into the script name, so renaming a method here also renames it
    // for the scripts. CurLanguage can be read and assigned, the assignment going to
    // SetCurLanguage, while SpriteSuffix has no setter.
    static constexpr ScriptMember members[] = {
        SCRIPT_METHOD(C, GetLanguageString),
        {"GetStrDicByID", ANY, &GetStrDicByID},
        SCRIPT_METHOD(C, GetLaunchTipByID),
        SCRIPT_METHOD(C, MySplit),
        SCRIPT_METHOD(C, GetStrFilter),
        SCRIPT_METHOD(C, GetStrCharNum),
        SCRIPT_METHOD(C, GetStrTextNum),
        SCRIPT_METHOD(C, GetStrTextWithNum),
        SCRIPT_METHOD(C, GetColorByString),
        SCRIPT_METHOD(C, GetFormatTimeHHMMSS),
        SCRIPT_METHOD(C, GetFromatTimeMMSS),
        SCRIPT_METHOD(C, GetStrAnsiDateTime),
        SCRIPT_METHOD(C, GetStrWord2Time),
        SCRIPT_METHOD(C, ConvertLargeNumToString),
        SCRIPT_METHOD(C, ConvertLargeNumToString_10w),
        SCRIPT_METHOD(C, GetFileSizeStr),
        SCRIPT_METHOD(C, GetDownloadSpeedStr),
        SCRIPT_METHOD(C, GetRandomName),
        SCRIPT_METHOD(C, GetName),
        SCRIPT_METHOD(C, TryGetIntValueByParseStr),
        SCRIPT_METHOD(C, TryGetStrValueByParseStr),
        SCRIPT_METHOD(C, TryGetMyFactorValueByParseStr),
        SCRIPT_METHOD(C, LoadMyFactorArrayStr),
        SCRIPT_METHOD(C, LoadIntArrayStr),
        SCRIPT_METHOD(C, LoadIntDictStr),
        SCRIPT_METHOD(C, LoadStringDictStr),
        SCRIPT_METHOD(C, GetFilterString),
        SCRIPT_CALL(C, "GetSizeUrl", &GetSizeUrl),
        SCRIPT_METHOD(C, GetReleaseTimeLiftHour),
        SCRIPT_PROPERTY(C, CurLanguage, SetCurLanguage),
        SCRIPT_GETTER(C, SpriteSuffix),
    };
    Expose<TextHelper>("Game.TextHelper", members);
}

int DispatchEventToL(lua_State* L, const ScriptMember&) {
    // The first argument is the event's text, so the values begin at 2. An eighth value throws
    // before anything is dispatched.
    const ValueList values = ValuesFrom(L, 2, 7);
    GameEventDispatch::DispatchEventToL(Script::ToText(L, 1), Args(values));
    return 0;
}

int DispatchEventToLWithLuaTabName(lua_State* L, const ScriptMember&) {
    // Two texts come first here, so the values begin at 3 and at most four fit: a seventh argument
    // gives 7 - 3 = 4 and throws.
    const ValueList values = ValuesFrom(L, 3, 4);
    GameEventDispatch::DispatchEventToLWithLuaTabName(Script::ToText(L, 1), Script::ToText(L, 2),
                                                      Args(values));
    return 0;
}

void ExposeEvents() {
    using C = GameEventDispatch;
    // Both DispatchEventToC entries share one script name. The signature is needed to choose
    // between the overloads, and it describes the last parameter as a list in the first entry and
    // as any value in the second.
    static constexpr ScriptMember members[] = {
        SCRIPT_OVERLOAD(C, DispatchEventToC, void(std::string_view, Args)),
        SCRIPT_OVERLOAD(C, DispatchEventToC, void(std::string_view, const Value&)),
        SCRIPT_METHOD(C, DispatchEventToCGuide),
        {"DispatchEventToL", ANY, &DispatchEventToL},
        {"DispatchEventToLWithLuaTabName", ANY, &DispatchEventToLWithLuaTabName},
    };
    Expose<GameEventDispatch>("Game.Events.GameEventDispatch", members);
}

// Plain records that members of other classes take and return.
void ExposeRecords() {
    // These tables are static because Expose takes them as a span, which refers to the entries
    // without owning them.
    static constexpr ScriptMember color[] = {SCRIPT_FIELD(Color, r), SCRIPT_FIELD(Color, g),
                                             SCRIPT_FIELD(Color, b), SCRIPT_FIELD(Color, a),
                                             SCRIPT_CONSTRUCTOR(Color, float, float, float, float)};
    Expose<Color>("Color", color);
    static constexpr ScriptMember vector2[] = {SCRIPT_FIELD(Vector2, x), SCRIPT_FIELD(Vector2, y),
                                               SCRIPT_CONSTRUCTOR(Vector2, float, float)};
    Expose<Vector2>("Vector2", vector2);
    static constexpr ScriptMember vector3[] = {SCRIPT_FIELD(Vector3, x), SCRIPT_FIELD(Vector3, y),
                                               SCRIPT_FIELD(Vector3, z),
                                               SCRIPT_CONSTRUCTOR(Vector3, float, float, float)};
    Expose<Vector3>("Vector3", vector3);
    // The two fields have no setter, so a script that wants another value constructs a new
    // MyFactor.
    static constexpr ScriptMember factor[] = {SCRIPT_READONLY_FIELD(MyFactor, nom),
                                              SCRIPT_READONLY_FIELD(MyFactor, den),
                                              SCRIPT_METHOD(MyFactor, roundInt),
                                              SCRIPT_METHOD(MyFactor, ceilInt),
                                              SCRIPT_METHOD(MyFactor, floorInt),
                                              SCRIPT_METHOD(MyFactor, single),
                                              SCRIPT_CONSTRUCTOR(MyFactor, int64_t, int64_t)};
    Expose<MyFactor>("Game.MyFactor", factor);
    static constexpr ScriptMember int3[] = {SCRIPT_FIELD(MyInt3, x), SCRIPT_FIELD(MyInt3, y),
                                            SCRIPT_FIELD(MyInt3, z),
                                            SCRIPT_CONSTRUCTOR(MyInt3, int32_t, int32_t, int32_t)};
    Expose<MyInt3>("Game.MyInt3", int3);
    static constexpr ScriptMember int2[] = {SCRIPT_FIELD(MyInt2, x), SCRIPT_FIELD(MyInt2, y),
                                            SCRIPT_CONSTRUCTOR(MyInt2, int32_t, int32_t)};
    Expose<MyInt2>("Game.MyInt2", int2);
}

MyFactor TryGetValueInArrayOverLast(const std::vector<MyFactor>& array, int32_t nIndex, MyFactor value) {
    // The parameter is a copy that serves as both input and output: if the call leaves it alone,
    // the script gets back the value it passed in.
    Utils::TryGetValueInArrayOverLast(array, nIndex, value);
    return value;
}

std::tuple<bool, std::string> GetIconData(int32_t iconType, int32_t iconId, const std::string& socialIconUrl,
                                          bool squareMode, bool isLocal, const Value& /*url*/) {
    std::string url;
    // isLocal goes in as the script's argument, and both it and url are returned as they stand
    // after the call. The unnamed last parameter only keeps its place in the argument list: its
    // value is not used, and url starts empty.
    Utils::GetIconData(iconType, iconId, socialIconUrl, squareMode, isLocal, url);
    return {isLocal, url};
}

// The bridge adds those of the higher layers.
void ExposeUtils() {
    // Expose registers members under a type, which a namespace can't supply, so this empty struct
    // takes its place. No object of it is needed, as the functions below have no receiver.
    struct C {};
    // GetHorizontalDistance and CalculateHorizontalDegAngle are each listed twice, once for
    // Vector3 with a float result and once for MyInt3 with a MyFactor; without a signature the
    // name would be ambiguous.
    static constexpr ScriptMember members[] = {
        SCRIPT_FUNCTION(Utils, GetAngleByPos),
        SCRIPT_FUNCTION(Utils, FormatAngle),
        SCRIPT_FUNCTION(Utils, GetAngleAreaIndex),
        SCRIPT_FUNCTION(Utils, IsSameFloat),
        SCRIPT_FUNCTION(Utils, IsSameVector3),
        SCRIPT_FUNCTION(Utils, GetVec3ByAngle),
        SCRIPT_FUNCTION(Utils, GetDistance),
        SCRIPT_FUNCTION(Utils, GetHorizontalDistance, float(Vector3, Vector3)),
        SCRIPT_FUNCTION(Utils, GetHorizontalDistance, MyFactor(MyInt3, MyInt3)),
        SCRIPT_FUNCTION(Utils, GetHorizontalSqrDistance),
        SCRIPT_FUNCTION(Utils, GetHorizontalIntDistance),
        SCRIPT_FUNCTION(Utils, CalculateHorizontalDegAngle, float(Vector3, Vector3)),
        SCRIPT_FUNCTION(Utils, CalculateHorizontalDegAngle, MyFactor(MyInt3, MyInt3)),
        SCRIPT_FUNCTION(Utils, CalculateHorizontalAbsDegAngle),
        SCRIPT_FUNCTION(Utils, GetRandomMyInt2PosExpectOrigin),
        SCRIPT_FUNCTION(Utils, GetRandomMyInt3PosExpectOrigin),
        SCRIPT_FUNCTION(Utils, GetRandomPosByCircle),
        SCRIPT_FUNCTION(Utils, CalculateIsTargetInCircle),
        SCRIPT_FUNCTION(Utils, CalculateIsTargetInSector),
        SCRIPT_FUNCTION(Utils, CalculateIsTargetInRecangle),
        SCRIPT_FUNCTION(Utils, CalArcLength),
        SCRIPT_FUNCTION(Utils, GetSynchronizeNumber),
        SCRIPT_FUNCTION(Utils, GetSpeedRate),
        SCRIPT_CALL(C, "TryGetValueInArrayOverLast", &TryGetValueInArrayOverLast),
        SCRIPT_FUNCTION(Utils, VerifyNickname),
        SCRIPT_FUNCTION(Utils, VerifyNicknameFirstCharacter),
        SCRIPT_FUNCTION(Utils, CheckVerifyInfo),
        SCRIPT_FUNCTION(Utils, CheckChatMsgInfo),
        SCRIPT_FUNCTION(Utils, IsNullOrWhiteSpace),
        SCRIPT_FUNCTION(Utils, GetColorForHex),
        SCRIPT_FUNCTION(Utils, GetIntForHex),
        SCRIPT_FUNCTION(Utils, GetHungerColor),
        SCRIPT_FUNCTION(Utils, GetRankByScore),
        SCRIPT_CALL(C, "GetIconData", &GetIconData),
    };
    Expose<C>("Game.Utils", members);
}

} // namespace

void ExposeFoundations() {
    ExposeRecords();
    ExposeUtils();
    ExposeLog();
    ExposeTexts();
    ExposeEvents();
    // PooledObj is the one pooled class that Expose accepts without a named base. Classes that
    // name it as theirs let scripts find these members through it, so they need not list them
    // again.
    static constexpr ScriptMember pooled[] = {SCRIPT_METHOD(PooledObj, Alloc),
                                              SCRIPT_METHOD(PooledObj, Release),
                                              SCRIPT_GETTER(PooledObj, IsValid)};
    Expose<PooledObj>("Game.PooledObj", pooled);
}

} // namespace client
