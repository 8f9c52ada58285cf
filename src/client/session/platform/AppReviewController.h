// Asks players to rate the game: at a good moment, once a version, and only those who know it well.
#pragma once

#include <functional>
#include <memory>

#include "src/shared/core/Singleton.h"

namespace Brastel {

// The question itself, as the maker of the device shows it. Whether it does, nobody learns.
class ReviewService {
public:
    using Callback = std::function<void(const std::string& error)>;  // empty: it went well

    virtual ~ReviewService() = default;
    virtual void Request(Callback callback) { callback("NOT_AVAILABLE"); }
    virtual void Launch(Callback callback) { callback("NOT_AVAILABLE"); }
};

class AppReviewController : public Singleton<AppReviewController> {
public:
    virtual void Show();

    std::unique_ptr<ReviewService> service = std::make_unique<ReviewService>();

private:
    Routine Review();
};

}
