// What has been fetched of a list, and how the rest of it is asked for. PagedList shows it.
//
//     auto pages = std::make_shared<Pages<ClubItemData>>([](const auto& known, auto answer) {
//         ClubService::GetClubs(known.size(), [=](ClubServiceResult result, std::vector<Club> clubs) {
//             answer(result, MakeRows(clubs), clubs.size() < PAGE_SIZE);
//         });
//     });
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "src/client/ui/lists/Awaited.h"

namespace Brastel {

enum class PagesState { UNKNOWN, LOADING, READY, FAILED };

template <class P>
class Pages {
public:
    // Takes the answer to one request: what the service said, the rows, and whether they are the last ones.
    // Nothing happens when the pages were cleared meanwhile.
    class Answer {
    public:
        template <class Result>
        void operator()(Result result, std::vector<P> rows, bool isLast) const {
            take(result == Result::SUCCESS ? "" : GetText(result), std::move(rows), isLast);
        }

    private:
        friend class Pages;
        std::function<void(std::string problem, std::vector<P> rows, bool isLast)> take;
    };
    // Asks for what follows the rows that are known already.
    using Fetch = std::function<void(const std::vector<P>& known, Answer answer)>;

    explicit Pages(Fetch fetch) : fetch(std::move(fetch)) {}

    const std::vector<P>& Rows() const { return rows; }
    PagesState State() const { return state; }
    bool HasMore() const { return hasMore; }

    // The next page, unless it is under way or there is none.
    void Load() {
        if (state == PagesState::LOADING || !hasMore) return;
        state = PagesState::LOADING;
        Answer answer;
        answer.take = awaited.Answer([this](std::string problem, std::vector<P> page, bool isLast) {
            state = problem.empty() ? PagesState::READY : PagesState::FAILED;
            if (problem.empty()) {
                rows.insert(rows.end(), page.begin(), page.end());
                hasMore = !isLast;
            }
            if (onAnswer) onAnswer(problem);
        });
        fetch(rows, std::move(answer));
    }
    // Everything is fetched anew. Answers that are still under way belong to what is gone.
    void Clear() {
        awaited.Drop();
        rows.clear();
        state = PagesState::UNKNOWN;
        hasMore = true;
    }

    std::function<void(const std::string& problem)> onAnswer;  // for who shows them

private:
    Fetch fetch;
    Awaited awaited;
    std::vector<P> rows;
    PagesState state = PagesState::UNKNOWN;
    bool hasMore = true;
};

}
