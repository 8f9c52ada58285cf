// News for all players: a picture, a text, perhaps a link, perhaps a reward.
#pragma once

#include "engine/widgets/Image.h"
#include "src/client/ui/images/RemoteImageLoader.h"
#include "src/client/ui/widgets/OpenLinkButton.h"
#include "src/features/menu/MessageUI.h"
#include "src/shared/records/economy/Offer.h"

namespace Brastel {

// Shows one record of news in the dialog that MessageUI provides: Open takes the record, and the
// two overrides replace the base's steps for telling the servers and for remembering that it was
// seen.
class GlobalNotificationUI final : public MessageUI {
public:
    static constexpr std::string_view VIEW = "views/global_notification";

    using MessageUI::Open;
    // The using line above keeps the base's Open overloads callable; this overload would otherwise
    // hide them.
    void Open(const GlobalNotification& notification);

private:
    DESCRIBED_PRIVATELY(GlobalNotificationUI)
    void ShowPicture();
    void TellServers(const std::string& chosenMaterialId, Answer answer) override;
    void RememberAsSeen() override;

    Ref<Object> headerGo;
    Ref<RemoteImageLoader> remoteImageLoader;
    Ref<Image> localImage;
    Ref<OpenLinkButton> linkButton;
    Ref<Label> linkLabel;
    Ref<Image> linkIcon;

    // Held by value, so the dialog doesn't depend on the session's list while it is open.
    GlobalNotification globalNotification;
};
DESCRIBE_DERIVED(
    GlobalNotificationUI, MessageUI, headerGo, remoteImageLoader, localImage, linkButton, linkLabel, linkIcon)

}
