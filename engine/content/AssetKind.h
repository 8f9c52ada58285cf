// The kinds of assets and how each is made from its entry in the index. Rooms above this one add their own.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace Brastel {

class Content;
struct ContentEntry;

// The second half of loading: makes the asset on the main thread.
using FinishAsset = std::function<std::shared_ptr<void>(Content&)>;

struct AssetKind {
    std::string_view name;  // in the index
    std::vector<const std::type_info*> pointers;
    // The first half: reads and decodes, on any thread.
    FinishAsset (*read)(const ContentEntry& entry);
    // What stands in for a missing one; may be empty.
    std::shared_ptr<void> (*placeholder)(const std::string& address);
    // Whether requests can complete, or have to wait for pictures that are still read; may be empty.
    bool (*isReady)(const ContentEntry& entry, Content& content) = nullptr;

    static const AssetKind& Find(const std::type_info& pointerType);  // throws ArgumentError for other types
    static bool Add(AssetKind kind);                                  // before the program starts

    template <class T>
    static std::vector<const std::type_info*> PointersTo() {
        return {&typeid(std::shared_ptr<T>), &typeid(std::shared_ptr<const T>)};
    }
};

}
