// What is said in a group, a lobby or a club, and what happens there, with the field to write in.
//
//     chatView->OnSend = [this](const std::string& text) {
//         GroupService::SendGroupChatMessage(text, chatView->WhenSent(text));
//     };
//     chatView->Show(data.GroupEvents);
//
// New lines are followed, unless the player reads older ones. What players write is shown as it is: tags in
// it are letters.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/controls/ScrollView.h"
#include "engine/controls/TextField.h"
#include "engine/data/DateTime.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

struct ClubChannelEvent;
struct GroupEvent;
struct LobbyEvent;

struct ChatLine {
    DateTime date;
    bool isSpoken = false;  // else something has happened: `text`
    std::string userId, displayName, playerIcon, skin, text;

    ChatLine(const GroupEvent& event);
    ChatLine(const LobbyEvent& event);
    ChatLine(const ClubChannelEvent& event);

private:
    template <class Event>
    void Read(const Event& event);
};

class ChatItem final : public Component, public IPoolItem<ChatLine> {
public:
    void Initialize(const ChatLine& line) override;
    void ShowAge();
    void OnLongPressTooltip();

private:
    DESCRIBED_PRIVATELY(ChatItem)

    Ref<Object> eventGo, chatGo;
    Ref<Label> eventLabel, eventTimeLabel, displayNameLabel, timeLabel, textLabel;
    Ref<PlayerIconView> playerIconView;
    Ref<SkinView> skinView;
    Ref<StyledBox> speechBox, tailBox;

    std::optional<ChatLine> line;
};
DESCRIBE(
    ChatItem, eventGo, chatGo, eventLabel, eventTimeLabel, displayNameLabel, timeLabel, textLabel,
    playerIconView, skinView, speechBox, tailBox, OnLongPressTooltip)

class ChatView final : public DeferredCalls {
public:
    std::function<void(const std::string& text)> OnSend;

    template <class Event>
    void Show(const std::vector<Event>& events) {
        Show(std::vector<ChatLine>(events.begin(), events.end()));
    }
    void Show(std::vector<ChatLine> lines);

    // For the call that sends the text: when it fails, the player reads why and has the words again. Servers
    // that have no other reason get too many at once.
    auto WhenSent(const std::string& text) {
        return [view = Ref<ChatView>(this), text](auto result) {
            using Result = decltype(result);
            if (result == Result::SUCCESS) return;
            result == Result::INTERNAL_ERROR ? ShowToast("chat_not_sent") : ToastProblem()(result);
            if (view) view->TakeBack(text);
        };
    }

    void OnCreate() override;
    void OnEnable() override;

private:
    DESCRIBED_PRIVATELY(ChatView)
    Routine ShowAges();
    bool IsAtEnd() const;
    void OnClickSend();
    void TakeBack(const std::string& text);

    Ref<ScrollView> chatList;
    Ref<TextField> chatInputField;

    bool isNew = true;  // whoever comes to the chat sees what was said last
    std::optional<ItemPool<ChatItem, ChatLine>> linePool;
};
DESCRIBE(ChatView, chatList, chatInputField, OnClickSend)

}
