#pragma once

#include <stdexcept>
#include <string>
#include <typeinfo>

namespace client {

struct ArgumentError : std::invalid_argument {
    using std::invalid_argument::invalid_argument;
};

struct KeyNotFoundError : std::out_of_range {
    using std::out_of_range::out_of_range;
};

// A text that is no number, date or format at all.
struct FormatError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A number that its type can't hold.
struct OverflowError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct DivideByZeroError : std::runtime_error {
    DivideByZeroError() : std::runtime_error("division by zero") {}
};

// A loosely typed value read as another type than it has.
struct InvalidCastError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// As the source writes it.
std::string TypeName(const std::type_info& type);

// Kind and message of the exception being handled; for use inside a catch block.
std::string CurrentErrorText();

} // namespace client
