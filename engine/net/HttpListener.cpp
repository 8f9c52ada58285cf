/*
 * Serves HTTP to clients on this machine without a thread of its own: once a frame HttpQueue::Poll
 * takes new sockets, moves the connections on and hands finished requests to those who wait. A
 * Connection reads and parses until its request is whole; the queue then wraps it in an Exchange,
 * which the program gets through Take and answers. Queue and Exchange share the Connection, so an
 * answer goes on being sent after the Exchange is gone. No lock guards this state, so calls belong
 * on the thread that runs the frames.
 */
#include "engine/net/HttpListener.h"

#include <iconv.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/string_body.hpp>
#include <cerrno>
#include <cstring>
#include <deque>
#include <vector>

#include "engine/data/Text.h"
#include "engine/files/Bytes.h"
#include "engine/net/NetworkError.h"
#include "engine/net/Origin.h"
#include "engine/object/Runtime.h"

namespace Brastel {

namespace http = boost::beast::http;

namespace {

constexpr size_t LARGEST_BODY = 64 << 20;
constexpr double LONGEST_TRANSFER = 30;  // seconds of reading, and of writing

// Owns the descriptor, so it can't be copied, or it would be closed twice. A failed socket() gives
// -1, which is held but not closed.
class Socket {
public:
    explicit Socket(int number) : number(number) {}
    Socket(const Socket&) = delete;
    ~Socket() {
        if (number >= 0) close(number);
    }
    int Number() const { return number; }

private:
    int number;
};

// "utf-8" in "text/plain; charset=utf-8"; empty without one.
std::string CharacterSet(std::string_view contentType) {
    const std::string type = ToLower(contentType);
    const size_t start = type.find("charset=");
    if (start == std::string::npos) return "";
    std::string name = type.substr(start + 8);
    // Without a ';' find gives npos, and the smaller value keeps the whole rest. From
    // charset="UTF-8"; x=1 the name "utf-8" remains, once the quotes are gone.
    name.resize(std::min(name.find(';'), name.size()));
    std::erase(name, '"');
    return std::string(Trim(name));
}

// One connection, which carries one request.
class Connection {
public:
    // COMPLETE lasts while the request waits for its answer, ANSWERING until the client has closed
    // its side too. A request that is refused while it is read goes from READING straight to
    // ANSWERING. OVER makes the queue drop the connection.
    enum class State { READING, COMPLETE, ANSWERING, OVER };

    explicit Connection(int socket) : socket(socket) { parser.body_limit(LARGEST_BODY); }

    State Poll() {
        if (state == State::READING) Read();
        if (state == State::ANSWERING) Write();
        // Reading has 30 seconds from the start of the connection, and writing 30 more from the
        // answer. In COMPLETE the program is at work, which may take as long as it likes.
        if (state != State::COMPLETE && GetClock().realTime > deadline) state = State::OVER;
        return state;
    }

    bool IsReading() const { return state == State::READING; }

    bool IsAwaited() const {
        char next;
        // Peeking leaves the byte for a later reading. An open connection with nothing to read
        // gives EAGAIN, while 0 means that the client has closed its side.
        const ssize_t count = recv(socket.Number(), &next, 1, MSG_PEEK);
        return count > 0 || (count < 0 && errno == EAGAIN);
    }

    // Nobody will answer.
    void GiveUp() {
        // An answered connection is past COMPLETE, so the end of its Exchange doesn't disturb the
        // answer under way.
        if (state == State::COMPLETE) state = State::OVER;
    }

    void Fill(HttpExchange& exchange) {
        exchange.method = parser.get().method_string();
        exchange.target = parser.get().target();
        exchange.contentType = Field(http::field::content_type);
        // Has to come before the body is moved away. A chunked request counts as having a body
        // even when its chunks are empty.
        exchange.hasBody = parser.chunked() || !parser.get().body().empty();
        exchange.body = std::move(parser.get().body());
    }

    void Answer(int status, const std::string& type, const std::string& text) {
        // The first answer counts, and later ones are dropped. READING is allowed because Parse
        // refuses bad requests through here before they are complete.
        if (state != State::READING && state != State::COMPLETE) return;
        const std::string reason(http::obsolete_reason(http::int_to_status(unsigned(status))));
        unsent = "HTTP/1.1 " + std::to_string(status) + " " + reason + "\r\nContent-Type: " + type +
                 "\r\nContent-Length: " + std::to_string(text.size()) + "\r\nConnection: close\r\n\r\n" +
                 text;
        state = State::ANSWERING;
        deadline = GetClock().realTime + LONGEST_TRANSFER;
        Write();
    }

private:
    void Read() {
        std::array<char, 64 << 10> piece;
        while (state == State::READING) {
            ssize_t count = recv(socket.Number(), piece.data(), piece.size(), 0);
            if (count < 0 && errno == EAGAIN) return;
            if (count <= 0) {
                state = State::OVER;
                return;
            }
            received.append(piece.data(), size_t(count));
            Parse();
        }
    }

