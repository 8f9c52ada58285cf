// Content that a test writes itself: AddFile, then use Content as ever. Gone after the test.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "engine/base/Random.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"

namespace Brastel {

class TemporaryContent {
public:
    TemporaryContent() { Folders::SetContent(folder); }
    ~TemporaryContent() {
        Files::DeleteFolder(folder);
        Folders::SetContent(old);
    }
    TemporaryContent(const TemporaryContent&) = delete;

    // Before the content is first used. The address is the file's name without its ending.
    void AddFile(const std::string& kind, const std::string& name, std::string_view text) {
        Files::Write(folder + "/" + name, text);
        entries += "<File kind=\"" + kind + "\" address=\"" + name.substr(0, name.rfind('.')) + "\" file=\"" +
                   name + "\"/>\n";
        Files::Write(folder + "/index.xml", "<Content>\n" + entries + "</Content>");
    }

    const std::string folder = std::filesystem::temp_directory_path().string() + "/" + Random::Guid();

private:
    const std::string old = Folders::Content();
    std::string entries;
};

}
