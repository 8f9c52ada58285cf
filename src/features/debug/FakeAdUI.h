// Stands in for advertisements, which need the library of whoever sells them: the developer chooses how each
// one ends.
#pragma once

#include <functional>

#include "src/client/session/platform/AdFormat.h"
#include "src/client/ui/dialogs/BaseUI.h"

namespace Brastel {

class FakeAdUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/fake_ad";
    using Callback = std::function<void(AdResult result, const std::string& message)>;

    using BaseUI::Open;
    void Open(Callback newCallback);
    void Back() override { OnClickAdCanceled(); }

    void OnClickAdSuccess() { End(AdResult::SUCCESS); }
    void OnClickAdCanceled() { End(AdResult::CANCELED); }
    void OnClickAdUnavailable() { End(AdResult::UNAVAILABLE); }
    void OnClickAdError() { End(AdResult::ERROR, "fake error"); }

private:
    void End(AdResult result, const std::string& message = "");

    Callback callback;
};
DESCRIBE_DERIVED(FakeAdUI, BaseUI, OnClickAdSuccess, OnClickAdCanceled, OnClickAdUnavailable, OnClickAdError)

// Always has an advertisement, which is that page.
class FakeAdService final : public AdService {
public:
    void Start(const Settings&, std::function<void(const std::string& error)> callback) override {
        callback("");
    }
    std::unique_ptr<Ad> Make(AdKind kind, const std::string& placement, Ad::Events events) override;
};

}
