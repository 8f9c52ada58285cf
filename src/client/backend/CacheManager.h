// Players and levels that screens have asked for by their ids, so that each is fetched once.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

struct Level;
struct User;

class CacheManager : public Singleton<CacheManager> {
public:
    template <class T>
    using OneCallback = std::function<void(bool isFound, std::shared_ptr<T>)>;
    // In no certain order; those that don't exist are left out.
    template <class T>
    using ManyCallback = std::function<void(bool isOk, std::vector<std::shared_ptr<T>>)>;

    // All call back at once when nothing has to be fetched. Only administrators may look up players.
    void GetUserAdminOnly(const std::string& userId, OneCallback<User> callback);
    void GetUsersAdminOnly(const std::vector<std::string>& userIds, ManyCallback<User> callback);
    // In that version at least: what is known of an earlier one is asked for anew.
    void GetLevel(const std::string& levelId, int32_t levelVersion, OneCallback<Level> callback);
    void GetLevels(const std::vector<std::string>& levelIds, ManyCallback<Level> callback);

private:
    OrderedMap<std::string, std::shared_ptr<User>> userCache;
    OrderedMap<std::string, std::shared_ptr<Level>> levelCache;
};

}
