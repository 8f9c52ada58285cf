/*
 * Builds templates to find their mistakes. CheckContent builds the template files of the content,
 * throws the objects away and keeps the builder's problems in the order found, a repeated one just
 * once. BuildTemplate does the same for XML in memory, but keeps the objects even when there were
 * problems.
 */
#include "engine/content/ContentCheck.h"

#include <set>

#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/content/TemplateBuilder.h"

namespace Brastel {

std::vector<std::string> CheckContent(Content& content, const TemplateTextCheck& check) {
    std::vector<std::string> problems;
    std::set<std::string> known;  // those of a template come again wherever it is used
    auto add = [&](const std::string& problem) {
        if (known.insert(problem).second) problems.push_back(problem);
    };
    for (const std::string& address : content.Addresses<TemplateFile>()) {
        if (address == TemplateBuilder::SHORTHANDS) continue;
        std::shared_ptr<TemplateFile> file = content.Get<TemplateFile>(address);
        if (!file) {
            add("the template \"" + address + "\" can't be read");
            continue;
        }
        // A new builder for each file, because Build adds to the builder's lists of scopes,
        // elements and components without clearing them first.
        TemplateBuilder builder(content, check);
        builder.Build(file);
        for (const std::string& problem : builder.problems) add(problem);
    }
    return problems;
}

std::shared_ptr<Template> BuildTemplate(Content& content, std::string name, std::string_view xml) {
    auto file = std::make_shared<TemplateFile>(name, AsBytes(xml));
    TemplateBuilder builder(content);
    auto made = std::make_shared<Template>(std::move(name), builder.Build(file));
    for (const std::string& problem : builder.problems) Log::Error(problem);
    return made;
}

}
