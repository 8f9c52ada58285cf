/*
 * Answers from memory what it can and asks the backend for the rest, keeping each record that
 * arrives under its id. Players and levels share one lookup, GetMany, of which GetOne is the case
 * with a single id. GetLevel goes its own way because it also compares versions. Callbacks run
 * either within the call, when nothing is missing, or when the fetch ends.
 */
#include "src/client/backend/CacheManager.h"

#include <algorithm>

#include "src/client/backend/calls/LevelService.h"
#include "src/client/backend/calls/UserService.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(CacheManager)

namespace {

template <class T>
using Cache = OrderedMap<std::string, std::shared_ptr<T>>;

// Only the missing ids are fetched: with "a" cached, asking for "a" and "b" requests just "b".
// Cached records come first in the result and fetched ones after them, whatever the order of the
// ids. A failed fetch yields an empty list, without the cached records.
template <class T, class Fetch>
void GetMany(
    Cache<T>& cache, const std::vector<std::string>& ids, const Fetch& fetch,
    CacheManager::ManyCallback<T> callback) {
    std::vector<std::shared_ptr<T>> found;
    for (const auto& [id, record] : cache) {
        if (std::ranges::find(ids, id) != ids.end()) found.push_back(record);
    }
    if (found.size() >= ids.size()) return callback(true, std::move(found));
    std::vector<std::string> missing;
    std::ranges::copy_if(
        ids, std::back_inserter(missing), [&](const std::string& id) { return !cache.Has(id); });
    // The cache is captured by reference, so it must outlive the fetch; here it is a member of the
    // singleton.
    fetch(
        missing, [&cache, found = std::move(found), callback = std::move(callback)](
                     auto result, std::vector<T> fetched) mutable {
            if (result != decltype(result)::SUCCESS) return callback(false, {});
            for (T& record : fetched) {
                found.push_back(std::make_shared<T>(std::move(record)));
                cache.Set(found.back()->id, found.back());
            }
            callback(true, std::move(found));
        });
}

template <class T, class Fetch>
void GetOne(
    Cache<T>& cache, const std::string& id, const Fetch& fetch, CacheManager::OneCallback<T> callback) {
    // A failed fetch and an unknown id look the same to the caller: false and a null pointer.
    GetMany<T>(
        cache, {id}, fetch, [callback = std::move(callback)](bool, std::vector<std::shared_ptr<T>> found) {
            callback(!found.empty(), found.empty() ? nullptr : found.front());
        });
}

}

void CacheManager::GetUserAdminOnly(const std::string& userId, OneCallback<User> callback) {
    GetOne(userCache, userId, UserService::GetSpecificUsers, std::move(callback));
}
void CacheManager::GetUsersAdminOnly(const std::vector<std::string>& userIds, ManyCallback<User> callback) {
    GetMany(userCache, userIds, UserService::GetSpecificUsers, std::move(callback));
}
void CacheManager::GetLevel(const std::string& levelId, int32_t levelVersion, OneCallback<Level> callback) {
    const std::shared_ptr<Level> known = levelCache.GetOr(levelId, nullptr);
    // With version 3 cached, a request for version 2 is answered at once, and one for version 4
    // fetches.
    if (known && known->version >= levelVersion) return callback(true, known);
    LevelService::GetSpecificLevels(
        {levelId}, [=, this, callback = std::move(callback)](auto, const std::vector<Level>& fetched) {
            if (!fetched.empty()) levelCache.Set(levelId, std::make_shared<Level>(fetched.front()));
            const std::shared_ptr<Level> latest = levelCache.GetOr(levelId, nullptr);  // else an earlier one
            callback(latest != nullptr, latest);
        });
}
void CacheManager::GetLevels(const std::vector<std::string>& levelIds, ManyCallback<Level> callback) {
    GetMany(levelCache, levelIds, LevelService::GetSpecificLevels, std::move(callback));
}

}
