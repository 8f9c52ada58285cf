// One WebSocket carries everything. It is opened while somebody listens, and again whenever it is lost; what
// is listened to is then asked for from the version that was last heard of.
#include "src/client/backend/LiveDatabase.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/net/NetworkError.h"
#include "engine/net/WebSocket.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/ServerAddress.h"
#include "src/client/backend/ServerTime.h"

namespace Brastel {

REGISTER_COMPONENT(LiveDatabase)

namespace {

// Answered here from isConnected and never sent to the server.
constexpr const char* CONNECTION_PATH = ".info/connected";
constexpr double LONGEST_SILENCE = 20;                   // seconds; the server speaks up every 10
constexpr double LONGEST_UNCERTAINTY = 15;               // until a listener hears that there is nothing
constexpr double SHORTEST_PAUSE = 1, LONGEST_PAUSE = 5;  // between two tries to connect
// The close code on which the token is forgotten, so that the next try asks for a new one.
constexpr uint16_t SESSION_ENDED = 4001;

// Its values are entries of a list: each is told once, and none stands for the whole.
bool IsList(const std::string& path) { return path.ends_with("/events"); }

}

// One registration. The listener owns it, while `places` holds only weak pointers, so letting go
// of the listener is what ends the listening.
struct LiveDatabaseListener::Place {
    std::string path;
    LiveDatabase::Handler handler;
    double start;
    // Set by the first call of the handler, whether with a value or with nothing; from then on
    // Update leaves the place alone.
    bool isTold = false;
};

// The last part of the path: "rooms/7" gives "7". Without a slash rfind returns npos, which plus
// one is 0, and the whole path is the key.
std::string LiveDatabaseListener::GetKey() const {
    return place ? place->path.substr(place->path.rfind('/') + 1) : "";
}

LiveDatabase::LiveDatabase() = default;
LiveDatabase::~LiveDatabase() = default;

void LiveDatabase::OnEnable() {
    Run(KeepConnection());
    // What was known belonged to the former user. Losing the connection makes KeepConnection come
    // back with a token of the new one.
    Auth::Instance().onStateChanged.Add(this, [this] {
        values.Clear();
        Lose("somebody else is signed in");
    });
}

LiveDatabaseListener LiveDatabase::Listen(const std::string& path, Handler handler) {
    // The first listener of a path, and every listener of a list, starts without a known version,
    // so the server is asked from the beginning. Later listeners of an ordinary path are served
    // from `values` by Update. Without a connection, SetConnected asks later.
    if (PlacesAt(path).empty() || IsList(path)) {
        values.Remove(path);
        if (isConnected) SendListen(path);
    }
    LiveDatabaseListener listener;
    listener.place = std::make_shared<Place>(Place{path, std::move(handler), GetClock().realTime});
    places.push_back(listener.place);
    return listener;
}

// Returns owning pointers, so the places stay alive while their handlers run, even if a handler
// lets go of its own listener.
std::vector<std::shared_ptr<LiveDatabase::Place>> LiveDatabase::PlacesAt(const std::string& path) const {
    std::vector<std::shared_ptr<Place>> found;
    for (const std::weak_ptr<Place>& weak : places) {
        std::shared_ptr<Place> place = weak.lock();
        if (place && place->path == path) found.push_back(std::move(place));
    }
    return found;
}

void LiveDatabase::Update() {
    StopUnheard();
    // Goes by index because a handler may call Listen, which appends to `places` and would
    // invalidate iterators.
    for (size_t n = 0; n < places.size(); ++n) {
        const std::shared_ptr<Place> place = places[n].lock();
        if (!place || place->isTold) continue;
        if (place->path == CONNECTION_PATH) {
            Tell(*place, isConnected);
        } else if (const Value* known = values.Find(place->path)) {
            // An empty value ends the waiting when the last try to connect failed or after 15
            // seconds. A real value that arrives later is still told, by Receive.
            Tell(*place, known->value);
        } else if ((!isConnected && isCutOff) || GetClock().realTime - place->start > LONGEST_UNCERTAINTY) {
            Tell(*place, {});
        }
    }
}

void LiveDatabase::StopUnheard() {
    if (std::erase_if(places, [](const std::weak_ptr<Place>& place) { return place.expired(); }) == 0) return;
    for (const auto& [path, value] : values) {
        if (!PlacesAt(path).empty()) continue;
        if (isConnected) Send("STOP", path, {}, {});
        values.Remove(path);
    }
}

bool LiveDatabase::IsWanted() const {
    return Auth::Instance().CurrentUser() && !GetServerUrl().empty() &&
           std::ranges::any_of(places, [](const std::weak_ptr<Place>& place) { return !place.expired(); });
}

// The server confirms that it is listened to once it has told what is new.
bool LiveDatabase::IsUpToDate() const {
    // Writes have no listenedPath and so don't count; only unanswered LISTEN messages do.
    return isConnected &&
           std::ranges::all_of(unconfirmed, [](const auto& sent) { return sent.value.listenedPath.empty(); });
}

// Each round waits until a connection is wanted, gets a token, holds the connection until it is
// lost and then pauses. The first failure is retried without a pause; the next ones wait 1, 2, 4
// and then 5 seconds at a time. A connection that lasted over 5 seconds starts this count anew.
Routine LiveDatabase::KeepConnection() {
    for (int failures = 0;; ++failures) {
        Until wanted([this] { return IsWanted(); });
        co_await std::move(wanted);
        const Task<std::string> token = Auth::Instance().GetToken();
        // A failed request for a token ends this wait too; the round then counts as a try that
        // didn't connect.
        Until known([&] { return token.HasEnded(); });
        co_await std::move(known);

        bool wasConnected = false;
        const double start = GetClock().realTime;
        if (token.State() == TaskState::COMPLETED) {
            Open(*token.Result());
            Until lost([&] {
                // Gathered while waiting, since Lose has already reset isConnected by the time the
                // wait ends.
                wasConnected |= isConnected;
                return !socket || !IsWanted() || GetClock().realTime - lastHeard > LONGEST_SILENCE;
            });
            co_await std::move(lost);
            // Does nothing if the socket has already gone; otherwise it drops one that is silent
            // or no longer wanted.
            Lose("the server is silent");
        }
        isCutOff = !wasConnected;
        // A server that lets clients in and turns them out at once isn't asked again without a pause.
        if (wasConnected && GetClock().realTime - start > LONGEST_PAUSE) failures = 0;
        if (failures == 0) continue;
        const double end = GetClock().realTime;
        const double pause = std::min(LONGEST_PAUSE, std::exp2(failures - 1));
        // Cleared first so that only a sign of the server during this pause shortens it; the
        // condition reads the member anew each time.
        isServerNear = false;
        Until due([=, this] { return GetClock().realTime - end > (isServerNear ? SHORTEST_PAUSE : pause); });
        co_await std::move(due);
    }
}

void LiveDatabase::Open(const std::string& token) {
    // Gives the opening, too, the full 20 seconds before it counts as silence.
    lastHeard = GetClock().realTime;
    socket = std::make_unique<WebSocket>(GetServerSocketUrl() + "/live?token=" + token);
    socket->onOpen.Add(this, [this] {
        lastHeard = GetClock().realTime;
        SetConnected(true);
    });
    // Any text counts as a sign of life, even one that can't be read; that one is logged and the
    // connection stays.
    socket->onText.Add(this, [this](const std::string& text) {
        lastHeard = GetClock().realTime;
        try {
            Receive(text);
        } catch (...) {
            Log::Error("can't read what the database says: " + Log::CurrentException());
        }
    });
    socket->onClosed.Add(this, [this](uint16_t code, const std::string& reason) {
        if (code == SESSION_ENDED) Auth::Instance().ForgetToken();
        Lose("closed with " + std::to_string(code) + " " + reason);
    });
    socket->onError.Add(this, [this](const std::string& why, int status) {
        // A server out of reach says nothing of the token.
        if (status == WebSocket::UNAUTHORIZED) Auth::Instance().ForgetToken();
        Lose(why);
    });
    socket->Open();
}

// Whoever awaits an answer gets a NetworkError, and their writes aren't repeated. The known values
// stay, so that listening can resume from their versions.
void LiveDatabase::Lose(const std::string& why) {
    if (!socket) return;
    Log::Info("the connection to the database ends: " + why);
    socket = nullptr;
    const OrderedMap<int, Message> lost = std::exchange(unconfirmed, {});
    for (const auto& [id, message] : lost) {
        TaskSource<> source = message.source;
        source.Fail(std::make_exception_ptr(NetworkError(why)));
    }
    SetConnected(false);
}

void LiveDatabase::SetConnected(bool value) {
    if (isConnected == value) return;
    isConnected = value;
    if (value) {
        isCutOff = false;
        // The new connection knows nothing of earlier requests, so each path is asked for again,
        // once however many listen to it.
        std::vector<std::string> paths;
        for (const std::weak_ptr<Place>& weak : places) {
            const std::shared_ptr<Place> place = weak.lock();
            if (place && std::ranges::find(paths, place->path) == paths.end()) paths.push_back(place->path);
        }
        for (const std::string& path : paths) SendListen(path);
    }
    Tell(CONNECTION_PATH, value);
}

void LiveDatabase::Receive(const std::string& text) {
    const Json message = Json::Parse(text);
    const std::string& type = message["type"].ToText();
    if (type == "VALUE") {
        const std::string& path = message["path"].ToText();
        const Json& value = message["value"];
        // Of a list only the version is kept: it is needed to go on after a lost connection, but
        // an entry must not be told to later listeners as the whole value.
        values.Set(path, {message["version"].ToInt64(), IsList(path) ? Json() : value});
        Tell(path, value);
    } else if (type == "DONE") {
        const int id = message["id"].ToInt32();
        if (const Json* time = message.Find("time"))
            ServerTime::Set(DateTime::FromTimestamp(time->ToInt64()));
        const Message* sent = unconfirmed.Find(id);
        if (!sent) return;
        // Copied because removing the entry ends what `sent` points to. The copy's source still
        // completes the same task.
        Message answered = *sent;
        unconfirmed.Remove(id);
        const Json* code = message.Find("code");
        if (!code) return answered.source.Complete();
        answered.source.Fail(std::make_exception_ptr(InvalidDataError("refused: " + code->ToText())));
        // A refused path will bring no value, so its listeners hear at once that there is nothing.
        if (!answered.listenedPath.empty()) Tell(answered.listenedPath, {});
    }
}

void LiveDatabase::Tell(const std::string& path, const Json& value) {
    for (const std::shared_ptr<Place>& place : PlacesAt(path)) Tell(*place, value);
}

void LiveDatabase::Tell(Place& place, const Json& value) {
    // Set before the call, so that a handler that throws isn't tried again at every Update.
    place.isTold = true;
    try {
        place.handler(value);
    } catch (...) {
        Log::Error("a value of " + place.path + " can't be used: " + Log::CurrentException());
    }
}

void LiveDatabase::SendListen(const std::string& path) {
    if (path == CONNECTION_PATH) return;
    Json::Members more;
    // With version 41 known the message carries "after": 41, and the server need only tell what is
    // newer.
    if (const Value* known = values.Find(path)) more.push_back({"after", known->version});
    Send("LISTEN", path, std::move(more), {.source = {}, .listenedPath = path});
}

Task<> LiveDatabase::Write(const std::string& path, const Json& value) { return Send("WRITE", path, value); }

Task<> LiveDatabase::WriteOnDisconnect(const std::string& path, const Json& value) {
    return Send("ON_DISCONNECT", path, value);
}

Task<> LiveDatabase::Send(const char* type, const std::string& path, const Json& value) {
    Message message;
    if (isConnected) {
        // The message is passed as a copy that shares its source, so the task returned below ends
        // with the server's answer.
        Send(type, path, {{"value", value}}, message);
    } else {
        message.source.Fail(std::make_exception_ptr(NetworkError("there is no connection")));
    }
    return message.source.GetTask();
}

// Needs an open connection, which callers check through isConnected. The id ties the server's DONE
// to the entry in `unconfirmed`; it keeps counting across connections, so an answer can't match an
// older message.
void LiveDatabase::Send(const char* type, const std::string& path, Json::Members more, Message message) {
    Json text = Json::Record({{"type", type}, {"id", ++lastId}, {"path", path}});
    for (Json::Member& member : more) text.GetMembers().push_back(std::move(member));
    unconfirmed.Set(lastId, std::move(message));
    socket->SendText(text.ToString());
}

}
