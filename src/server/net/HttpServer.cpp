#include "src/server/net/HttpServer.h"

#include <array>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <ctime>
#include <deque>
#include <unordered_map>

#include "engine/base/Log.h"
#include "engine/data/JsonBinding.h"
#include "engine/data/Text.h"
#include "engine/net/Origin.h"
#include "src/server/Server.h"
#include "src/server/TimeKeeping.h"
#include "src/server/levels/RunValidator.h"
#include "src/server/match/Matches.h"
#include "src/server/net/LiveUpdates.h"
#include "src/server/net/Machine.h"
#include "src/server/net/RunOn.h"
#include "src/server/net/ServerKey.h"
#include "src/server/net/SocketStream.h"
#include "src/server/net/Turns.h"
#include "src/server/players/SignIn.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/calls/SendingTime.h"

namespace Brastel {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::awaitable;
using asio::use_awaitable;
using tcp = asio::ip::tcp;
using Clock = std::chrono::steady_clock;
using Request = http::request<http::string_body>;
using Response = http::response<http::string_body>;
using Parser = http::request_parser<http::string_body>;

namespace {

constexpr int MOST_CONNECTIONS = 1000;
// So that no stranger shuts the others out. Players who share a way into the net have room.
constexpr int MOST_FROM_ONE_MACHINE = 250;
constexpr std::string_view CALL = "/call/";
constexpr size_t LONGEST_NOTE = 100;  // of an address in the log
constexpr size_t LARGEST_HEAD = 8 << 10, LARGEST_SIGN_IN = 4 << 10, LARGEST_MESSAGE = 16 << 10;
constexpr size_t MOST_UNREAD = 8 << 20;  // bytes that a client leaves unread
// Bytes that bodies and unsent answers of all connections take. Small ones are let through even then.
constexpr size_t MOST_IN_MEMORY = 256 << 20;
constexpr int CALLS_AT_ONCE = 8;  // of a player; the others wait before their bodies are read
constexpr int READERS = 2;  // threads: while one reads a large upload, the other has time for small ones
constexpr auto HEAD_TIME = std::chrono::seconds(10), BODY_TIME = std::chrono::seconds(30),
               IDLE_TIME = std::chrono::seconds(60);
constexpr auto BEFORE_NEXT_CALLER = std::chrono::milliseconds(100);
constexpr double COST_OF_READING = 0.25;                       // of what the same time costs who writes
constexpr auto LONG_CALL = std::chrono::milliseconds(3);       // that others notice
constexpr auto LONGEST_PAUSE = std::chrono::milliseconds(20);  // of the server's own work
constexpr size_t LARGE_BODY = 64 << 10;                        // bytes, whose JSON takes a moment to read

// How long this thread has worked. A busy machine is no player's fault.
Clock::duration GetWork() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

// How long the machine has slept since it was started.
std::chrono::seconds GetSleep() {
    timespec all{}, awake{};
    clock_gettime(CLOCK_MONOTONIC, &awake);
    clock_gettime(CLOCK_BOOTTIME, &all);
    return std::chrono::seconds(all.tv_sec - awake.tv_sec);
}

// How much of the server's memory belongs to something, as long as it is there.
class Share {
public:
    explicit Share(std::shared_ptr<size_t> all) : all(std::move(all)) {}
    Share(const Share&) = delete;
    ~Share() { *all -= size; }

    void Add(size_t more) {
        size += more;
        *all += more;
    }
    void Remove(size_t less) {
        size -= less;
        *all -= less;
    }
    size_t Size() const { return size; }
    bool IsAllTaken() const { return *all > MOST_IN_MEMORY; }

private:
    const std::shared_ptr<size_t> all;
    size_t size = 0;
};

class SocketConnection : public Connection, public std::enable_shared_from_this<SocketConnection> {
public:
    SocketConnection(SocketStream stream, std::shared_ptr<size_t> memory)
        : socket(std::move(stream)), unread(std::move(memory)) {}

    void SendText(std::shared_ptr<const std::string> text) override {
        const asio::const_buffer data(text->data(), text->size());
        Send({std::move(text), data, true});
    }
    void SendBinary(std::shared_ptr<const Bytes> bytes) override {
        const asio::const_buffer data(bytes->data(), bytes->size());
        Send({std::move(bytes), data, false});
    }
    void Close(uint16_t code) override {
        if (isClosing) return;
        isClosing = true;
        closeCode = code;
        if (waiting.empty()) StartClosing();
    }

