// Lets the player choose one of their files.
//
//     Task<std::string> pick = FilePicker::Pick({"image/png"});
//     co_await Ended(pick);
#pragma once

#include <string>
#include <vector>

#include "engine/base/Task.h"

namespace Brastel::FilePicker {

enum class Permission { GRANTED, DENIED, SHOULD_ASK };

Permission ReadPermission();
Task<Permission> RequestReadPermission();
// The page where the player can change their mind.
void OpenAppSettings();

// The path, or an empty text when the player chose none. "application/octet-stream" stands for any file.
// Fails when the device has no dialog for it.
Task<std::string> Pick(const std::vector<std::string>& mimeTypes);

}
