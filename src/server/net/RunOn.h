// A coroutine of the server's thread that waits for work on another one.
#pragma once

#include <boost/asio/awaitable.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/this_coro.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <exception>
#include <functional>
#include <memory>

namespace Brastel {

// What takes long is done on another thread, while everybody else goes on.
//
//     const std::function<void()> check = [&] { isRight = IsPassword(password, hash); };
//     co_await RunOn(worker, check);  // what it throws comes here
inline boost::asio::awaitable<void> RunOn(boost::asio::thread_pool& worker, std::function<void()> work) {
    const auto here = co_await boost::asio::this_coro::executor;
    const auto done =
        std::make_shared<boost::asio::steady_timer>(here, std::chrono::steady_clock::time_point::max());
    const auto failure = std::make_shared<std::exception_ptr>();
    boost::asio::post(worker, [=] {
        try {
            work();
        } catch (...) {
            *failure = std::current_exception();
        }
        boost::asio::post(here, [done] { done->cancel(); });
    });
    boost::system::error_code cancelled;
    co_await done->async_wait(boost::asio::redirect_error(boost::asio::use_awaitable, cancelled));
    if (*failure) std::rethrow_exception(*failure);
}

}