    awaitable<void> Open(const Request& request) {
        beast::get_lowest_layer(socket).expires_never();
        websocket::stream_base::timeout timeouts{std::chrono::seconds(10), std::chrono::seconds(20), true};
        socket.set_option(timeouts);
        socket.read_message_max(LARGEST_MESSAGE);
        co_await socket.async_accept(request, use_awaitable);
    }

    awaitable<void> Run() {
        const auto self = shared_from_this();
        beast::flat_buffer buffer;
        try {
            while (true) {
                co_await socket.async_read(buffer, use_awaitable);
                const auto* data = static_cast<const uint8_t*>(buffer.data().data());
                const ByteSpan message(data, buffer.size());
                if (isClosing) {
                } else if (socket.got_text() && onText) {
                    onText(AsText(message));
                } else if (!socket.got_text() && onBinary) {
                    onBinary(message);
                }
                buffer.consume(buffer.size());
            }
        } catch (const boost::system::system_error&) {  // the end, in whatever way
        } catch (...) {
            Log::Error("a connection ends: " + Log::CurrentException());
        }
        isClosing = true;
        beast::get_lowest_layer(socket).close();
        const auto tell = std::exchange(onClosed, nullptr);
        onText = nullptr;
        onBinary = nullptr;
        if (tell) tell();
    }

private:
    struct Message {
        std::shared_ptr<const void> owner;
        asio::const_buffer data;
        bool isText;
    };

    void Send(Message message) {
        if (isClosing) return;
        unread.Add(message.data.size());
        if (unread.Size() > (unread.IsAllTaken() ? LARGE_BODY : MOST_UNREAD)) {
            isClosing = true;
            return beast::get_lowest_layer(socket).close();
        }
        waiting.push_back(std::move(message));
        if (waiting.size() == 1) Write();
    }
    void Write() {
        socket.text(waiting.front().isText);
        socket.async_write(
            waiting.front().data,
            [self = shared_from_this()](boost::system::error_code error, size_t) { self->Continue(error); });
    }
    void Continue(boost::system::error_code error) {
        if (error) return waiting.clear();  // reading ends as well, and tells
        unread.Remove(waiting.front().data.size());
        waiting.pop_front();
        if (!waiting.empty()) {
            Write();
        } else if (isClosing) {
            StartClosing();
        }
    }
    void StartClosing() {
        socket.async_close(
            websocket::close_reason(closeCode), [self = shared_from_this()](boost::system::error_code) {});
    }

    websocket::stream<SocketStream> socket;
    std::deque<Message> waiting;
    Share unread;
    bool isClosing = false;
    uint16_t closeCode = 1000;
};

std::string BearerToken(const Request& request) {
    const std::string_view field = request[http::field::authorization];
    return field.starts_with("Bearer ") ? std::string(field.substr(7)) : "";
}

// The value of "token" in "/live?token=…".
std::string QueryToken(std::string_view target) {
    const size_t start = target.find("?token=");
    return start == std::string_view::npos ? "" : std::string(target.substr(start + 7));
}

}

struct HttpServer::Parts {
    Parts(Server& server, const HttpServerOptions& options)
        : server(server),
          signIn(server),
          validator(server, options.validatorPort),
          acceptor(io),
          timer(io),
          options(options) {
        try {
            Listen(asio::ip::make_address(options.ip), options.port);
        } catch (const boost::system::system_error& error) {
            throw ArgumentError(
                "can't listen at " + options.ip + ":" + std::to_string(options.port) + ": " +
                error.code().message());
        }
        server.checksRuns = options.validatorPort != 0;
        if (server.isEncrypted) key = UseServerKey(security, options.keyFolder);
    }

    void Listen(const asio::ip::address& ip, uint16_t port) {
        server.isEncrypted = !ip.is_loopback();
        const tcp::endpoint place(ip, port);
        acceptor.open(place.protocol());
        acceptor.set_option(tcp::acceptor::reuse_address(true));
        acceptor.bind(place);
        acceptor.listen();
    }

    awaitable<void> Accept() {
        while (true) {
            boost::system::error_code problem;
            tcp::socket socket = co_await acceptor.async_accept(asio::redirect_error(use_awaitable, problem));
            if (problem) {
                // The system has no more sockets for now, or whoever came has gone: others still come.
                Log::Warning("somebody can't be let in: " + problem.message());
                asio::steady_timer pause(io, BEFORE_NEXT_CALLER);
                co_await pause.async_wait(use_awaitable);
                continue;
            }
            if (connections >= MOST_CONNECTIONS) {
                boost::system::error_code gone;
                const std::string machine = MachineOf(socket.remote_endpoint(gone).address());
                server.notices.Tell("the server is full, and refuses", machine);
                continue;
            }
            socket.set_option(tcp::no_delay(true), problem);
            asio::co_spawn(io, Serve(std::move(socket)), asio::detached);
        }
    }

