#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "host/Record.h"
#include "host/RtAgent.h"

// The end of an operation that takes time: the error first, empty on success, then its result. Made from any
// function of (error, result), (error) or nothing; an empty one does nothing. A request may call it too:
// `getInfo(done)`.
class Callback {
public:
    Callback() = default;
    template <class F>
    requires(!std::is_same_v<std::remove_cvref_t<F>, Callback>) Callback(F function) {
        if constexpr (std::is_constructible_v<bool, F>)
            if (!function) return;
        if constexpr (std::is_invocable_v<F, const std::string&, const Record&>)
            function_ = std::move(function);
        else if constexpr (std::is_invocable_v<F, const std::string&>)
            function_ = [f = std::move(function)](const std::string& error, const Record&) mutable {
                f(error);
            };
        else
            function_ = [f = std::move(function)](const std::string&, const Record&) mutable { f(); };
    }

    void operator()(const std::string& error = {}, const Record& result = {}) const {
        if (function_) function_(error, result);
    }
    // The `err` of a reply may also be true, or a table, and still is an error.
    template <std::same_as<Record> Err>
    void operator()(const Err& err, const Record& result) const {
        const std::string text = err.text();
        (*this)(!err ? "" : text.empty() ? "error" : text, result);
    }

private:
    std::function<void(const std::string&, const Record&)> function_;
};

// Turns lists of operations into one. `final` is called once: at the first error, or when all are done, with
// the results as a list in the order of the tasks. A task that calls back twice throws. Everything ends with
// the agent: a task that calls back after it is not followed by another, nor by `final`.
namespace async {

using Task = std::function<void(Callback done)>;

// One after another. After a task that is done at once, the next starts in the next frame.
void series(RtAgent& agent, std::vector<Task> tasks, Callback final = {});
// All at once.
void parallel(RtAgent& agent, std::vector<Task> tasks, Callback final = {});

// Each task gets what the one before it has given; the last one's result is the whole's.
using Step = std::function<void(Callback done, const Record& before)>;
void waterfall(RtAgent& agent, std::vector<Step> steps, Callback final = {});

// One operation for every element of a list: `iterator(element, done)`.
template <class List, class Iterator>
std::vector<Task> tasks(const List& list, Iterator iterator) {
    std::vector<Task> made;
    for (auto& element : list)
        made.push_back([element, iterator](Callback done) { iterator(element, std::move(done)); });
    return made;
}
template <class List, class Iterator>
void map(RtAgent& agent, const List& list, Iterator iterator, Callback final = {}) {
    parallel(agent, tasks(list, std::move(iterator)), std::move(final));
}
template <class List, class Iterator>
void mapSeries(RtAgent& agent, const List& list, Iterator iterator, Callback final = {}) {
    series(agent, tasks(list, std::move(iterator)), std::move(final));
}

} // namespace async
