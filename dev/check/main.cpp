/*
 * Prints the mistakes in a data folder's tables and settings to stderr; exits with 0 for none, 1
 * for some and 2 for wrong usage.
 */
#include "check/settings_checker.h"
#include "check/table_checker.h"

#include <cstdio>

// check_data DATA_FOLDER
int main(int count, char** arguments) {
    if (count != 2) {
        std::fprintf(stderr, "usage: check_data DATA_FOLDER\n");
        return 2;
    }
    client::TableChecker tables;
    // Has to run before CheckSettings, which looks up rows in these tables.
    std::vector<std::string> mistakes = tables.Check(arguments[1]);
    for (std::string& mistake : client::CheckSettings(arguments[1], tables))
        mistakes.push_back(std::move(mistake));
    for (const std::string& mistake : mistakes)
        std::fprintf(stderr, "%s/%s\n", arguments[1], mistake.c_str());
    return mistakes.empty() ? 0 : 1;
}
