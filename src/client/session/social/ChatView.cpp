/*
 * Shows the chat of groups, lobbies and clubs in one common form. ChatLine turns the three kinds
 * of events into one record, ChatItem draws a record as speech or as a notice, and ChatView sorts
 * the lines, fills its pool of items and refreshes their ages every second. Typed text leaves
 * through OnSend, and TakeBack can return it to the field.
 */
#include "src/client/session/social/ChatView.h"

#include <algorithm>

#include "engine/data/Text.h"
#include "engine/input/Input.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/session/DataController.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/lists/ScrollViewExtensions.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/Club.h"
#include "src/shared/records/social/Group.h"
#include "src/shared/records/social/Lobby.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(ChatItem)
REGISTER_COMPONENT(ChatView)

namespace {

// What happens in groups and lobbies, by the names of their events.
constexpr std::pair<std::string_view, std::string_view> EVENT_TEXTS[] = {
    {"USER_JOINED", "x_joined"},   {"USER_LEFT", "x_left"},
    {"USER_INVITED", "x_invited"}, {"USER_REJECTED_INVITATION", "x_rejected_invitation"},
    {"USER_REMOVED", "x_removed"}, {"LEADER_CHANGED", "leader_is_x"},
    {"HOST_CHANGED", "host_is_x"},
};

// Empty when the event doesn't say it.
std::string TextOf(const Json& data, std::string_view name) {
    // A value of another kind, such as a number, counts as missing instead of being converted.
    const Json* text = data.Find(name);
    return text && text->GetKind() == Json::Kind::TEXT ? text->ToText() : "";
}

}

// Works for event types that have date, data and a type with the value CHAT; each has its own
// enum, which decltype finds.
template <class Event>
void ChatLine::Read(const Event& event) {
    date = event.date;
    userId = TextOf(event.data, "userId");
    displayName = TextOf(event.data, "displayName");
    isSpoken = event.type == decltype(event.type)::CHAT;
    if (isSpoken) {
        playerIcon = TextOf(event.data, "playerIcon");
        skin = TextOf(event.data, "skin");
        text = TextOf(event.data, "text");
        return;
    }
    // Notices are matched by the enum's name, so one table serves the different enums. USER_JOINED
    // with the name Ann becomes the text "x_joined" filled with Ann. An event that isn't in the
    // table leaves the text empty.
    const auto found = std::ranges::find(
        EVENT_TEXTS, EnumName(event.type), [](const auto& eventText) { return eventText.first; });
    if (found != std::end(EVENT_TEXTS)) text = Localization::Get(found->second, displayName);
}

ChatLine::ChatLine(const GroupEvent& event) { Read(event); }
ChatLine::ChatLine(const LobbyEvent& event) { Read(event); }
ChatLine::ChatLine(const ClubChannelEvent& event) { Read(event); }

// Items come from a pool and may have shown another line before, so both halves are switched on or
// off each time. The line has to be stored before ShowAge, which reads it.
void ChatItem::Initialize(const ChatLine& newLine) {
    line = newLine;
    ShowAge();
    eventGo->SetActive(!line->isSpoken);
    chatGo->SetActive(line->isSpoken);
    if (!line->isSpoken) {
        eventLabel->SetText(line->text);
        return;
    }
    const bool isMine = line->userId == Session().User->id;
    speechBox->SetStyle(isMine ? "my speech" : "speech");
    tailBox->SetStyle(isMine ? "my speech tail" : "speech tail");
    playerIconView->Initialize(line->playerIcon);
    skinView->Initialize(line->skin);
    displayNameLabel->SetText(line->displayName);
    textLabel->SetText(line->text);
}

void ChatItem::ShowAge() {
    Label& label = line->isSpoken ? *timeLabel : *eventTimeLabel;
    label.SetText(
        StringUtils::GetShortDurationString(ServerTime::Now() - line->date, DurationFormat::ABBREVIATION));
}

void ChatItem::OnLongPressTooltip() {
    // An item without a line, or a line that names no user, has nobody to show.
    if (!line || line->userId.empty()) return;
    const Label& name = line->isSpoken ? *displayNameLabel : *eventLabel;
    TooltipBuilder::ShowUserTooltip(
        line->userId, *name.object, {}, {.messageText = line->isSpoken ? line->text : ""});
}

void ChatView::OnCreate() {
    linePool.emplace(*chatList->Content()->object);
    chatInputField->onSubmit.Add(this, [this](const std::string&) { OnClickSend(); });
}

// Marks the next Show as the first one since opening, which makes it scroll to the newest line
// wherever the list stood.
void ChatView::OnEnable() {
    isNew = true;
    Run(ShowAges());
}

Routine ChatView::ShowAges() {
    for (;;) {
        co_await RealSeconds(1);
        for (const auto& item : linePool->GetActiveItems()) item->ShowAge();
    }
}

bool ChatView::IsAtEnd() const {
    // Position 0 is the bottom, with a little room for rounding. A list shorter than its view
    // can't be scrolled and counts as being at its end.
    return chatList->VerticalPosition() <= 0.01f || chatList->ContentSize().y < chatList->ViewSize().y;
}

void ChatView::Show(std::vector<ChatLine> lines) {
    // Has to be found out before the lines are set, as new lines change the size of the content.
    // Players who have scrolled up to read are left where they are.
    const bool follows = std::exchange(isNew, false) || IsAtEnd();
    // Stable, so that lines of the same date keep the order in which they were given.
    std::ranges::stable_sort(lines, {}, &ChatLine::date);
    linePool->Set(lines);
    if (follows) CallNextFrame([this] { ScrollViewExtensions::ScrollToBottom(*chatList); });
}

// The field is emptied once more in the next frame: keyboards on the screen may finish their word after it.
void ChatView::OnClickSend() {
    // The text is copied before the field is emptied, since it is still needed for sending.
    const std::string text(Trim(chatInputField->Text()));
    chatInputField->SetText("");
    CallNextFrame([this] {
        chatInputField->SetText("");
        if (Input::HasKeyboard()) chatInputField->StartEditing();  // for the next line
    });
    // Sending comes last, so that a TakeBack called from within OnSend is queued behind the second
    // emptying. Text of mere spaces clears the field but isn't sent.
    if (!text.empty() && OnSend) OnSend(text);
}

// After the field has been emptied for good, and unless the next line is being written.
void ChatView::TakeBack(const std::string& text) {
    CallNextFrame([this, text] {
        if (chatInputField->Text().empty()) chatInputField->SetText(text);
    });
}

}
