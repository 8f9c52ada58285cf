// The steps that can be undone and redone: at most a hundred, of which the first `Applied()` are in force.
//
// A new step takes the place of those that were undone; the oldest gives way when there are too many.
#pragma once

#include <cstddef>
#include <utility>
#include <vector>

namespace Brastel {

template <class Step>
class HistorySteps {
public:
    static constexpr size_t MAX_HISTORY = 100;

    void Add(Step step) {
        steps.erase(steps.begin() + std::ptrdiff_t(applied), steps.end());
        if (steps.size() == MAX_HISTORY) steps.erase(steps.begin());
        steps.push_back(std::move(step));
        applied = steps.size();
    }
    void Clear() {
        steps.clear();
        applied = 0;
    }

    bool CanUndo() const { return applied > 0; }
    bool CanRedo() const { return applied < steps.size(); }
    // The step that is to be taken back, or put in force again. Ask first whether there is one.
    const Step& Undo() { return steps[--applied]; }
    const Step& Redo() { return steps[applied++]; }

    size_t Count() const { return steps.size(); }
    size_t Applied() const { return applied; }
    const Step& operator[](size_t index) const { return steps[index]; }

private:
    std::vector<Step> steps;
    size_t applied = 0;
};

}
