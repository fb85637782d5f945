/*
 * Tests the text helpers: formatting with placeholders, parsing, letter case and cutting. Parsing
 * keeps two failures apart, text that is no number and a number that does not fit. Strings are
 * UTF-8, but lengths and positions count UTF-16 units, so cuts have to cope with characters of two
 * units.
 */
#include "core/text.h"

#include <gtest/gtest.h>

#include <cmath>

namespace client {
namespace {

TEST(Text, FormatsPlaceholders) {
    EXPECT_EQ(Text::Format("{1}-{0} {{x}}", 1, "a"), "a-1 {x}");
    // The width is a minimum: 123 is not cut to two characters.
    EXPECT_EQ(Text::Format("{0,2:D2}:{1,2:D2}", 7, 123), "07:123");
    // Padding counts characters and not bytes; these two take six bytes.
    EXPECT_EQ(Text::Format("[{0,4}] [{0,-4}]", "中文"), "[  中文] [中文  ]");
    EXPECT_EQ(Text::Format("{0,2:X2}", 10), "0A");
    EXPECT_EQ(Text::Format("{0:X}", -1), "FFFFFFFF");
    EXPECT_EQ(Text::Format("{0:00.0}", 3.25f), "03.3");
    // An empty value prints as nothing, which leaves two blanks in a row.
    EXPECT_EQ(Text::Format("{0} {1} {2}", true, Value(), 0.1f), "True  0.1");
    EXPECT_EQ(Text::Format("{0} {1}", 1e10f, 123456789.0), "1E+10 123456789");
    for (const char* bad : {"{", "}", "{0", "{1}", "{x}", "{-1}", "{0:Q}"})
        EXPECT_ANY_THROW(Text::Format(bad, 1)) << bad;
}

TEST(Text, RoundsDecimalsAsPeopleWriteThem) {
    struct Case {
        Value value;
        const char* text;
    };
    // Rounding goes by the decimal digits as written and not by the binary value: 2.675f is really
    // a little under 2.675 but still gives 2.68. A negative number that rounds to zero loses its
    // sign.
    const Case cases[] = {{1234567.891, "1,234,567.89"},
                          {-1234.5, "-1,234.50"},
                          {999.995, "1,000.00"},
                          {0.005, "0.01"},
                          {-0.001, "0.00"},
                          {2.675f, "2.68"},
                          {100, "100.00"},
                          {-999999, "-999,999.00"},
                          {-INFINITY, "-Infinity"},
                          {NAN, "NaN"}};
    for (const Case& c : cases)
        EXPECT_EQ(Text::Format("{0:N2}", c.value), c.text);
}

TEST(Text, ParsesNumbersAndTellsErrorsApart) {
    EXPECT_EQ(Text::ToInt32(" -12 "), -12);
    EXPECT_EQ(Text::ToInt32("+7"), 7);
    EXPECT_EQ(Text::ToUInt64("18446744073709551615"), UINT64_MAX);
    EXPECT_EQ(Text::ToFloat("1,234.5"), 1234.5f);
    // Commas may stand anywhere among the digits before the point, whatever the size of the
    // groups, but not first and not after the point.
    EXPECT_EQ(Text::ToFloat("1,234,567,8"), 12345678.0f);
    EXPECT_EQ(Text::ToFloat("-.5e1"), -5.0f);
    // Too small a number becomes zero, whereas too large a one throws.
    EXPECT_EQ(Text::ToFloat("1e-60"), 0.0f);
    for (const char* bad : {"", " ", "1.5", "1 2", "0x10", "+-1", "a"})
        EXPECT_THROW(Text::ToInt32(bad), FormatError) << bad;
    for (const char* bad : {"", "1.2.3", ",1", "1.2,3", ".,5", "inf", "nan", "1e", "+-1", "-"})
        EXPECT_THROW(Text::ToFloat(bad), FormatError) << bad;
    EXPECT_THROW(Text::ToInt32("2147483648"), OverflowError);
    EXPECT_THROW(Text::ToUInt64("-1"), OverflowError);
    EXPECT_THROW(Text::ToFloat("1e60"), OverflowError);
}

// Short numbers take a path of their own, which must give what the long way gives.
TEST(Text, ReadsShortAndLongNumbersAlike) {
    // 16777217 is the first whole number that a float cannot hold, so it shows whether both ways
    // round alike.
    for (const std::string digits : {"0", "7", "42", "105", "9999", "70001", "123456", "1234567", "99999999",
                                     "123456789", "0012", "16777217"}) {
        for (const std::string sign : {"", "-"}) {
            std::string text = sign + digits;
            EXPECT_EQ(Text::ToInt32(text), std::stol(text));
            // The sign must survive even for zero: "-0" gives negative zero.
            EXPECT_EQ(std::signbit(Text::ToFloat(text)), sign == "-") << text;
            for (size_t point = 0; point <= digits.size(); ++point) {
                std::string number = sign + digits.substr(0, point) + "." + digits.substr(point);
                // The exponent changes nothing in the value but sends the text the long way. The
                // point also stands before the first and after the last digit.
                EXPECT_EQ(Text::ToFloat(number), Text::ToFloat(number + "e0")) << number;
                EXPECT_EQ(Text::ToDouble(number), Text::ToDouble(number + "e0")) << number;
            }
        }
    }
    // The slash and the colon are the neighbours of 0 and 9 in ASCII, and \xb1 is the digit 1 with
    // its top bit set. The last literal is split because the digits would otherwise be read as
    // part of the escape.
    for (const char* bad : {"1/", "12:4", "-", "--5", "1-2", "1 2", "\xb1",
                            "123\xff"
                            "5678"}) {
        EXPECT_THROW(Text::ToInt32(bad), FormatError) << bad;
        EXPECT_THROW(Text::ToFloat(bad), FormatError) << bad;
    }
    EXPECT_THROW(Text::ToInt16("40000"), OverflowError);
    EXPECT_THROW(Text::ToUInt64("-1"), OverflowError);
}

TEST(Text, OnlyLatinLettersHaveCases) {
    // The signs next to the letters in ASCII must stay as they are. @ and ` differ by the same bit
    // as a letter's two cases.
    EXPECT_EQ(Text::ToLower("AZ@[ az Éß中"), "az@[ az Éß中");
    EXPECT_EQ(Text::ToUpper("az`{ AZ éß中"), "AZ`{ AZ éß中");
    EXPECT_TRUE(Text::IsSameIgnoringCase("String", "sTRING"));
    EXPECT_FALSE(Text::IsSameIgnoringCase("String", "Strings") || Text::IsSameIgnoringCase("@", "`"));
}

TEST(Text, CountsAndCutsIn16BitUnits) {
    std::string text = "a中😀b"; // 1 + 1 + 2 + 1 units
    EXPECT_EQ(Text::Length(text), 5u);
    // Two units from position 1 take in the first half of the emoji, and a half is dropped. The
    // cut from 3 below starts at its second half and drops that too.
    EXPECT_EQ(Text::Cut(text, 1, 2), "中");
    EXPECT_EQ(Text::Cut(text, 2, 3), "😀b");
    EXPECT_EQ(Text::Cut(text, 3), "b");
    EXPECT_EQ(Text::Cut(text, 9, 3), "");
    EXPECT_EQ(Text::FromUtf16(Text::ToUtf16(text)), text);
    // Each byte that is not part of valid UTF-8 becomes one replacement character. The three bytes
    // from \xED encode a lone surrogate and so give three.
    EXPECT_EQ(Text::FromUtf16(Text::ToUtf16("\xC3(\xED\xA0\x80\xF0")), "\uFFFD(\uFFFD\uFFFD\uFFFD\uFFFD");
}

} // namespace
} // namespace client
