// Ties the player's account to others, so that it can be reached from another device: the games account of
// this one, Apple, Google, or an e-mail address with a password.
#pragma once

#include "engine/base/Task.h"
#include "src/client/session/FeatureDialogs.h"

namespace Brastel {

struct SignInProvider;

class LinkUI final : public LinkUIBase {
public:
    void Open() override;

private:
    DESCRIBED_PRIVATELY(LinkUI)
    void OnClickLinkGooglePlay();
    void OnClickLinkApple();
    void OnClickLinkGoogle();
    void OnClickLinkEmail();

    // One that is linked already asks whether to unlink it.
    void Click(const SignInProvider& provider, std::function<void()> link);
    void Prove(std::function<void()> next);
    void ClickProof(const SignInProvider& provider);
    void ReauthenticateBeforeLinkEmail();
    void LinkEmail();
    void Link(const SignInProvider& provider, Task<> task, const std::string& email = "");
    void Unlink(const SignInProvider& provider);
    void UpdateUI();

    Ref<Object> googlePlayLinkedGo, appleLinkedGo, googleLinkedGo, emailLinkedGo;
};
DESCRIBE_DERIVED(
    LinkUI, BaseUI, googlePlayLinkedGo, appleLinkedGo, googleLinkedGo, emailLinkedGo, OnClickLinkGooglePlay,
    OnClickLinkApple, OnClickLinkGoogle, OnClickLinkEmail)

}
