// The base of managers: components of which one lives at a time and that any code reaches.
//
//     class CacheManager : public Singleton<CacheManager> { ... };
//     CacheManager::Instance().Clear();
#pragma once

#include <functional>
#include <string>

#include "engine/base/Error.h"
#include "engine/base/TypeName.h"
#include "engine/object/Object.h"
#include "engine/object/Runtime.h"
#include "engine/object/Scene.h"

namespace Brastel {

// Calls made later on the main thread. They belong to the component: once its object is destroyed or
// deactivated they never come.
class DeferredCalls : public Component {
public:
    void CallAfterDelay(float seconds, std::function<void()> callback);  // of real time
    void CallNextFrame(std::function<void()> callback);
    void CallAtEndOfFrame(std::function<void()> callback);  // after it has been drawn
};

// T is the class itself. One that extends a hook calls the hook of this base as well.
template <class T>
class Singleton : public DeferredCalls {
public:
    // Throws MissingValueError where the loaded scenes have none.
    static T& Instance() {
        if (T* found = FindInstance()) return *found;
        throw MissingValueError("no scene has an active " + TypeName(typeid(T)));
    }

    // The registered one, else the first active one of the loaded scenes, else null. Makes nothing.
    static T* FindInstance() {
        if (!instance && Runtime::Exists()) {
            for (const auto& scene : Runtime::Current().Scenes()) {
                instance = scene->Root().template GetInTree<T>();
                if (instance) break;
            }
        }
        return instance.Get();
    }

    // Whether one is registered; searches nothing.
    static bool HasInstance() { return bool(instance); }

    // The first one wins: another takes its whole object with it.
    void OnCreate() override {
        if (!instance) {
            instance = static_cast<T*>(this);
        } else if (instance != static_cast<T*>(this)) {
            object->Destroy();
        }
    }

    void OnDestroy() override {
        if (instance == static_cast<T*>(this)) instance = nullptr;
    }

private:
    inline static Ref<T> instance;
};

}
