/*
 * Times reading a whole file of 10,000 or 5,000,000 bytes. Both benchmarks write their file before
 * the timed loop and remove the common folder afterwards, so they can't run side by side.
 */
#include "files/file_helper.h"

#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

namespace client {
namespace {

// The path turns into a std::string by itself where paths are made of char, as on POSIX systems.
const std::string FOLDER = std::filesystem::temp_directory_path() / "client_container_bench";

// Reads the same content packed and, as the peer, as a plain file through the standard library.
void ReadContainer(benchmark::State& state) {
    std::string path = FOLDER + "/packed.bytes";
    FileHelper::WriteFileBytes(path, std::string(static_cast<size_t>(state.range(0)), 'x'), true);
    for (auto _ : state)
        benchmark::DoNotOptimize(FileHelper::ReadFileBytes(path, true));
    // Counts the content's size, not that of the packed file, so the two rates compare.
    state.SetBytesProcessed(state.iterations() * state.range(0));
    std::filesystem::remove_all(FOLDER);
}

void ReadPlain(benchmark::State& state) {
    std::string path = FOLDER + "/plain";
    FileHelper::WriteFileBytes(path, std::string(static_cast<size_t>(state.range(0)), 'x'));
    for (auto _ : state) {
        std::ifstream file(path, std::ios::binary);
        // A new buffer for each read, so its allocation and zeroing are part of the time.
        std::string bytes(static_cast<size_t>(state.range(0)), '\0');
        file.read(bytes.data(), state.range(0));
        benchmark::DoNotOptimize(bytes);
    }
    state.SetBytesProcessed(state.iterations() * state.range(0));
    std::filesystem::remove_all(FOLDER);
}

BENCHMARK(ReadPlain)->Arg(10'000)->Arg(5'000'000);
BENCHMARK(ReadContainer)->Arg(10'000)->Arg(5'000'000);

} // namespace
} // namespace client
