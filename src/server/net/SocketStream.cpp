/*
 * Carries a client's bytes over a bare TCP socket or over TLS laid on that same socket. Encrypt
 * puts the TLS layer in place, and from then on Read, Write and TearDown go through it. The
 * templates in the header reduce buffers and handlers to single types before they come here, so
 * each operation is compiled once for both kinds.
 */
#include "src/server/net/SocketStream.h"

#include <boost/asio/bind_executor.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <optional>

namespace Brastel {

namespace asio = boost::asio;
namespace beast = boost::beast;

struct SocketStream::Sockets {
    explicit Sockets(asio::ip::tcp::socket socket) : plain(std::move(socket)) {}

    beast::tcp_stream plain;
    // Refers to plain, so Sockets must stay at one address. The unique_ptr sees to that when a
    // SocketStream is moved.
    std::optional<asio::ssl::stream<beast::tcp_stream&>> encrypted;  // over the plain one
};

SocketStream::SocketStream(asio::ip::tcp::socket socket)
    : sockets(std::make_unique<Sockets>(std::move(socket))) {}
SocketStream::SocketStream(SocketStream&&) noexcept = default;
SocketStream::~SocketStream() = default;

asio::awaitable<void> SocketStream::Encrypt(asio::ssl::context& security) {
    // In place before the handshake, which runs through it. A failed handshake throws out of the
    // coroutine and leaves encrypted set.
    sockets->encrypted.emplace(sockets->plain, security);
    co_await sockets->encrypted->async_handshake(asio::ssl::stream_base::server, asio::use_awaitable);
}

beast::tcp_stream& SocketStream::next_layer() { return sockets->plain; }
const beast::tcp_stream& SocketStream::next_layer() const { return sockets->plain; }

void SocketStream::Read(
    const FewBuffers<asio::mutable_buffer>& places, asio::any_completion_handler<Moved> handler) {
    // Completion runs on the socket's executor, whichever one the handler brought along.
    auto then = asio::bind_executor(get_executor(), std::move(handler));
    if (sockets->encrypted) {
        sockets->encrypted->async_read_some(places, std::move(then));
    } else {
        sockets->plain.async_read_some(places, std::move(then));
    }
}

void SocketStream::Write(
    const FewBuffers<asio::const_buffer>& data, asio::any_completion_handler<Moved> handler) {
    auto then = asio::bind_executor(get_executor(), std::move(handler));
    if (sockets->encrypted) {
        sockets->encrypted->async_write_some(data, std::move(then));
    } else {
        sockets->plain.async_write_some(data, std::move(then));
    }
}

void SocketStream::TearDown(beast::role_type role, asio::any_completion_handler<Done> handler) {
    using beast::websocket::async_teardown;
    auto then = asio::bind_executor(get_executor(), std::move(handler));
    if (sockets->encrypted) {
        async_teardown(role, *sockets->encrypted, std::move(then));
    } else {
        async_teardown(role, sockets->plain, std::move(then));
    }
}

}
