// Named errors. Code that may trip over bad input throws one; the boundary that catches it tells the player.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

namespace Brastel {

class Error : public std::runtime_error {
public:
    explicit Error(const std::string& message = "") : std::runtime_error(message) {}
    // A stable name that alerts and logs show.
    virtual std::string_view TypeName() const = 0;
};

#define BRASTEL_ERROR(Name)                                          \
    class Name : public Error {                                      \
    public:                                                          \
        using Error::Error;                                          \
        std::string_view TypeName() const override { return #Name; } \
    };

BRASTEL_ERROR(TimeoutError)
BRASTEL_ERROR(CancelledError)
BRASTEL_ERROR(InvalidDataError)
BRASTEL_ERROR(ArgumentError)
BRASTEL_ERROR(FormatError)
BRASTEL_ERROR(IndexError)
BRASTEL_ERROR(EndOfStreamError)
BRASTEL_ERROR(MissingValueError)
BRASTEL_ERROR(FileError)

}
