// Advertisements that fill the screen. They need the library of whoever sells them; without it there are
// none.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "src/client/backend/platform/OutsideService.h"

namespace Brastel {

enum class AdKind { INTERSTITIAL, REWARDED };

// One advertisement: loaded, then shown once. Its events may come on any thread.
class Ad {
public:
    struct Events {
        std::function<void(double ecpm)> loaded;
        std::function<void()> failedToLoad;
        std::function<void(double revenue, const std::string& network)> impression;  // in dollars
        std::function<void()> earnedReward;
        std::function<void()> dismissed;
        std::function<void(const std::string& error)> failedToShow;
    };

    virtual ~Ad() = default;
    virtual void Load() = 0;
    virtual bool IsReady() const = 0;
    virtual void Show() = 0;
};

class AdService : public OutsideService<AdService> {
public:
    struct Settings {
        std::string appKey, userId;
        bool hasUserConsent = false;
        bool isDebug = false;  // shows advertisements that nobody pays for, and logs much
    };

    // The error is empty when it runs. May be called again, for another player.
    virtual void Start(const Settings&, std::function<void(const std::string& error)> callback) {
        callback("not available");
    }
    virtual std::unique_ptr<Ad> Make(AdKind, const std::string& /*placement*/, Ad::Events) { return nullptr; }
};

}