    awaitable<void> Serve(tcp::socket socket) {
        boost::system::error_code gone;
        const std::string otherMachine = MachineOf(socket.remote_endpoint(gone).address());
        if (gone) co_return;
        if (!otherMachine.empty() && connectionsFrom[otherMachine] >= MOST_FROM_ONE_MACHINE) {
            server.notices.Tell("too many connections come from", otherMachine);
            co_return;
        }
        ++connections;
        ++connectionsFrom[otherMachine];
        try {
            SocketStream stream(std::move(socket));
            if (server.isEncrypted) {
                stream.next_layer().expires_after(HEAD_TIME);
                co_await stream.Encrypt(security);
            }
            co_await ServeRequests(std::move(stream), otherMachine);
        } catch (const boost::system::system_error&) {  // cut, late or no HTTP: nobody hears an answer
        } catch (...) {
            Log::Error("a connection ends: " + Log::CurrentException());
        }
        --connections;
        if (--connectionsFrom[otherMachine] == 0) connectionsFrom.erase(otherMachine);
    }

    // A request whose head is here. Until it is answered, it keeps its caller's turn and its share of the
    // memory.
    struct Arrival {
        explicit Arrival(std::shared_ptr<size_t> memory) : share(std::move(memory)) {}

        std::string target;
        CallHead head;
        std::optional<Turn> turn;
        Share share;
        uint64_t length = 0;  // of the body
        bool isTooLong = false;
        std::optional<CallAnswer> refusal;  // whatever the body says
    };

    awaitable<void> ServeRequests(SocketStream stream, std::string otherMachine) {
        beast::flat_buffer buffer;
        auto& socket = stream.next_layer();
        for (bool isLast = false; !isLast;) {
            if (buffer.size() == 0) {
                socket.expires_after(IDLE_TIME);
                buffer.commit(co_await stream.async_read_some(buffer.prepare(4096), use_awaitable));
            }
            Parser parser;
            parser.header_limit(LARGEST_HEAD);
            parser.body_limit(boost::none);
            socket.expires_after(HEAD_TIME);
            co_await http::async_read_header(stream, buffer, parser, use_awaitable);
            if (websocket::is_upgrade(parser.get())) {
                co_return co_await ServeWebSocket(std::move(stream), parser.get(), otherMachine);
            }
            isLast = !parser.get().keep_alive();

            Arrival arrival(memory);
            co_await Admit(parser, otherMachine, arrival);
            const bool isRead = co_await ReadBody(stream, buffer, parser, arrival);
            if (!isRead) isLast = true;
            Response response = co_await AnswerTo(parser.get(), otherMachine, arrival);
            Note(
                arrival.target, std::to_string(response.result_int()),
                arrival.head.userId.empty() ? otherMachine : arrival.head.userId);
            if (options.survivesPowerCuts) co_await Sync();
            arrival.share.Add(response.body().size());
            response.keep_alive(!isLast);
            response.prepare_payload();
            socket.expires_after(BODY_TIME);
            co_await http::async_write(stream, response, use_awaitable);
        }
        socket.socket().shutdown(tcp::socket::shutdown_send);
    }

    // Who may not call costs no memory, and neither does who waits in line.
    awaitable<void> Admit(Parser& parser, const std::string& otherMachine, Arrival& arrival) {
        const Request& request = parser.get();
        arrival.target = request.target();
        const bool isCall = arrival.target.starts_with(CALL) && request.method() == http::verb::post;
        if (isCall) arrival.refusal = ReadHead(request, arrival.head);
        if (isCall && !arrival.refusal) {
            awaitable<Turn> inLine = calls.Take(arrival.head.userId);
            Turn taken = co_await std::move(inLine);
            arrival.turn.emplace(std::move(taken));
        }

        const size_t largest = LargestBody(arrival.target, isCall);
        parser.body_limit(largest);
        arrival.length = parser.content_length().value_or(parser.chunked() ? largest : 0);
        arrival.isTooLong = arrival.length > largest;
        if (arrival.isTooLong) {
            arrival.refusal = CallAnswer{413, R"({"code":"INVALID_DATA"})"};
        } else if (
            !arrival.refusal && arrival.length > LARGE_BODY && *memory + arrival.length > MOST_IN_MEMORY) {
            server.notices.Tell("there is no memory left for what is sent by", otherMachine);
            arrival.refusal = CallAnswer{503, R"({"code":"INTERNAL_ERROR"})"};
        }
    }

