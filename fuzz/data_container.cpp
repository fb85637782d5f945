#include "files/data_container.h"
#include "core/errors.h"
#include "files/byte_reader.h"
#include "files/packed_extraction.h"

#include <cstdlib>

using namespace client;

// The first byte chooses what the rest is read as.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    if (size == 0)
        return 0;
    std::string bytes(reinterpret_cast<const char*>(data) + 1, size - 1);
    try {
        if (*data & 1) {
            ReadPackedIndex(bytes, "/nowhere");
        } else if (DataContainer::Unpack(bytes)) {
            std::string again = DataContainer::Pack(bytes);
            if (!DataContainer::Unpack(again) || again != bytes)
                std::abort();
        }
    } catch (const std::runtime_error&) {
    }
    return 0;
}
