// Finds every mistake in the templates of the content before a player does.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Brastel {

class Content;
class Template;
struct ComponentType;

// Is told of every text that a template writes into a field. What it answers is a problem, such as a key that
// no language has; an empty text is none. A field of a record is called "options.label".
using TemplateTextCheck =
    std::function<std::string(const ComponentType& type, std::string_view field, std::string_view text)>;

// Builds every template and lists what is wrong, each with its file and line: fields that stay empty,
// attributes and handlers that don't exist, missing sprites, sounds and templates, and what `check` finds.
std::vector<std::string> CheckContent(Content& content, const TemplateTextCheck& check = nullptr);

// A template that isn't a part of the content: for tools that show views while they are written. Mistakes go
// to the log, with the name as their file.
std::shared_ptr<Template> BuildTemplate(Content& content, std::string name, std::string_view xml);

}
