// All that the server keeps: records under ids, the lists in which they stand, and files. One SQLite file.
//
//     store.Commit([&] {
//         User& user = store.Edit<User>(id);       // written at the end if anything has changed
//         user.trophies += 30;
//         if (const Club* club = store.Find<Club>(user.club.clubId)) ...
//         for (const std::string& id : store.List("users.trophies", {.scope = "3", .descending = true})) ...
//     });
//
// Whoever asks for the same record within a transaction gets the same object, and references hold until its
// end. A Collection says where a record is kept and in which lists it stands:
//
//     template <> struct Collection<User> {
//         static constexpr const char* NAME = "users";
//         static Places GetPlaces(const User& user) { return {{"users.name", "", user.displayNameSearch}}; }
//     };
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <variant>
#include <vector>

#include "engine/base/Error.h"
#include "engine/data/JsonBinding.h"
#include "engine/data/OrderedMap.h"
#include "engine/files/Bytes.h"

namespace Brastel {

BRASTEL_ERROR(DatabaseError)
// The file is none of a database, or no longer. It won't be read at the next start either.
class DamagedDataError : public DatabaseError {
public:
    using DatabaseError::DatabaseError;
    std::string_view TypeName() const override { return "DamagedDataError"; }
};
// A newer version of the program has written the file.
class NewerDataError : public DatabaseError {
public:
    using DatabaseError::DatabaseError;
    std::string_view TypeName() const override { return "NewerDataError"; }
};

using ListValue = std::variant<int64_t, double, std::string>;

// One place of a record in one list. The same list may have many scopes: one for each club, season, country.
struct Place {
    std::string_view list;
    std::string scope;
    ListValue value;  // by which the scope is sorted; equal ones by their ids
    bool operator==(const Place&) const = default;
};
using Places = std::vector<Place>;

template <class T>
struct Collection;
template <class T>
struct WithoutLists {
    static Places GetPlaces(const T&) { return {}; }
};

// Read the places of a record from its text, by collection: for all kinds in lists that the program uses
// anywhere. Their code makes them known before the program begins.
using PlacesReader = Places (*)(const std::string& text);
OrderedMap<std::string, PlacesReader>& PlacesReaders();
template <class T>
inline const bool HAS_LISTS = [] {
    if constexpr (std::is_base_of_v<WithoutLists<T>, Collection<T>>) return false;
    PlacesReaders().Set(Collection<T>::NAME, [](const std::string& text) {
        T value{};
        FromJson(Json::Parse(text), value);
        return Collection<T>::GetPlaces(value);
    });
    return true;
}();

struct ListQuery {
    std::string scope;
    int limit = -1;  // all
    bool descending = false;
    // Goes on after this place, whether anything stands there or not.
    std::optional<std::pair<ListValue, std::string>> after = std::nullopt;
    std::string prefix = "";  // only texts that begin with it
};

// Goes through a long list some at a time, in as many transactions as it takes.
//
//     ListWalk clubs("clubs.participating");
//     for (const std::string& id : clubs.Next(store, 50)) ...
//     if (!clubs.IsThrough()) return ...
class ListWalk {
public:
    explicit ListWalk(std::string list, ListQuery query = {})
        : list(std::move(list)), query(std::move(query)) {}

    std::vector<std::string> Next(class Store& store, int count);
    bool IsThrough() const { return isThrough; }

private:
    std::string list;
    ListQuery query;
    bool isThrough = false;
};

// A record that a transaction has written or removed.
struct Written {
    std::string collection, id;
    int64_t version;
    std::string text;  // as JSON; empty when it was removed
};

struct StoreDefinitions;
const StoreDefinitions& GetStoreDefinitions();

class Store {
public:
    // A file, made when it isn't there, or ":memory:".
    explicit Store(const std::string& path, const StoreDefinitions& definitions = GetStoreDefinitions());
    ~Store();

    // Does the work as one transaction: it happens whole and lasts, or not at all when it throws.
    void Commit(const std::function<void()>& work);
    // Within one: once it has lasted, in order.
    void AfterCommit(std::function<void()> work) { afterCommit.push_back(std::move(work)); }
    // Told of what each transaction has written, in the order of the first Edit, Make or Remove of each
    // record.
    std::function<void(const std::vector<Written>&)> onCommitted;

