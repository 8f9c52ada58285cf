// Asks a new player to accept the terms of service. Nothing goes on before.
#pragma once

#include "src/client/ui/dialogs/BaseUI.h"

namespace Brastel {

class TermsUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/terms";

    void OnClickAccept();
    void Back() override {}

private:
    DESCRIBED_PRIVATELY(TermsUI)
};
DESCRIBE_DERIVED(TermsUI, BaseUI, OnClickAccept)

}