    // False when the body stays unread, so that no other request can follow it.
    awaitable<bool> ReadBody(
        SocketStream& stream, beast::flat_buffer& buffer, Parser& parser, Arrival& arrival) {
        const bool isExpected = EqualsIgnoringCase(parser.get()[http::field::expect], "100-continue");
        if (arrival.refusal && (arrival.isTooLong || isExpected)) co_return false;
        stream.next_layer().expires_after(BODY_TIME + std::chrono::seconds(int(SendingTime(arrival.length))));
        if (arrival.refusal) {
            // Clients hear the answer once they have said everything.
            http::request_parser<http::buffer_body> rest(std::move(parser));
            co_await Skip(stream, buffer, rest);
            co_return true;
        }
        arrival.share.Add(arrival.length);
        if (isExpected) {
            constexpr std::string_view GO_ON = "HTTP/1.1 100 Continue\r\n\r\n";
            co_await asio::async_write(stream, asio::buffer(GO_ON), use_awaitable);
        }
        co_await http::async_read(stream, buffer, parser, use_awaitable);
        co_return true;
    }

    // Reads what is left of a body, and keeps none of it.
    static awaitable<void> Skip(
        SocketStream& stream, beast::flat_buffer& buffer, http::request_parser<http::buffer_body>& rest) {
        std::array<char, 4096> piece;
        while (!rest.is_done()) {
            rest.get().body().data = piece.data();
            rest.get().body().size = piece.size();
            boost::system::error_code problem;
            co_await http::async_read(stream, buffer, rest, asio::redirect_error(use_awaitable, problem));
            if (problem && problem != http::error::need_buffer) throw boost::system::system_error(problem);
        }
    }

    // Returns when all that is stored now is safe on the disk: once for all who wait meanwhile.
    awaitable<void> Sync() {
        const int64_t version = server.store.LastVersion();
        while (syncedVersion < version) {
            if (isSyncing) {
                boost::system::error_code cancelled;
                co_await synced.async_wait(asio::redirect_error(use_awaitable, cancelled));
                continue;
            }
            isSyncing = true;
            const int64_t newest = server.store.LastVersion();
            const std::function<void()> sync = [this] { server.store.Sync(); };
            co_await RunOn(disk, sync);
            isSyncing = false;
            syncedVersion = newest;
            synced.cancel();
        }
    }

    awaitable<void> ServeWebSocket(SocketStream stream, Request request, std::string otherMachine) {
        const std::string_view target = request.target();
        const std::string token = QueryToken(target);
        const bool isLive = target.starts_with("/live?"), isMatch = target.starts_with("/match?");
        const SignedIn caller = isLive ? signIn.FindUser(token) : SignedIn();
        if ((isLive && caller.userId.empty()) || (!isLive && !isMatch) || (isMatch && !server.matches)) {
            Response refusal = Answer(isLive ? 401 : 404, "{}");
            refusal.prepare_payload();
            Note(target, std::to_string(refusal.result_int()), otherMachine);
            co_await http::async_write(stream, refusal, use_awaitable);
            co_return;
        }
        const std::string whose = isLive ? caller.userId : otherMachine;
        const auto connection = std::make_shared<SocketConnection>(std::move(stream), memory);
        connection->host = request[http::field::host];
        co_await connection->Open(request);
        Note(target, "opened", whose);
        if (isLive) {
            server.live->Connect(connection, caller.userId, caller.sessionId);
        } else {
            server.matches->Connect(connection, token);
        }
        co_await connection->Run();
        Note(target, "closed", whose);
    }

    size_t LargestBody(std::string_view target, bool isCall) const {
        if (target.starts_with("/auth/")) return LARGEST_SIGN_IN;
        if (!isCall) return 0;
        const Route* route = server.routes.Find(std::string(target.substr(CALL.size())));
        return route ? route->largestBody : RouteOptions().largestBody;
    }

    // No bodies and no queries: they hold what is nobody's business.
    void Note(std::string_view target, std::string_view what, const std::string& whose) const {
        if (!options.logsRequests) return;
        std::string line = server.clock.Now().Format("yyyy-MM-dd HH:mm:ss");
        for (const std::string_view part : {target.substr(0, std::min(target.find('?'), LONGEST_NOTE)), what})
            line.append(" ").append(part);
        Log::Info(line + " " + whose);
    }

