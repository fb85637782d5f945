/*
 * Times the loading of the config tables from text, next to a bare scan of the same bytes, and
 * also the loading of the packed data and the lookup of a row. Texts makes up one text per table,
 * in the order of TableManager::Tables(), so an index into one is an index into the other. The
 * generator has a fixed seed and the texts are built once, on first use.
 */
#include "config/tables/table_manager.h"

#include "config/tables/tab_obj_mer_base_attr.h"
#include "files/file_helper.h"

#include <benchmark/benchmark.h>

#include <random>

namespace client {
namespace {

// Bytes for all the tables together.
constexpr size_t SET_SIZE = 50'000'000;

// Makes up a cell that fits the column. A quarter of the INT cells are -1, and the rest are half
// small and half up to 99999. Strings have 0 to 23 letters, so some are empty. No cell holds a tab
// or a line end, which would break the row.
std::string Cell(CellType type, std::mt19937& random) {
    auto below = [&](uint32_t end) { return random() % end; };
    switch (type) {
    case CellType::INT:
        return below(4) == 0 ? "-1" : std::to_string(below(below(2) ? 100 : 100000));
    case CellType::FLOAT:
        return std::to_string(below(200)) + (below(2) ? "." + std::to_string(below(100)) : "");
    case CellType::SHORT:
    case CellType::BOOL:
        return std::to_string(below(2));
    case CellType::STRING:
        return std::string(below(24), 'a');
    case CellType::NONE:
        return "";
    }
    return "";
}

// A text for each table, all of about the same length.
const std::vector<std::string>& Texts() {
    static const std::vector<std::string> s_Texts = [] {
        std::vector<std::string> texts;
        std::mt19937 random(1);
        size_t size = SET_SIZE / TableManager::Tables().size();
        for (const Table& table : TableManager::Tables()) {
            // The layout is an empty line, the column types, another empty line, and then the rows
            // from the fourth line on.
            std::string text = "\n";
            for (const TableColumn& column : table.Info().columns)
                text += (&column == &table.Info().columns[0] ? "" : "\t") +
                        std::string(column.type == CellType::STRING ? "string" : "int");
            text += "\n\n";
            // Keys run from 1 without gaps. The size is tested before each row, so a text may
            // exceed its share by part of a row.
            for (int32_t key = 1; text.size() < size; ++key) {
                text += std::to_string(key);
                for (const TableColumn& column : table.Info().columns.subspan(1))
                    text += "\t" + Cell(column.type, random);
                text += "\n";
            }
            texts.push_back(text);
        }
        return texts;
    }();
    return s_Texts;
}

// Both the scan and the load report bytes per second over the same texts, so their figures compare
// directly.
void SetBytes(benchmark::State& state) {
    size_t size = 0;
    for (const std::string& text : Texts())
        size += text.size();
    state.SetBytesProcessed(static_cast<int64_t>(size * state.iterations()));
}

// The peer: one pass that only finds tabs and line ends.
void FindTabsAndLineEnds(benchmark::State& state) {
    // Builds the texts before the clock starts; otherwise the first iteration would pay for them.
    Texts();
    std::vector<uint32_t> ends;
    for (auto _ : state) {
        for (const std::string& text : Texts()) {
            // Keeps the capacity, so the vector soon stops growing and the scan itself is what
            // counts.
            ends.clear();
            for (size_t i = 0; i < text.size(); ++i) {
                if (text[i] == '\t' || text[i] == '\n')
                    ends.push_back(static_cast<uint32_t>(i));
            }
            benchmark::DoNotOptimize(ends.data());
        }
    }
    SetBytes(state);
}
BENCHMARK(FindTabsAndLineEnds)->Unit(benchmark::kMillisecond);

void LoadTables(benchmark::State& state) {
    Texts();
    for (auto _ : state) {
        for (size_t i = 0; i < Texts().size(); ++i)
            TableManager::Tables()[i].Load(Texts()[i]);
    }
    SetBytes(state);
}
BENCHMARK(LoadTables)->Unit(benchmark::kMillisecond)->Iterations(5);

// All tables from the packed data of this build, as at each launch.
void LoadShippedTables(benchmark::State& state) {
    for (auto _ : state)
        TableManager::InitTable();
    // A failed load shows only afterwards, as an empty list of rank keys.
    if (TableManager::GetRankKeysList().empty())
        state.SkipWithError("the packed data is missing: build the target assets");
}
BENCHMARK(LoadShippedTables)->Unit(benchmark::kMillisecond)->Iterations(20);

void LookUpRow(benchmark::State& state) {
    for (Table& table : TableManager::Tables()) {
        // One table is enough here. Its place among the tables gives the index of its text.
        if (table.Info().name == "ObjMerBaseAttr")
            table.Load(Texts()[&table - TableManager::Tables().data()]);
    }
    int32_t key = 0;
    // The mask keeps the keys within 0 to 1023. The made-up rows start at 1, so key 0 is not among
    // them.
    for (auto _ : state)
        benchmark::DoNotOptimize(TableManager::GetObjMerBaseAttrByID(key++ & 1023, 0));
}
BENCHMARK(LookUpRow);

} // namespace
} // namespace client
