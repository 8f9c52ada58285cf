// Fills described fields from what a template writes: texts, ids of other objects, addresses of assets and
// records as nested elements.
//
//     <ParticleSystem texture="spark" target="blade" rates="1, 2">
//         <bursts time="0" count="5"/>      one for each record of the list `bursts`
//     </ParticleSystem>
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/data/Describe.h"
#include "engine/object/FieldText.h"
#include "engine/object/Ref.h"

namespace Brastel {

class Component;
class Object;

// One element of a template, as fields see it.
class FieldSource {
public:
    virtual ~FieldSource() = default;

    virtual void VisitAttributes(
        const std::function<void(std::string_view name, std::string_view text)>& visit) = 0;
    virtual void VisitChildren(
        const std::function<void(std::string_view name, FieldSource& child)>& visit) = 0;

    // Each reports what is missing by itself.
    virtual Object* FindObject(std::string_view id) = 0;
    virtual std::shared_ptr<void> FindAsset(const std::type_info& pointerType, std::string_view address) = 0;
    virtual void Report(std::string problem) = 0;
};

namespace Detail {

template <class T>
struct RefTarget {
    using Type = void;
};
template <class T>
struct RefTarget<Ref<T>> {
    using Type = T;
};
template <class T>
concept IsRef = !std::is_void_v<typename RefTarget<T>::Type>;

template <class T>
struct AssetTarget {
    using Type = void;
};
template <class T>
struct AssetTarget<std::shared_ptr<T>> {
    using Type = T;
};
template <class T>
concept IsAsset = !std::is_void_v<typename AssetTarget<T>::Type>;

template <class T>
struct ListElement {
    using Type = void;
};
template <class T>
struct ListElement<std::vector<T>> {
    using Type = T;
};
template <class T>
concept IsList = !std::is_void_v<typename ListElement<T>::Type>;

template <class T>
concept IsText = requires(std::string_view text, T& value) { ParseField(text, value); };
template <class T>
concept IsRecord = Described<T> && std::is_class_v<T> && !IsText<T>;

template <class T>
bool SetReference(Ref<T>& ref, Object& object);

}

// Whether a field of that type can be written as an attribute.
template <class T>
constexpr bool IsAttributeField() {
    if constexpr (Detail::IsList<T>) {
        return IsAttributeField<typename Detail::ListElement<T>::Type>();
    } else {
        return Detail::IsText<T> || Detail::IsRef<T> || Detail::IsAsset<T>;
    }
}

// False: the text doesn't fit the field, which keeps its value. An empty text empties references and assets.
template <class T>
bool ReadField(std::string_view text, T& field, FieldSource& source) {
    if constexpr (Detail::IsText<T>) {
        return ParseField(text, field);
    } else if constexpr (Detail::IsRef<T>) {
        field = nullptr;
        if (text.empty()) return true;
        Object* object = source.FindObject(text);
        return !object || Detail::SetReference(field, *object);
    } else if constexpr (Detail::IsAsset<T>) {
        field = text.empty() ? nullptr
                             : std::static_pointer_cast<typename Detail::AssetTarget<T>::Type>(
                                   source.FindAsset(typeid(T), text));
        return true;
    } else {
        static_assert(Detail::IsList<T>);
        T read;
        for (std::string_view part : SplitFieldList(text)) {
            read.emplace_back();
            if (!ReadField(part, read.back(), source)) return false;
        }
        field = std::move(read);
        return true;
    }
}

// Fills a record from the attributes and children of an element.
template <class T>
void ReadRecord(T& record, FieldSource& source);

// One child element: the record itself, or the next record of a list. False: the field holds none.
template <class T>
bool ReadChild(T& field, FieldSource& child) {
    if constexpr (Detail::IsRecord<T>) {
        ReadRecord(field, child);
        return true;
    } else if constexpr (Detail::IsList<T>) {
        if constexpr (Detail::IsRecord<typename Detail::ListElement<T>::Type>) {
            field.emplace_back();
            ReadRecord(field.back(), child);
            return true;
        }
    }
    return false;
}

template <class T>
void ReadRecord(T& record, FieldSource& source) {
    source.VisitAttributes([&](std::string_view name, std::string_view text) {
        bool known = false;
        VisitFields(record, [&](std::string_view fieldName, auto& field) {
            using Field = std::remove_reference_t<decltype(field)>;
            if constexpr (IsAttributeField<Field>()) {
                if (fieldName != name) return;
                known = true;
                if (!ReadField(text, field, source)) {
                    source.Report(std::string(name) + "=\"" + std::string(text) + "\" doesn't fit the field");
                }
            }
        });
        if (!known) source.Report("there is no field \"" + std::string(name) + "\"");
    });
    source.VisitChildren([&](std::string_view name, FieldSource& child) {
        bool known = false;
        VisitFields(record, [&](std::string_view fieldName, auto& field) {
            if (fieldName == name) known = ReadChild(field, child);
        });
        if (!known) child.Report("there is no list of records \"" + std::string(name) + "\"");
    });
}

}