    // Who calls what. Gives the answer when they may not, whatever the body says.
    std::optional<CallAnswer> ReadHead(const Request& request, CallHead& head) {
        head.userId = signIn.FindUser(BearerToken(request)).userId;
        if (head.userId.empty()) return CallAnswer{401, R"({"code":"UNAUTHENTICATED"})"};
        head.route = request.target().substr(CALL.size());
        head.host = request[http::field::host];
        head.idempotencyKey = request["Idempotency-Key"];
        return server.Refuse(head);
    }

    awaitable<Response> AnswerTo(
        const Request& request, const std::string& otherMachine, const Arrival& arrival) {
        if (arrival.refusal) co_return Answer(arrival.refusal->status, arrival.refusal->body);
        try {
            Response response = co_await FindAnswer(request, otherMachine, arrival.head);
            co_return response;
        } catch (const std::exception&) {
            Log::Error("a request fails: " + Log::CurrentException());
        }
        co_return Answer(500, R"({"code":"INTERNAL_ERROR"})");
    }

    awaitable<Response> FindAnswer(
        const Request& request, const std::string& otherMachine, const CallHead& head) {
        const std::string_view target = request.target();
        const bool isPost = request.method() == http::verb::post;
        if (!head.route.empty()) {
            CallAnswer answer = co_await AnswerCall(head, request.body());
            co_return Answer(answer.status, std::move(answer.body));
        }
        if (target.starts_with("/auth/") && isPost) {
            CallAnswer answer = co_await signIn.Answer(
                std::string(target.substr(6)), request.body(), BearerToken(request), otherMachine);
            co_return Answer(answer.status, std::move(answer.body));
        }
        if (target == "/settings") {
            // Games that are too old for all else read this.
            Json settings = server.numbers["remoteSettings"];
            settings.Set(
                "min_version", FromJson<GameSettings>(server.numbers["gameSettings"]).minAndroidVersion);
            co_return Answer(200, settings.ToString());
        }
        if (target.starts_with("/files/")) {
            if (*memory > MOST_IN_MEMORY) {
                server.notices.Tell("there is no memory left for a file that is asked for by", otherMachine);
                co_return Answer(503, R"({"code":"INTERNAL_ERROR"})");
            }
            if (const std::optional<Bytes> file = server.store.FindFile(std::string(target.substr(7)))) {
                Response response = Answer(200, std::string(AsText(*file)));
                response.set(http::field::content_type, "application/octet-stream");
                co_return response;
            }
        }
        co_return Answer(404, R"({"code":"INVALID_DATA"})");
    }

    awaitable<CallAnswer> AnswerCall(const CallHead& head, const std::string& body) {
        const Route& route = *server.routes.Find(head.route);
        CallWork work;
        const std::function<void()> read = [&] { work = server.Read(route, body); };
        if (route.isUpload || body.size() > LARGE_BODY) {
            co_await RunOnReader(head.userId, body.size(), read);
        } else {
            read();
        }
        while (true) {
            CallAnswer answer = co_await AnswerInTurn(head, work);
            if (!answer.postponed) co_return answer;
            if (answer.postponed->run) {
                co_await validator.Check(answer.postponed->run);
            } else {
                co_await RunOnReader(head.userId, body.size(), answer.postponed->work);
            }
        }
    }

    // What takes long leaves as much time to the others: they need several turns for a call, and would else
    // wait for several of these.
    awaitable<CallAnswer> AnswerInTurn(const CallHead& head, const CallWork& work) {
        awaitable<Turn> inLine = answers.Take(head.userId);
        const Turn turn = co_await std::move(inLine);
        NoticeSleep();
        const Clock::duration start = GetWork();
        const int64_t version = server.store.LastVersion();
        CallAnswer answer = server.Answer(head, work);
        const Clock::duration time = GetWork() - start;
        // Whoever scrolls through lists asks for much at once, and then looks at it.
        const double share = server.store.LastVersion() == version ? COST_OF_READING : 1;
        server.Charge(
            head.userId, TimeSpan::FromSeconds(std::chrono::duration<double>(time).count() * share));
        if (time > LONG_CALL) {
            asio::steady_timer pause(io, std::min<Clock::duration>(time, LONGEST_PAUSE));
            co_await pause.async_wait(use_awaitable);
        }
        co_return answer;
    }

