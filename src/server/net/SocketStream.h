// A client's connection, plain or encrypted, as one type: whatever reads and writes over it (HTTP,
// WebSockets) is compiled once, and only SocketStream.cpp knows the two kinds apart.
#pragma once

#include <array>
#include <boost/asio/any_completion_handler.hpp>
#include <boost/asio/async_result.hpp>
#include <boost/asio/awaitable.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/beast/core/role.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <memory>

namespace Brastel {

class SocketStream {
public:
    using executor_type = boost::beast::tcp_stream::executor_type;
    using Moved = void(boost::system::error_code, size_t);
    using Done = void(boost::system::error_code);

    explicit SocketStream(boost::asio::ip::tcp::socket socket);
    SocketStream(SocketStream&&) noexcept;
    ~SocketStream();

    // Encrypts everything from now on.
    boost::asio::awaitable<void> Encrypt(boost::asio::ssl::context& security);

    // What the network library asks of a stream.
    executor_type get_executor() { return next_layer().get_executor(); }
    boost::beast::tcp_stream& next_layer();
    const boost::beast::tcp_stream& next_layer() const;

    template <class Buffers, class Token>
    auto async_read_some(const Buffers& buffers, Token&& token) {
        return boost::asio::async_initiate<Token, Moved>(
            [this](auto handler, const auto& places) {
                Read(Few<boost::asio::mutable_buffer>(places), std::move(handler));
            },
            token, buffers);
    }
    template <class Buffers, class Token>
    auto async_write_some(const Buffers& buffers, Token&& token) {
        return boost::asio::async_initiate<Token, Moved>(
            [this](auto handler, const auto& data) {
                Write(Few<boost::asio::const_buffer>(data), std::move(handler));
            },
            token, buffers);
    }
    template <class Handler>
    friend void async_teardown(boost::beast::role_type role, SocketStream& stream, Handler&& handler) {
        stream.TearDown(role, std::forward<Handler>(handler));
    }

private:
    template <class Buffer>
    using FewBuffers = std::array<Buffer, 8>;

    // The first buffers that hold anything: reading and writing "some" may leave the others for the next
    // time.
    template <class Buffer, class Buffers>
    static FewBuffers<Buffer> Few(const Buffers& buffers) {
        FewBuffers<Buffer> few;
        size_t count = 0;
        const auto end = boost::asio::buffer_sequence_end(buffers);
        for (auto i = boost::asio::buffer_sequence_begin(buffers); i != end && count < few.size(); ++i) {
            const Buffer buffer(*i);
            if (buffer.size() > 0) few[count++] = buffer;
        }
        return few;
    }

    void Read(
        const FewBuffers<boost::asio::mutable_buffer>& places,
        boost::asio::any_completion_handler<Moved> handler);
    void Write(
        const FewBuffers<boost::asio::const_buffer>& data,
        boost::asio::any_completion_handler<Moved> handler);
    void TearDown(boost::beast::role_type role, boost::asio::any_completion_handler<Done> handler);

    struct Sockets;
    std::unique_ptr<Sockets> sockets;
};

}
