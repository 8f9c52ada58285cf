// Something that needs the library of another maker: advertisements, notifications, reports of crashes. Each
// has a harmless form of its own, which does nothing and says so; a build for a device puts the real one in
// its place:
//
//     struct Consent : OutsideService<Consent> { virtual bool CanRequestAds() const { return false; } };
//     class ConsentByThatLibrary : public Consent { ... };
//
//     Consent::Set(std::make_unique<ConsentByThatLibrary>());  // at the start of the program
//     Consent::Instance().CanRequestAds();
//
// It lives as long as the runtime that it was set in.
#pragma once

#include <memory>

#include "engine/object/Runtime.h"

namespace Brastel {

template <class T>
class OutsideService {
public:
    virtual ~OutsideService() = default;

    static T& Instance() { return *Runtime::Current().Service<Holder>().service; }
    static void Set(std::unique_ptr<T> service) {
        Runtime::Current().Service<Holder>().service = std::move(service);
    }

private:
    struct Holder {
        std::unique_ptr<T> service = std::make_unique<T>();
    };
};

}
