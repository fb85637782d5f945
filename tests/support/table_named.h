/*
 * Finds a loaded table by its name; the first match counts, and an unknown name throws.
 */
#pragma once

#include "config/tables/table_manager.h"

#include <stdexcept>

namespace client {

inline Table& TableNamed(std::string_view name) {
    for (Table& table : TableManager::Tables()) {
        if (table.Info().name == name)
            return table;
    }
    throw std::out_of_range("there is no table " + std::string(name));
}

} // namespace client
