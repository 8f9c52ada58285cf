// Lets only so many at a time go on, of each name apart. The others wait in line.
//
//     Turns uploads(1);
//     asio::awaitable<Turn> inLine = uploads.Take(userId);
//     const Turn turn = co_await std::move(inLine);  // until it is destroyed
#pragma once

#include <boost/asio/awaitable.hpp>
#include <chrono>
#include <cstdint>
#include <memory>
#include <string>

namespace Brastel {

class Turn {
public:
    Turn() = default;
    Turn(Turn&&) noexcept = default;
    Turn& operator=(Turn&&) = delete;
    ~Turn();
    explicit operator bool() const { return line != nullptr; }  // false: it didn't come in time
    bool HasWaited() const { return hasWaited; }

private:
    friend class Turns;
    struct Lines;
    Turn(std::shared_ptr<Lines> line, std::string name, bool hasWaited)
        : line(std::move(line)), name(std::move(name)), hasWaited(hasWaited) {}

    std::shared_ptr<Lines> line;
    std::string name;
    bool hasWaited = false;
};

class Turns {
public:
    using Time = std::chrono::steady_clock::time_point;

    explicit Turns(int atOnce);
    ~Turns();
    Turns(const Turns&) = delete;

    // The lowest place is next, and among equal ones who came first.
    boost::asio::awaitable<Turn> Take(std::string name, int64_t place = 0, Time latest = Time::max());

private:
    const std::shared_ptr<Turn::Lines> lines;
};

}