    template <class T>
    const T* Find(std::string_view id) {  // null when there is no such record
        Held<T>* held = Hold<T>(id);
        return held && !held->isRemoved ? &held->value : nullptr;
    }
    template <class T>
    const T& Get(std::string_view id) {  // must be there
        if (const T* value = Find<T>(id)) return *value;
        throw MissingValueError(std::string(Collection<T>::NAME) + " lacks " + std::string(id));
    }
    template <class T>
    T& Edit(std::string_view id) {  // must be there
        Get<T>(id);
        return Mark(*Hold<T>(id)).value;
    }
    template <class T>
    T& Make(std::string_view id, T value = {}) {  // in place of an old one
        Held<T>* held = Hold<T>(id);
        if (!held) held = &static_cast<Held<T>&>(Keep(std::make_unique<Held<T>>(), Collection<T>::NAME, id));
        Mark(*held).isRemoved = false;
        return held->value = std::move(value);
    }
    template <class T>
    void Remove(std::string_view id) {
        if (Held<T>* held = Hold<T>(id)) Mark(*held).isRemoved = true;
    }

    // Ids in the order of a list.
    std::vector<std::string> List(std::string_view list, const ListQuery& query = {});
    // The same with the values by which they are sorted.
    std::vector<std::pair<ListValue, std::string>> ListValues(std::string_view list, const ListQuery& query);
    // How many stand before that place.
    int Count(std::string_view list, const ListQuery& query);

    // Ids of at most so many records in which the text stands anywhere, among those behind the last that was
    // read. It reads for some milliseconds; `last` goes on with them, and is empty at the end.
    std::vector<std::string> Search(
        std::string_view collection, std::string_view text, std::string& last, size_t most);

    void PutFile(const std::string& name, ByteSpan data);
    std::optional<Bytes> FindFile(const std::string& name);
    bool HasFile(const std::string& name);
    void RemoveFile(const std::string& name);
    std::vector<std::string> ListFiles(const std::string& prefix);

    // Of the record that was written last: versions go up for ever, and are never behind the clock.
    int64_t LastVersion() const { return lastVersion; }
    // A record as it was stored last, and its version. Empty and 0 when there is none.
    std::pair<std::string, int64_t> FindText(std::string_view collection, std::string_view id);

    // Moves what was written into the main file. From any thread; nobody waits for it.
    void Checkpoint();
    // Returns when all that was committed before would survive a power failure. From any thread.
    void Sync() const;

private:
    struct Document {
        virtual ~Document() = default;
        virtual std::string ToText() const = 0;
        virtual Places GetPlaces() const = 0;

        const char* collection = nullptr;
        std::string id;
        std::string text;     // as it is stored; empty when it isn't
        Places places;        // as they are stored, once it is edited
        int64_t version = 0;  // with which this transaction has written it; 0 when it hasn't
        bool isEdited = false, isRemoved = false;
    };
    template <class T>
    struct Held : Document {
        T value{};
        std::string ToText() const override { return ToJson(value).ToString(); }
        Places GetPlaces() const override {
            return HAS_LISTS<T> ? Collection<T>::GetPlaces(value) : Places();
        }
    };

    template <class T>
    Held<T>* Hold(std::string_view id) {
        if (Document* document = FindHeld(Collection<T>::NAME, id)) return static_cast<Held<T>*>(document);
        std::string text = FindText(Collection<T>::NAME, id).first;
        if (text.empty()) return nullptr;
        auto held = std::make_unique<Held<T>>();
        FromJson(Json::Parse(text), held->value);
        held->text = std::move(text);
        return static_cast<Held<T>*>(&Keep(std::move(held), Collection<T>::NAME, id));
    }
    template <class T>
    Held<T>& Mark(Held<T>& held) {
        MarkEdited(held);
        return held;
    }
    Document* FindHeld(const char* collection, std::string_view id);
    Document& Keep(std::unique_ptr<Document> document, const char* collection, std::string_view id);
    void MarkEdited(Document& document);
    void WriteEdited(std::string_view collection = "");  // that one, or all
    void Write(Document& document);
    void Forget(Document& document);
    void EmptyLog();

    const std::string path;
    std::unique_ptr<class Database> database;
    bool isOpen = false;  // within a transaction
    // Parsed records stay for the next transactions, as nobody else writes the file.
    std::unordered_map<std::string, std::unique_ptr<Document>> held;
    std::vector<Document*> edited;
    std::vector<std::function<void()>> afterCommit;
    int64_t lastVersion = 0;
    std::atomic<bool> isLogLong = false;
};

}
