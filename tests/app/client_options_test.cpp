/*
 * Checks that a command line becomes options, and that a wrong one ends in an ArgumentError with a
 * message that names the mistake.
 */
#include "app/client_options.h"

#include "core/errors.h"

#include <gmock/gmock.h>

namespace client {
namespace {

TEST(ClientOptionsTest, TellsWhatTheUserGotWrong) {
    ClientOptions options =
        ClientOptions::Parse({"--size", "800x600", "--headless", "--screenshot", "a.png"});
    EXPECT_TRUE(options.isHeadless);
    EXPECT_EQ(options.width, 800);
    EXPECT_EQ(options.height, 600);
    EXPECT_EQ(options.frames, 1); // or the picture of the last frame would never come
    // StrEq compares the whole message, so a changed word fails too. "800" lacks the x and the
    // height, which is why the text quoted there is empty.
    for (auto [words, message] : std::initializer_list<std::pair<std::vector<std::string>, const char*>>{
             {{"--frame", "3"}, "there is no option --frame"},
             {{"--frames"}, "--frames needs a value"},
             {{"--frames", "0"}, "\"0\" is not a number above 0"},
             {{"--size", "800"}, "\"\" is not a number above 0"},
         })
        EXPECT_THAT([&] { ClientOptions::Parse(words); },
                    testing::ThrowsMessage<ArgumentError>(testing::StrEq(message)));
}

} // namespace
} // namespace client