    // So that no stranger holds up everybody's races. Each player has one thing at a time done there, and the
    // small ones come first.
    awaitable<void> RunOnReader(const std::string& userId, size_t size, const std::function<void()>& work) {
        awaitable<Turn> own = uploads.Take(userId);
        const Turn ownTurn = co_await std::move(own);
        awaitable<Turn> inLine = readers.Take("", int64_t(size));
        const Turn turn = co_await std::move(inLine);
        co_await RunOn(reader, work);
    }

    static Response Answer(int status, std::string body) {
        Response response(http::status(status), 11);
        response.set(http::field::content_type, "application/json");
        response.body() = std::move(body);
        return response;
    }

    // After a sleep the server's clock is behind until it looks at the machine's. Nobody is told the time of
    // before, nor gets what was due then.
    void NoticeSleep() {
        const std::chrono::seconds now = GetSleep();
        if (now <= std::exchange(slept, now)) return;
        try {
            server.store.Commit([&] { KeepTime(server); });
        } catch (const DatabaseError&) {  // it is done again every few seconds, and then complains
        }
    }

    // The server's own work, at its moments. What took long leaves as much time to calls: each of them needs
    // several turns, and would else wait for several portions of a job.
    void WaitForWork() {
        const std::optional<TimeSpan> time = server.schedule.UntilNext();
        if (!time) return;
        const Clock::time_point next = Clock::now() + std::chrono::microseconds(time->ticks / 10);
        timer.expires_at(std::max(next, nextWork));
        timer.async_wait([this](boost::system::error_code error) {
            if (error) return;  // something earlier has come
            NoticeSleep();
            const Clock::time_point start = Clock::now();
            server.schedule.RunNext();
            const Clock::time_point end = Clock::now();
            nextWork = end + std::min<Clock::duration>(end - start, LONGEST_PAUSE);
            WaitForWork();
        });
    }

    Server& server;
    asio::io_context io{1};
    asio::ssl::context security{asio::ssl::context::tls_server};
    SignIn signIn;
    RunValidator validator;
    tcp::acceptor acceptor;
    asio::steady_timer timer;
    std::string key;
    const HttpServerOptions options;
    asio::thread_pool reader{READERS}, disk{1};
    const std::shared_ptr<size_t> memory = std::make_shared<size_t>(0);  // that bodies and answers take
    Turns calls{CALLS_AT_ONCE}, answers{1}, uploads{1};                  // by player
    Turns readers{READERS};
    asio::steady_timer synced{io, asio::steady_timer::time_point::max()};  // cancelled after each time
    bool isSyncing = false;
    int64_t syncedVersion = 0;
    Clock::time_point nextWork;  // of the server's own, at the earliest
    std::chrono::seconds slept = GetSleep();
    int connections = 0;
    std::unordered_map<std::string, int> connectionsFrom;  // by the machine; this one has no name
};

HttpServer::HttpServer(Server& server, const HttpServerOptions& options)
    : parts(std::make_unique<Parts>(server, options)) {}
HttpServer::~HttpServer() {
    parts->server.schedule.onEarlier = nullptr;
    parts->server.live->Release();
    if (parts->server.matches) parts->server.matches->End();
}

std::string HttpServer::Address() const { return Addresses().front(); }

std::vector<std::string> HttpServer::Addresses() const {
    const tcp::endpoint place = parts->acceptor.local_endpoint();
    const asio::ip::address ip = place.address();
    std::vector<std::string> hosts{ip.to_string()};
    if (ip.is_unspecified()) hosts = GetAddressesOfMachine(ip.is_v6());
    if (hosts.empty()) hosts = {"127.0.0.1"};  // it is in no net
    std::vector<std::string> addresses;
    for (const std::string& host : hosts) {
        const std::string name = host.find(':') == std::string::npos ? host : "[" + host + "]";
        const std::string address = name + ":" + std::to_string(place.port());
        addresses.push_back(
            parts->server.isEncrypted ? "https://" + address + "#" + parts->key : "http://" + address);
    }
    return addresses;
}

void HttpServer::Run() {
    parts->server.schedule.onEarlier = [this] { parts->WaitForWork(); };
    parts->WaitForWork();
    asio::co_spawn(parts->io, parts->Accept(), asio::detached);
    asio::co_spawn(parts->io, parts->validator.CheckLateOnes(), asio::detached);
    parts->io.run();
}

void HttpServer::Stop() { parts->io.stop(); }
void HttpServer::Post(std::function<void()> work) { asio::post(parts->io, std::move(work)); }

}
