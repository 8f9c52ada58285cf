/*
 * Keeps the styles by name in a map whose entries do not move, so references stay valid when
 * SetTextStyle overwrites a style.
 */
#include "engine/text/TextStyle.h"

#include <map>

#include "engine/base/Log.h"
#include "engine/text/Font.h"

namespace Brastel {

namespace {

std::map<std::string, TextStyle, std::less<>>& Styles() {
    static std::map<std::string, TextStyle, std::less<>> styles;
    return styles;
}

}

const Font& TextStyle::GetFont() const {
    if (!font) font = &Font::Get(family, weight);
    return *font;
}

void SetTextStyle(std::string name, TextStyle style) {
    // Family or weight may differ now, so GetFont has to look again.
    style.font = nullptr;
    Styles()[std::move(name)] = std::move(style);
}

bool HasTextStyle(std::string_view name) { return Styles().contains(name); }

const TextStyle& FindTextStyle(std::string_view name) {
    auto found = Styles().find(name);
    if (found != Styles().end()) return found->second;
    if (!name.empty()) Log::Warning("there is no text style \"" + std::string(name) + "\"");
    // Stored under the unknown name, so the warning comes once for it.
    return Styles()[std::string(name)] = Styles()[""];
}

}
