// Lists of listeners.
//
// Listeners are named by (owner, token): adding the same pair again replaces the earlier one, and a listener
// whose owner is destroyed falls silent. While an event is raised a listener may remove itself, add others or
// destroy the event's owner.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <tuple>
#include <vector>

#include "engine/base/Log.h"
#include "engine/object/Ref.h"

namespace Brastel {

class Component;
class Object;

class EventBase {
public:
    virtual ~EventBase() = default;
    // Listens without taking the arguments.
    virtual void AddPlain(Ref<Tracked> owner, std::function<void()> call, std::string token) = 0;

    // A handler that a template names. It is copied with the event, unlike listeners added by code.
    struct Binding {
        Ref<Component> target;
        std::string handler;
        bool hasArgument = false;  // a fixed one: OnClickTab(2)
        std::string argument;
        Ref<Object> object;  // what the argument names, for a handler that takes an object
    };
    std::vector<Binding> bindings;
};

template <class... Args>
class Event : public EventBase {
public:
    Event() = default;
    Event(const Event&) {}  // a copy starts without listeners
    Event& operator=(const Event&) { return *this; }

    void Add(Ref<Tracked> owner, std::function<void(Args...)> call, std::string token = "") {
        Remove(owner, token);
        Change().push_back({owner, std::move(token), std::move(call)});
    }
    void Remove(Ref<Tracked> owner, const std::string& token = "") {
        if (IsEmpty()) return;
        std::erase_if(Change(), [&](const Listener& l) { return l.owner == owner && l.token == token; });
    }
    void RemoveAll(Ref<Tracked> owner) {
        if (IsEmpty()) return;
        std::erase_if(Change(), [&](const Listener& l) { return l.owner == owner; });
    }
    void Clear() { listeners = nullptr; }
    bool IsEmpty() const { return !listeners || listeners->empty(); }

    // Calls every listener of this moment that is still listed and alive when its turn comes.
    void Raise(Args... args) const {
        std::shared_ptr<List> called = listeners;
        if (!called) return;
        if (!life) life = std::make_shared<char>();
        std::weak_ptr<char> alive = life;
        for (const Listener& listener : *called) {
            if (listener.owner.IsDestroyed()) continue;
            if (alive.expired()) return;
            if (listeners != called && !StillListed(listener)) continue;
            try {
                listener.call(args...);
            } catch (...) {
                Log::Error("unhandled exception in a listener: " + Log::CurrentException());
            }
        }
    }

    void AddPlain(Ref<Tracked> owner, std::function<void()> call, std::string token) override {
        Add(owner, [call = std::move(call)](Args...) { call(); }, std::move(token));
    }

private:
    struct Listener {
        Ref<Tracked> owner;
        std::string token;
        std::function<void(Args...)> call;
    };
    using List = std::vector<Listener>;

    // The list may be in use by a raise, which keeps the old one.
    List& Change() {
        if (!listeners) {
            listeners = std::make_shared<List>();
        } else if (listeners.use_count() > 1) {
            listeners = std::make_shared<List>(*listeners);
        }
        return *listeners;
    }
    bool StillListed(const Listener& listener) const {
        if (!listeners) return false;
        for (const Listener& l : *listeners) {
            if (l.owner == listener.owner && l.token == listener.token) return true;
        }
        return false;
    }

    std::shared_ptr<List> listeners;
    mutable std::shared_ptr<char> life;  // tells a raise that its event is gone
};

}
