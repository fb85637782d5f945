/*
 * Runs DataPacker on the two folders of the command line and returns 0, or 2 for a wrong number of
 * arguments, or 1 with the error's text on stderr.
 */
#include "pack/data_packer.h"

#include <cstdio>
#include <exception>

// pack_data DATA_FOLDER OUTPUT_FOLDER
int main(int count, char** arguments) {
    if (count != 3) {
        std::fprintf(stderr, "usage: pack_data DATA_FOLDER OUTPUT_FOLDER\n");
        return 2;
    }
    try {
        client::DataPacker packer;
        packer.Pack(arguments[1], arguments[2]);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
