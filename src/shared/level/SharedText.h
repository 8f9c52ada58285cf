// A text that never changes, shared by its copies. Levels hold many thousands of mostly empty ones: an empty
// text takes no memory of its own.
#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <string_view>

namespace Brastel {

class SharedText {
public:
    SharedText() = default;
    SharedText(std::string text)
        : text(text.empty() ? nullptr : std::make_shared<const std::string>(std::move(text))) {}
    SharedText(std::string_view text) : SharedText(std::string(text)) {}
    SharedText(const char* text) : SharedText(std::string(text)) {}

    const std::string& Get() const;
    operator const std::string&() const { return Get(); }
    bool IsEmpty() const { return !text; }
    bool operator==(const SharedText& other) const { return Get() == other.Get(); }
    bool operator==(const std::convertible_to<std::string_view> auto& other) const { return Get() == other; }

private:
    std::shared_ptr<const std::string> text;
};

}
