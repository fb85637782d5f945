#pragma once

#include "engine/render/text_layout.h"
#include "engine/scene/callback.h"
#include "ui/toolkit/ui_widget.h"

namespace client {

// What becomes of a text that doesn't fit: it shrinks; it is cut at the lower edge; or the widget takes its
// size, or only its height.
CLIENT_ENUM(UIOverflow, SHRINK_CONTENT, CLAMP_CONTENT, RESIZE_FREELY, RESIZE_HEIGHT);
CLIENT_ENUM(UITextEffect, NONE, SHADOW, OUTLINE);

// Shows a text. "[ff0000]" colours what follows and "[-]" ends that; lines break between words.
class UILabel : public UIWidget {
    CLIENT_COMPONENT(UILabel, UIWidget)
public:
    const std::string& GetText() const { return m_Text; }
    void SetText(const std::string& text) { Set(m_Text, text); }
    int32_t FontSize() const { return m_FontSize; }
    void SetFontSize(int32_t size) { Set(m_FontSize, size); }
    void SetCodes(bool hasCodes) { Set(m_HasCodes, hasCodes); } // else "[-]" is text like all else
    void SetOverflow(UIOverflow overflow) { Set(m_Overflow, overflow); }
    TextAlign Align() const { return m_Align; }
    void SetAlign(TextAlign align) { Set(m_Align, align); }
    void SetEffect(UITextEffect effect, Color color) {
        Set(m_Effect, effect);
        Set(m_EffectColor, color);
    }

    void CopyLook(const UILabel& other); // its font, colours and effects

    // As it is shown: without colours, and with a line end wherever one breaks.
    std::string ProcessedText();
    int32_t LineCount();
    Vector2 PrintedSize(); // in the interface's units

    // Only so many characters show, as while a text is being written; -1 shows all.
    void SetVisibleCount(int32_t count) { Set(m_VisibleCount, count); }
    int32_t CharacterCount() const;
    // Where a line's upper edge stands before a character, relative to the node.
    Vector2 CaretPosition(int32_t character);
    int32_t CharacterAt(Vector2 point); // nearest to a point, likewise
    float LineHeight();
    // Under some of its characters, in each line where they stand: from its left end, likewise, and how long.
    struct Line {
        Vector2 start;
        float length;
    };
    std::vector<Line> LinesUnder(int32_t begin, int32_t end);
    void UpdateSize() override;

protected:
    void Fill(WidgetShape& shape, WidgetLook& look, Color color) override;
    bool IsOutdated(float pixelsPerUnit) override;

private:
    struct Plain {
        std::u32string characters;
        std::vector<Color> colors; // of each, to be multiplied with the widget's
    };
    Plain ReadCodes() const;
    Font* FindFont();
    // Lays out what fits, in letters as large as they show. What is laid out already stays.
    void Lay(Font& font);
    TextLayout LayOut(Font& font, int32_t letterSize) const;
    Vector2 Origin() const;                                    // of the layout's upper left corner
    bool IsInSight() const;                                    // whether its panel shows any of it
    void AddAllLetters(WidgetShape& shape, Color color) const; // with the effect behind them
    void AddLetters(WidgetShape& shape, Color color, Vector2 shift, bool isEffect) const;

    std::string m_Text;
    std::shared_ptr<Font> m_Font; // none: the client's own
    int32_t m_FontSize = 24;
    bool m_HasCodes = true;
    UIOverflow m_Overflow = UIOverflow::SHRINK_CONTENT;
    TextAlign m_Align = TextAlign::CENTER;
    UISide m_Anchor = UISide::CENTER; // where in the widget the text stands, from top to bottom
    float m_LineSpacing = 1;
    int32_t m_MaxLineCount = 0; // 0: as many as there are
    UITextEffect m_Effect = UITextEffect::NONE;
    Color m_EffectColor{0, 0, 0, 1};
    Vector2 m_EffectDistance{1, 1};
    int32_t m_VisibleCount = -1;

    // What the layout follows from, besides the text.
    struct Setting {
        const Font* font = nullptr;
        int32_t fontSize = 0, width = 0, height = 0;
        float pixelsPerUnit = 0, lineSpacing = 0;
        bool hasCodes = false;
        UIOverflow overflow{};
        TextAlign align{};
        bool operator==(const Setting&) const = default;
    };
    Setting CurrentSetting(const Font& font) const;

    Plain m_Plain;
    TextLayout m_Layout;
    std::string m_LaidText;
    Setting m_LaidSetting;
    float m_Unit = 1; // of the interface, for each of the letters' pixels
    int32_t m_LetterSize = 0;
    float m_PixelsPerUnit = 1;
    bool m_IsFontMissing = false;
    int32_t m_AtlasCount = 0;    // of the font, when its letters were last asked for
    bool m_IsOutOfSight = false; // so they weren't
};

// Writes a label's text letter by letter each time it is switched on.
class TypewriterEffect : public Component {
    CLIENT_COMPONENT(TypewriterEffect, Component)
public:
    int32_t m_CharsPerSecond = 20;
    Callbacks m_OnFinished;

    void ResetToBeginning() { m_Written = 0; }
    void Finish(); // shows all at once

    void OnEnable() override { ResetToBeginning(); }
    void OnDisable() override;
    void Animate() override;

private:
    float m_Written = 0;
};

} // namespace client
