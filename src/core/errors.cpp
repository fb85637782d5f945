#include "core/errors.h"

#include <cxxabi.h>
#include <exception>
#include <memory>
#include <typeinfo>

namespace client {

std::string CurrentErrorText() {
    const std::type_info* type = abi::__cxa_current_exception_type();
    if (!type)
        return "no error";
    std::unique_ptr<char, decltype(&std::free)> kind(
        abi::__cxa_demangle(type->name(), nullptr, nullptr, nullptr), &std::free);
    std::string text = kind ? kind.get() : type->name();
    try {
        throw;
    } catch (const std::exception& error) {
        text += std::string(": ") + error.what();
    } catch (...) {
    }
    return text;
}

} // namespace client
