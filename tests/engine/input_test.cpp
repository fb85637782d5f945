#include "engine/input/input.h"

#include <gtest/gtest.h>

namespace client {

class InputTest : public testing::Test {
protected:
    void SetUp() override { Input::Reset(); }

    // What the next frame sees, as in "0 began 5,5".
    static std::string Frame() {
        Input::Update();
        constexpr const char* PHASES[] = {"began", "moved", "stays", "ended", "cancelled"};
        std::string text;
        for (const Touch& touch : Input::Touches())
            text += (text.empty() ? "" : "; ") + std::to_string(touch.fingerId) + " " +
                    PHASES[int(touch.phase)] + " " + std::to_string(int(touch.position.x)) + "," +
                    std::to_string(int(touch.position.y));
        return text;
    }
};

TEST_F(InputTest, ATouchShowsItsWholeLifeFrameByFrame) {
    Input::OnTouch(77, TouchPhase::BEGAN, {1, 1});
    Input::OnTouch(77, TouchPhase::MOVED, {2, 2});
    EXPECT_EQ(Frame(), "0 began 1,1"); // where a stick is measured from
    EXPECT_EQ(Frame(), "0 moved 2,2");
    EXPECT_EQ(Frame(), "0 stays 2,2");
    Input::OnTouch(77, TouchPhase::MOVED, {3, 3});
    Input::OnTouch(77, TouchPhase::MOVED, {5, 5});
    EXPECT_EQ(Frame(), "0 moved 5,5");
    EXPECT_EQ(Input::Touches()[0].deltaPosition, (Vector2{3, 3}));
    Input::OnTouch(77, TouchPhase::ENDED, {5, 5});
    EXPECT_EQ(Frame(), "0 ended 5,5");
    EXPECT_EQ(Frame(), "");
}

TEST_F(InputTest, TapsWithinOneFrameAreAllSeen) {
    for (float x : {1.0f, 2.0f}) {
        Input::OnTouch(5, TouchPhase::BEGAN, {x, 0});
        Input::OnTouch(5, TouchPhase::ENDED, {x, 0});
    }
    EXPECT_EQ(Frame(), "0 began 1,0");
    EXPECT_EQ(Frame(), "0 ended 1,0");
    EXPECT_EQ(Frame(), "0 began 2,0");
    EXPECT_EQ(Frame(), "0 ended 2,0");
    EXPECT_EQ(Frame(), "");
}

TEST_F(InputTest, TheMouseIsOneMoreFinger) {
    Input::OnTouch(900, TouchPhase::BEGAN, {1, 1});
    Input::OnMouseMove({7, 8}); // without its button it touches nothing
    EXPECT_EQ(Frame(), "0 began 1,1");
    Input::OnMouseButton(0, true);
    EXPECT_EQ(Frame(), "0 stays 1,1; 1 began 7,8");
    EXPECT_TRUE(Input::GetMouseButtonDown(0));
    Input::OnTouch(900, TouchPhase::ENDED, {1, 1});
    Frame();
    Input::OnTouch(901, TouchPhase::BEGAN, {2, 2});
    EXPECT_EQ(Frame(), "1 stays 7,8; 0 began 2,2");
}

TEST_F(InputTest, KeysTellPressesAndReleases) {
    Input::OnKey(KeyCode::ESCAPE, true);
    Input::OnKey(KeyCode::ESCAPE, false);
    Input::OnKey(Key('w'), true);
    Frame();
    EXPECT_TRUE(Input::GetKeyDown(KeyCode::ESCAPE) && Input::GetKeyUp(KeyCode::ESCAPE));
    EXPECT_FALSE(Input::GetKey(KeyCode::ESCAPE));
    Input::OnKey(Key('w'), true); // the key repeats while it is held
    Frame();
    EXPECT_TRUE(Input::GetKey(Key('w')));
    EXPECT_FALSE(Input::GetKeyDown(Key('w')));
}

// What somebody who writes sees of one frame: "<8>" is a key, "(ni)" what an input method has made of the
// keys.
static std::string Strokes() {
    Input::Update();
    std::string text;
    while (const std::optional<Stroke> stroke = Input::TakeStroke())
        text += stroke->kind == StrokeKind::TEXT          ? stroke->text
                : stroke->kind == StrokeKind::COMPOSITION ? "(" + stroke->text + ")"
                                                          : "<" + std::to_string(int(stroke->key)) + ">";
    return text;
}
static void Press(KeyCode key) {
    Input::OnKey(key, true);
    Input::OnKey(key, false);
}

TEST_F(InputTest, KeysAndWordsKeepTheirOrder) {
    Input::OnText("teh");
    Press(KeyCode::BACKSPACE);
    Press(KeyCode::BACKSPACE);
    Input::OnText("h");
    Input::OnText("é");
    EXPECT_EQ(Strokes(), "teh<8><8>hé");
    Input::OnKey(KeyCode::BACKSPACE, true);
    Input::OnKey(KeyCode::BACKSPACE, true); // held
    EXPECT_EQ(Strokes(), "<8><8>");
    EXPECT_EQ(Strokes(), "");
}

TEST_F(InputTest, WhileOneComposesKeysBelongToTheInputMethod) {
    Input::SetTyping(true);
    Input::OnComposition("你", 1);
    EXPECT_EQ(Strokes(), "(你)");
    Press(KeyCode::ESCAPE);
    EXPECT_EQ(Strokes(), "");
    EXPECT_FALSE(Input::GetKeyDown(KeyCode::ESCAPE) || Input::GetKeyUp(KeyCode::ESCAPE));
    Press(KeyCode::BACKSPACE); // empties it
    Input::OnComposition("", 0);
    EXPECT_EQ(Strokes(), "()");

    // On a slow picture the words arrive after the keys that were pressed behind them.
    Input::OnComposition("你好", 2);
    Strokes();
    Press(KeyCode::BACKSPACE);
    Press(KeyCode::RETURN);
    Input::OnText("你好");
    Input::OnComposition("", 0);
    EXPECT_EQ(Strokes(), "你好<8><13>()");
    EXPECT_TRUE(Input::GetKeyDown(KeyCode::RETURN));
}

// The system tells at once what a key writes, and only then what the method has made of those before it.
TEST_F(InputTest, AKeysTextStaysBehindTheSyllableThatItEnds) {
    Input::SetTyping(true);
    const auto pressSpace = [] {
        Input::OnComposition("글", 1);
        Strokes();
        Input::OnKey(KeyCode::SPACE, true);
        Input::OnText(" ");
    };
    pressSpace();
    Input::OnText("글");
    Input::OnComposition("", 0);
    Input::OnComposition("ㅇ", 1); // the next key
    EXPECT_EQ(Strokes(), "글<32> ()(ㅇ)");
    pressSpace();
    Input::OnComposition("", 0); // some methods take it back before they write it
    Input::OnText("글");
    EXPECT_EQ(Strokes(), "()글<32> ");
    pressSpace();
    Input::OnText("가"); // "가나", of which the last letter was written in the same frame
    Input::OnComposition("나", 1);
    Input::OnText("나");
    Input::OnComposition("", 0);
    EXPECT_EQ(Strokes(), "가(나)나<32> ()");
    pressSpace();
    EXPECT_EQ(Strokes(), ""); // others answer later
    Input::OnText("글");
    EXPECT_EQ(Strokes(), "글 ");
    pressSpace();
    Input::Release();
    EXPECT_EQ(Strokes(), "글 ");
    pressSpace();
    Input::OnComposition("", 0);
    EXPECT_EQ(Strokes(), "() ");
}

TEST_F(InputTest, ACompositionThatWasTakenIsNotWrittenAgain) {
    Input::SetTyping(true);
    for (const bool isWritten : {false, true}) { // the method may write it, too
        Input::OnComposition("한", 1);
        Strokes();
        Input::Release(); // the window loses the keyboard
        Input::OnComposition("", 0);
        if (isWritten)
            Input::OnText("한");
        EXPECT_EQ(Strokes(), "한()");
    }
    Input::OnComposition("한", 1);
    Strokes();
    Input::SetTyping(false);
    Strokes();
    Press(KeyCode::ESCAPE);
    Strokes();
    EXPECT_TRUE(Input::GetKeyUp(KeyCode::ESCAPE));
    Input::SetTyping(true); // only now it hears of what was written then
    Input::OnText("한");
    EXPECT_EQ(Strokes(), "");
    Input::OnText("한");
    EXPECT_EQ(Strokes(), "한");

    // What he writes himself is no method's, even if it is the same.
    for (const bool isForgotten : {false, true}) {
        Input::OnComposition("n", 1);
        Strokes();
        Input::EndComposition();
        if (isForgotten)
            Input::OnComposition("", 0);
        else
            Input::OnKey(Key('n'), true);
        if (isForgotten)
            Strokes();
        Input::OnText("n");
        EXPECT_EQ(Strokes(), isForgotten ? "n" : "<110>n");
    }
}

TEST_F(InputTest, LosingTheScreenTakesEverythingBack) {
    Input::OnTouch(5, TouchPhase::BEGAN, {1, 1});
    Input::OnKey(Key('w'), true);
    Frame();
    Input::OnTouch(6, TouchPhase::BEGAN, {2, 2}); // no frame has seen it yet
    Input::OnKey(Key('w'), false);                // as the system has it
    Input::Release();
    EXPECT_EQ(Frame(), "0 cancelled 1,1; 1 began 2,2");
    EXPECT_FALSE(Input::GetKey(Key('w')) || Input::GetKeyUp(Key('w')));
    EXPECT_EQ(Frame(), "1 cancelled 2,2");
    EXPECT_EQ(Frame(), "");
}

// Back and away again before the next picture, with taps from before: each touch is taken back once.
TEST_F(InputTest, LosingTheScreenAgainAndAgainAddsNothing) {
    for (int32_t i = 0; i < 3; ++i)
        for (const TouchPhase phase : {TouchPhase::BEGAN, TouchPhase::ENDED})
            Input::OnTouch(5, phase, {1, 1});
    Input::OnTouch(6, TouchPhase::BEGAN, {2, 2});
    for (int32_t i = 0; i < 12; ++i)
        Input::Release();
    for (const char* both : {"0 began 1,1; 1 began 2,2", "0 ended 1,1; 1 cancelled 2,2"})
        EXPECT_EQ(Frame(), both);
    for (int32_t i = 0; i < 2; ++i)
        for (const char* tap : {"0 began 1,1", "0 ended 1,1"})
            EXPECT_EQ(Frame(), tap);
    EXPECT_EQ(Frame(), "");
}

} // namespace client
