/*
 * Writes into a text field as a keyboard or an input method would and checks its value, its label
 * and its caret. Text, compositions and keys are handed to Input, where they wait for the next
 * frame; the field then works them off in the order they came. Write and Compose run that frame
 * themselves, Press does not, so several keys and a text can fall into one frame. Write with an
 * empty text therefore serves to run a frame and read the value.
 */
#include "ui/toolkit/ui_input.h"

#include "engine/render/text_shaper.h"
#include "ui/toolkit_fixture.h"

namespace client {

class UIInputTest : public ToolkitTest {
protected:
    // The label is set and a frame has passed before the field is selected, so the tests begin
    // with a field that is ready to take text.
    UIInputTest() {
        m_Label = Add<UILabel>("label", {}, {300, 20});
        m_Label->SetAlign(TextAlign::LEFT);
        m_Input = m_Label->GetNode()->AddComponent<UIInput>();
        m_Input->m_Label = m_Label;
        Frames();
        m_Input->SetSelected(true);
    }
    std::string Write(std::string_view text) {
        Input::OnText(text);
        Frames();
        return m_Input->Value();
    }
    // Places the composition's caret at its end, counted in characters and not in bytes.
    void Compose(std::string_view text) {
        Input::OnComposition(text, int32_t(TextLayout::Characters(text).size()));
        Frames();
    }
    // Goes down and up without a frame between, and the field must notice it all the same.
    static void Press(KeyCode key) {
        Input::OnKey(key, true);
        Input::OnKey(key, false);
    }

