/*
 * Checks in which order coroutines get their turn when each name lets one work at a time. A turn
 * is held until its coroutine ends, so the others of that name wait through its 5 milliseconds of
 * work.
 */
#include "src/server/net/Turns.h"

#include <gtest/gtest.h>

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>

namespace Brastel {

namespace asio = boost::asio;

TEST(TurnsTest, TheLowestPlaceIsNextAndNamesDontWaitForEachOther) {
    asio::io_context io;
    Turns turns(1);
    std::string order;
    const auto join = [&](char who, const char* name, int place,
                          Turns::Time latest) -> asio::awaitable<void> {
        asio::awaitable<Turn> inLine = turns.Take(name, place, latest);
        const Turn turn = co_await std::move(inLine);
        order += turn ? who : '-';
        asio::steady_timer work(io, std::chrono::milliseconds(5));
        co_await work.async_wait(asio::use_awaitable);
    };
    const Turns::Time now = Turns::Time::clock::now(), ever = Turns::Time::max();
    // a and f start at once, being the first of x and y. Then e is lowest but its time is over, so
    // it adds "-" and gets no turn. c and d share place 1 and go as they came, and b is last.
    const struct {
        char who;
        const char* name;
        int place;
        Turns::Time latest;
    } ALL[] = {{'a', "x", 9, ever}, {'b', "x", 2, ever}, {'c', "x", 1, ever},
               {'d', "x", 1, ever}, {'e', "x", 0, now},  {'f', "y", 9, now}};
    for (const auto& [who, name, place, latest] : ALL)
        asio::co_spawn(io, join(who, name, place, latest), asio::detached);
    io.run();
    EXPECT_EQ(order, "af-cdb");
}

}
