/*
 * Turns the command line into ClientOptions in one pass from left to right, and throws
 * ArgumentError for what it can't use. The list must not contain the program's name, since parsing
 * starts at its first entry. An option given twice keeps the later value.
 */
#include "app/client_options.h"

#include "core/text.h"

#include <cstring>

namespace client {

const char* ClientOptions::Usage() {
    return
#include "app/client_usage.inc" // which ./play reads, too
        ;
}

ClientOptions ClientOptions::Parse(const std::vector<std::string>& arguments) {
    ClientOptions options;
    size_t i = 0;
    // Moves the shared index on, so the loop doesn't read the value as an option. Whatever follows
    // is taken: after "--data-dir", even "--help" is a folder.
    auto value = [&]() -> std::string {
        if (i + 1 >= arguments.size())
            throw ArgumentError(arguments[i] + " needs a value");
        return arguments[++i];
    };
    // Text that can't be converted and numbers below 1 end in the same error.
    auto number = [&](const std::string& text) {
        try {
            int32_t result = Text::ToInt32(text);
            if (result > 0)
                return result;
        } catch (const std::runtime_error&) {
        }
        throw ArgumentError("\"" + text + "\" is not a number above 0");
    };
    for (; i < arguments.size(); ++i) {
        const std::string& option = arguments[i];
        if (option == "--help" || option == "-h") {
            options.isHelp = true;
        } else if (option == "--headless") {
            options.isHeadless = true;
        } else if (option == "--fullscreen") {
            options.isFullscreen = true;
        } else if (option == "--log") {
            options.isLogOnConsole = true;
        } else if (option == "--frames") {
            options.frames = number(value());
        } else if (option == "--screenshot") {
            options.screenshot = value();
        } else if (option == "--touches") {
            options.touches = value();
        } else if (option == "--data-dir") {
            options.dataDir = value();
        } else if (option == "--server") {
            options.server = value();
        } else if (option == "--certificate") {
            options.certificate = value();
        } else if (option == "--size") {
            std::string size = value();
            // For "1280x720" the cross is at 4, which gives 1280 and 720. Without an x both limits
            // keep substr within the text, and the height is left with nothing to read.
            size_t cross = std::min(size.find('x'), size.size());
            options.width = number(size.substr(0, cross));
            options.height = number(size.substr(std::min(cross + 1, size.size())));
        } else {
            throw ArgumentError("there is no option " + option);
        }
    }
    // Checked after the loop, so that the order of the two options doesn't matter.
    if (!options.screenshot.empty() && options.frames == 0)
        options.frames = 1;
    return options;
}

} // namespace client