    UILabel* m_Label;
    UIInput* m_Input;
};

TEST_F(UIInputTest, FollowsCorrectionsWithinOneFrame) {
    Write("teh");
    Press(KeyCode::BACKSPACE);
    Press(KeyCode::BACKSPACE);
    // Both backspaces and "he" share a frame. Taken in order they leave "t" and make "the"; with
    // the text first, "tehhe" would lose its last two letters and be "teh" again.
    EXPECT_EQ(Write("he"), "the");

    // What follows the return key is the next line's.
    m_Input->m_OnSubmit.Add(MyAction<>([this] {
        Log(m_Input->Value());
        m_Input->SetValue("");
        m_Input->SetSelected(true);
    }));
    // Three inputs in one frame: "y" still belongs to the submitted line, the composition after
    // the return key to the emptied one.
    Input::OnText("y");
    Press(KeyCode::RETURN);
    Input::OnComposition("年", 1);
    EXPECT_EQ(Frames(), "they");
    EXPECT_EQ(m_Input->Value(), "");
    EXPECT_EQ(m_Label->GetText(), "年");
}

TEST_F(UIInputTest, ShowsWhatIsBeingComposed) {
    m_Input->m_CharacterLimit = 4;
    Write("ab");
    Press(KeyCode::LEFT);
    // No frame has run since the left key, so this is still the place behind "ab".
    const float before = Input::TextPlace().x;
    Compose("nihao");
    EXPECT_EQ(m_Label->GetText(), "anihaob"); // though there is room for two of them
    EXPECT_EQ(m_Input->Value(), "ab");
    // The composition begins behind "a", and that is the place told, not its end, which lies
    // further right.
    EXPECT_LT(Input::TextPlace().x, before);
    EXPECT_GT(Input::TextPlace().height, 20); // in pixels
    m_Panel->GetNode()->SetLocalPosition({50, 0, 0});
    const float place = Input::TextPlace().x;
    Frames();
    // The panel moved by 50 units, which are 100 pixels.
    EXPECT_NEAR(Input::TextPlace().x, place + 100, 1);
    Compose("");
    EXPECT_EQ(m_Label->GetText(), "ab");
    Compose("你好吗");
    // The limit is 4 and "ab" takes two, so the first two of the three characters go in and the
    // last is dropped.
    EXPECT_EQ(Write("你好吗"), "a你好b");
}

TEST_F(UIInputTest, KeepsACompositionThatIsLeft) {
    Write("한");
    Compose("글");
    // The label is 20 high around 0, so this tap misses it and takes the selection away.
    Tap({0, 100}); // elsewhere, as on the button that sends it
    EXPECT_EQ(m_Input->Value(), "한글");
    EXPECT_FALSE(m_Input->IsSelected());

    m_Input->SetSelected(true);
    Compose("글");
    m_Label->GetNode()->SetActive(false); // its panel closes
    Frames();
    EXPECT_FALSE(Input::IsComposing());
}

// A slow frame brings both at once.
TEST_F(UIInputTest, KeepsWhatWasWrittenJustBeforeItIsLeft) {
    // Runs no frame, so the text and the touch that ends the selection reach the field together.
    Input::OnText("a");
    Tap({0, 100}); // elsewhere
    EXPECT_EQ(m_Input->Value(), "a");
    EXPECT_FALSE(m_Input->IsSelected());

    m_Input->SetSelected(true);
    Input::OnText("b");
    Input::SetTyping(false); // a phone's keyboard writes its last word as it closes
    Frames();
    EXPECT_EQ(m_Input->Value(), "ab");
    EXPECT_FALSE(m_Input->IsSelected());
}

TEST_F(UIInputTest, TakesLettersOfManyCharactersAsOne) {
    m_Input->m_CharacterLimit = 6;
    // Counted in characters: 1 for "a", 2 for the thumb and its tone, 2 for the first flag, 5 in
    // all. The second flag needs 2 where 1 is left, so the whole of it stays out.
    EXPECT_EQ(Write("a👍🏽🇫🇷🇩🇪"), "a👍🏽🇫🇷"); // half a flag would be left
    Press(KeyCode::LEFT);
    Press(KeyCode::LEFT);
    EXPECT_EQ(Write("b"), "ab👍🏽🇫🇷");
    // Takes the thumb together with its tone, in one press.
    Press(KeyCode::DELETE);
    EXPECT_EQ(Write(""), "ab🇫🇷");
}

// Persian keyboards write U+200C with Shift and the space bar.
TEST_F(UIInputTest, TakesLettersThatDoNotShow) {
    m_Input->m_CharacterLimit = 3;
    // Each of these is a single character, so with the two of "می" the field is exactly full.
    for (const std::string letter :
         {"\u200b", "\u200c", "\u200d", "\u200e", "\u200f", "\u00ad", "\ufe0f", "\u0301", "\u2067"}) {
        m_Input->SetValue("");
        Write(letter);
        // The caret ends up at the beginning, and what is written next must stand before the mark.
        for (const KeyCode key : {KeyCode::LEFT, KeyCode::RIGHT, KeyCode::HOME})
            Press(key);
        EXPECT_EQ(Write("می"), "می" + letter);
        EXPECT_EQ(Write(letter), "می" + letter); // it is full
        Press(KeyCode::END);
        // Removes the mark alone, not the letter in front of it.
        Press(KeyCode::BACKSPACE);
        EXPECT_EQ(Write(""), "می");
    }
}

TEST_F(UIInputTest, KeepsTheCaretAndTheEdgeBetweenLetters) {
    Write("\u200c");
    Press(KeyCode::HOME);
    Write("ab"); // to which it belongs now
    // "a", "b" and U+200C are three characters. The caret may not stay at 2, between "b" and the
    // mark that now belongs to it.
    EXPECT_EQ(m_Label->GetNode()->Find("Bar")->LocalPosition().x, m_Label->CaretPosition(3).x);

    std::string text;
    for (int32_t i = 0; i < 40; ++i)
        text += "🇫🇷";
    // Every "i" pushes the text a little further through the label's left edge, so the cut falls
    // at different places within a flag.
    for (int32_t i = 0; i < 20; ++i) {
        m_Input->SetValue(text += "i");
        EXPECT_THAT(m_Label->GetText(), testing::StartsWith("🇫🇷")); // not with half a flag
        EXPECT_LT(m_Label->GetText().size(), text.size());
    }
}

TEST_F(UIInputTest, TapsAndArrowsFindEachPlaceBetweenLetters) {
    const std::string joined[] = {"لا إله", "क्ष त्र", "กำ", "a\u2060b", "👍🏽🇩🇪", "x☎️", "1️⃣2️⃣", "🤷‍♂️"};
    for (const std::string& text : joined) {
        const std::u32string characters = TextLayout::Characters(text);
        // The first text runs from right to left: its end is at the left, and the left key leads
        // forward.
        const bool isFromRight = text == joined[0];
        m_Input->SetValue("");
        Write(text);
        // The label reaches from -150 to 150, so this is just inside its edge. The "!" then shows
        // whether the caret went behind the last letter.
        Tap({isFromRight ? -149.0f : 149.0f, 0}); // behind it
        EXPECT_EQ(Write("!"), text + "!");
        Press(KeyCode::BACKSPACE);
        Press(KeyCode::HOME);
        Write("");
        const auto caret = [this] { return m_Label->GetNode()->Find("Bar")->LocalPosition().x; };
        // The first bound is where the caret stands already, so there is one press fewer than
        // there are bounds.
        for (size_t letter = 1; letter < ShapedLine::LetterBounds(characters).size(); ++letter) {
            const float before = caret();
            Press(isFromRight ? KeyCode::LEFT : KeyCode::RIGHT);
            Write("");
            EXPECT_EQ(caret() < before, isFromRight) << text << " " << letter;
            // Needed besides the check above, which a caret that does not move would pass in texts
            // from left to right.
            EXPECT_NE(caret(), before) << text << " " << letter;
        }
    }
}

TEST_F(UIInputTest, IsLeftWhenThePhonesKeyboardIsClosed) {
    Input::SetTyping(false);
    Frames();
    EXPECT_FALSE(m_Input->IsSelected());
    for (int32_t i = 0; i < 2; ++i) {
        Tap({0, 0});
        EXPECT_TRUE(m_Input->IsSelected() && Input::IsTyping());
        // Runs no frame, so in the second round the closing and the tap arrive together, and the
        // tap has to win.
        Input::SetTyping(false); // and touches it in the same frame
    }
}

TEST_F(UIInputTest, ArrowsGoWhereTheyPoint) {
    Write("שלום");
    // The caret stands at the left end, behind the last letter, and moves to the right of it. So
    // "x" lands before that letter.
    Press(KeyCode::RIGHT); // back towards its beginning
    EXPECT_EQ(Write("x"), "שלוxם");
    m_Input->SetValue("abc");
    Press(KeyCode::LEFT);
    EXPECT_EQ(Write("x"), "abxc");
}

} // namespace client
