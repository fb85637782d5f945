/*
 * Makes readable text of C++ type information and of the exception being handled.
 */
#include "core/errors.h"

#include <cxxabi.h>
#include <exception>
#include <memory>

namespace client {

std::string TypeName(const std::type_info& type) {
    // The demangler's buffer comes from malloc, so free must release it; null means failure, and
    // the raw name serves.
    std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), &std::free);
    return name ? name.get() : type.name();
}

std::string CurrentErrorText() {
    const std::type_info* type = abi::__cxa_current_exception_type();
    if (!type)
        return "no error";
    std::string text = TypeName(*type);
    try {
        // Rethrown to reach the message; anything but a std::exception gives its type alone.
        throw;
    } catch (const std::exception& error) {
        text += std::string(": ") + error.what();
    } catch (...) {
    }
    return text;
}

} // namespace client
