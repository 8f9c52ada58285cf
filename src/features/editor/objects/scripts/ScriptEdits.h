// Changes of the scripts and variables of an object level. Each is one step of the editor's history, reaches
// the running game, and is seen at once in the script editor.
//
// Undo puts other objects into the level, so everything here is found by its id.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "src/features/editor/objects/panels/ObjectEditor.h"

namespace Brastel::ScriptEdits {

using ScriptPtr = std::shared_ptr<RavuScript>;
using VariablePtr = std::shared_ptr<RavuVariable>;

// Null for a script that the level no longer has.
ScriptPtr Find(int32_t scriptId);

void Edit(int32_t scriptId, const std::string& key, const std::function<void(RavuScript& script)>& change);
void Create(const ScriptPtr& script, const std::string& key);  // with an id that is free
void Delete(int32_t scriptId);

// Of one script, or of the level with a `scriptId` of 0.
void CreateVariable(const VariablePtr& variable, int32_t scriptId, const std::string& key);
void EditVariable(const RavuVariable& changed, int32_t scriptId);
void DeleteVariable(int32_t variableId, int32_t scriptId);

// A copy to stand beside its source.
template <class T>
std::shared_ptr<T> Duplicate(const T& source) {
    auto copy = std::make_shared<T>(source);
    copy->name += " (copy)";
    return copy;
}

// Gives the record another id when the list has one with its id, or when it is 0, which means none.
int32_t FreeId(int32_t wanted, const std::function<bool(int32_t id)>& isTaken);
template <class List, class T>
void AddWithFreeId(List& list, const std::shared_ptr<T>& record) {
    record->id = FreeId(record->id, [&](int32_t id) {
        for (const auto& other : list) {
            if (other->id == id) return true;
        }
        return false;
    });
    list.push_back(record);
}

}
