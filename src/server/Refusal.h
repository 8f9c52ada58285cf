// How the server refuses a call.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/Error.h"
#include "engine/data/Describe.h"

namespace Brastel {

// The client reads the code as a value of the called service's enumeration.
class Refusal : public Error {
public:
    explicit Refusal(std::string_view code, int status = 400, std::string text = "")
        : Error(std::string(code)), status(status), text(std::move(text)) {}
    template <DescribedEnum T>
    explicit Refusal(T code, int status = 400, std::string text = "")
        : Refusal(EnumName(code), status, std::move(text)) {}
    std::string_view TypeName() const override { return "Refusal"; }

    int status;
    std::string text;  // for the few answers that explain themselves, as "error"
};

// What is missing, of a wrong type, out of range or in no catalogue.
inline Refusal InvalidData() { return Refusal("INVALID_DATA"); }
inline void Require(bool isValid) {
    if (!isValid) throw InvalidData();
}

}