    void Parse() {
        boost::system::error_code error;
        const bool hadHeader = parser.is_header_done();
        // The parser may stop after the header, so it is called again for the body. It returns how
        // many bytes it has used; those of an unfinished part stay in `received` until the next
        // piece completes it.
        while (!received.empty() && !parser.is_done() && !error) {
            received.erase(0, parser.put(boost::asio::buffer(received), error));
        }
        if (error == http::error::body_limit) return Answer(413, "text/plain", "Too large\n");
        if (error && error != http::error::need_more) return Answer(400, "text/plain", "Bad request\n");
        if (!parser.is_header_done()) return;
        // Checked once, in the call that completes the header, so a foreign host is refused
        // without waiting for the rest of the body. A request without a Host field is refused too.
        if (!hadHeader && !IsForThisMachine()) return Answer(404, "text/plain", "Not Found\n");
        if (parser.is_done()) {
            state = State::COMPLETE;
        } else if (!hadHeader && EqualsIgnoringCase(Field(http::field::expect), "100-continue")) {
            // A client that asked for this may hold its body back until it arrives. If the body
            // came along with the header, the request is already done and nothing is sent.
            constexpr std::string_view GO_ON = "HTTP/1.1 100 Continue\r\n\r\n";
            send(socket.Number(), GO_ON.data(), GO_ON.size(), MSG_NOSIGNAL);
        }
    }

    std::string_view Field(http::field name) const { return parser.get()[name]; }

    // A page in a browser can send anything here under a name of its own that leads to this machine.
    bool IsForThisMachine() const {
        const std::string_view host = Field(http::field::host);
        return IsThisMachine(host.substr(0, host.rfind(':')));
    }

    void Write() {
        while (!unsent.empty()) {
            // Without MSG_NOSIGNAL, writing to a client that has gone would end the program with
            // SIGPIPE.
            ssize_t count = send(socket.Number(), unsent.data(), unsent.size(), MSG_NOSIGNAL);
            if (count < 0 && errno == EAGAIN) return;
            if (count < 0) {
                state = State::OVER;
                return;
            }
            unsent.erase(0, size_t(count));
            // Tells the client that the answer is complete. It happens once, as later calls find
            // nothing unsent and skip the loop.
            if (unsent.empty()) shutdown(socket.Number(), SHUT_WR);
        }
        // Closing before the peer has said everything would cut the answer off.
        std::array<char, 4096> rest;
        ssize_t count;
        while ((count = recv(socket.Number(), rest.data(), rest.size(), 0)) > 0) {
        }
        // On EAGAIN the client hasn't closed yet. The state stays ANSWERING, and Poll comes back
        // here until it does or the deadline passes.
        if (count == 0 || errno != EAGAIN) state = State::OVER;
    }

    Socket socket;
    State state = State::READING;
    double deadline = GetClock().realTime + LONGEST_TRANSFER;
    std::string received, unsent;
    http::request_parser<http::string_body> parser;
};

struct Exchange : HttpExchange {
    explicit Exchange(std::shared_ptr<Connection> from) : connection(std::move(from)) {
        connection->Fill(*this);
    }
    ~Exchange() override { connection->GiveUp(); }

    void Answer(int status, const std::string& type, std::string text) override {
        connection->Answer(status, type, text);
    }
    bool IsAwaited() const override { return connection->IsAwaited(); }

    std::shared_ptr<Connection> connection;
};

}

// The connections, the requests that wait to be taken, and those who wait for one.
class HttpQueue {
public:
    explicit HttpQueue(uint16_t port);

    uint16_t Port() const;
    Task<std::shared_ptr<HttpExchange>> Take();
    void Poll();
    void Close();

private:
    void Accept();

