// Weak handles to objects and components.
//
// Whoever doesn't own an object or component holds a Ref to it. It tests false once the target is destroyed,
// yet can still be compared, so that a list can be searched for something that is gone. Main thread only.
#pragma once

#include <compare>
#include <cstdint>
#include <functional>
#include <type_traits>

namespace Brastel {

// Base of everything that a Ref can point to.
class Tracked {
public:
    Tracked();
    Tracked(const Tracked&) = delete;
    Tracked& operator=(const Tracked&) = delete;
    virtual ~Tracked();

    // False from the moment of destruction on, although the memory lives until the end of the frame.
    bool IsAlive() const;

protected:
    void Forget();  // every Ref to this tests false from now on

private:
    friend class RefBase;
    uint32_t slot, generation;
};

class RefBase {
public:
    // Null, as opposed to something that was destroyed.
    bool IsNone() const { return generation == 0; }
    bool IsDestroyed() const { return generation != 0 && Target() == nullptr; }
    bool operator==(const RefBase&) const = default;
    size_t Hash() const { return std::hash<uint64_t>()(uint64_t(generation) << 32 | slot); }

protected:
    RefBase() = default;
    explicit RefBase(const Tracked* target);
    Tracked* Target() const;

private:
    uint32_t slot = 0, generation = 0;
};

template <class T>
class Ref : public RefBase {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : RefBase(target) {}
    template <class Derived>
        requires(std::is_base_of_v<T, Derived> && !std::is_same_v<T, Derived>)
    Ref(const Ref<Derived>& other) : Ref(other.Get()) {}

    T* Get() const { return static_cast<T*>(Target()); }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Target() != nullptr; }
    bool operator==(const Ref& other) const { return RefBase::operator==(other); }
    bool operator==(const T* other) const { return Get() == other; }
};

}

template <class T>
struct std::hash<Brastel::Ref<T>> {
    size_t operator()(const Brastel::Ref<T>& ref) const { return ref.Hash(); }
};