    std::unique_ptr<Socket> acceptor;  // null once it is closed
    std::vector<std::shared_ptr<Connection>> connections;
    std::deque<std::shared_ptr<HttpExchange>> requests;
    std::deque<TaskSource<std::shared_ptr<HttpExchange>>> takers;
    // Set when accepting fails for good. Poll then accepts no more, but Take still hands out
    // finished requests before it fails.
    std::exception_ptr failure;
};

HttpQueue::HttpQueue(uint16_t port)
    : acceptor(std::make_unique<Socket>(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0))) {
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_port = htons(port);
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const int yes = 1;  // the port is free again right after the last listener
    setsockopt(acceptor->Number(), SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    if (bind(acceptor->Number(), reinterpret_cast<sockaddr*>(&place), sizeof place) != 0 ||
        listen(acceptor->Number(), SOMAXCONN) != 0) {
        throw NetworkError("can't listen on port " + std::to_string(port) + ": " + std::strerror(errno));
    }
}

// Asks the system, since it chooses the port itself when given 0. Needs the acceptor, so it must
// not be called after Close.
uint16_t HttpQueue::Port() const {
    sockaddr_in place{};
    socklen_t size = sizeof place;
    getsockname(acceptor->Number(), reinterpret_cast<sockaddr*>(&place), &size);
    return ntohs(place.sin_port);
}

void HttpQueue::Accept() {
    while (true) {
        int socket = accept4(acceptor->Number(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
        if (socket >= 0) {
            connections.push_back(std::make_shared<Connection>(socket));
        } else if (errno == EAGAIN) {
            return;
        } else if (errno != ECONNABORTED && errno != EINTR) {  // the client has closed the connection
            failure = std::make_exception_ptr(
                NetworkError(std::string("no more requests: ") + std::strerror(errno)));
            for (auto& taker : std::exchange(takers, {})) taker.Fail(failure);
            return;
        }
    }
}

void HttpQueue::Poll() {
    if (acceptor && !failure) Accept();
    std::erase_if(connections, [this](const std::shared_ptr<Connection>& connection) {
        const bool wasReading = connection->IsReading();
        const Connection::State state = connection->Poll();
        // True just in the call that completes the request, so it is queued once. A refused one is
        // ANSWERING by now and never reaches the program.
        if (wasReading && state == Connection::State::COMPLETE) {
            requests.push_back(std::make_shared<Exchange>(connection));
        }
        return state == Connection::State::OVER;
    });
    while (!requests.empty() && !takers.empty()) {
        takers.front().Complete(std::move(requests.front()));
        takers.pop_front();
        requests.pop_front();
    }
}

Task<std::shared_ptr<HttpExchange>> HttpQueue::Take() {
    TaskSource<std::shared_ptr<HttpExchange>> taker;
    if (!requests.empty()) {
        taker.Complete(std::move(requests.front()));
        requests.pop_front();
    } else if (failure) {
        taker.Fail(failure);
    } else {
        takers.push_back(taker);
    }
    return taker.GetTask();
}

// Clearing `requests` destroys the exchanges nobody took, and their connections give up and go at
// the next Poll. Connections whose request was taken or answered stay, so that their answers still
// get out.
void HttpQueue::Close() {
    acceptor = nullptr;
    requests.clear();
    std::erase_if(connections, [](const auto& connection) { return connection->IsReading(); });
    for (auto& taker : std::exchange(takers, {})) taker.Cancel();
}

std::string HttpExchange::Text() const {
    std::string set = CharacterSet(contentType);
    if (set.empty()) set = "utf-8";
    iconv_t converter = iconv_open("UTF-8", set.c_str());
    if (converter == iconv_t(-1)) throw FormatError("unknown character set " + set);
    // The text can grow: é is one byte in ISO-8859-1 and two in UTF-8. That one byte gets room for
    // 4, `toLeft` ends at 2, and the text is cut to 4 - 2 = 2.
    std::string text(body.size() * 4, '\0');
    char *from = const_cast<char*>(body.data()), *to = text.data();
    size_t fromLeft = body.size(), toLeft = text.size();
    const bool isRead = iconv(converter, &from, &fromLeft, &to, &toLeft) != size_t(-1);
    iconv_close(converter);
    if (!isRead) throw FormatError("the text isn't in the character set " + set);
    text.resize(text.size() - toLeft);
    return text;
}

HttpListener::HttpListener(uint16_t port) : queue(std::make_shared<HttpQueue>(port)) {
    // Answers under way are still delivered when the listener is gone.
    Runtime::Current().AddPhaseWork(FramePhase::CALLBACKS, [queue = queue] { queue->Poll(); });
}
HttpListener::~HttpListener() { queue->Close(); }

uint16_t HttpListener::Port() const { return queue->Port(); }
Task<std::shared_ptr<HttpExchange>> HttpListener::Accept() { return queue->Take(); }

}
