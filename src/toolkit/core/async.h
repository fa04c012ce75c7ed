#pragma once

#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "host/Record.h"

// The end of an operation that takes time: the error first, empty on success, then its result. Made from any
// function of (error, result), (error) or nothing; an empty one does nothing.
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

private:
    std::function<void(const std::string&, const Record&)> function_;
};

// Turns lists of operations into one. `final` is called once: at the first error, or when all are done, with
// the results as a list in the order of the tasks. A task that calls back twice throws.
namespace async {

using Task = std::function<void(Callback done)>;

// One after another. After a task that is done at once, the next starts in the next frame.
void series(std::vector<Task> tasks, Callback final = {});
// All at once.
void parallel(std::vector<Task> tasks, Callback final = {});

// Each task gets what the one before it has given; the last one's result is the whole's.
using Step = std::function<void(Callback done, const Record& before)>;
void waterfall(std::vector<Step> steps, Callback final = {});

// One operation for every element of a list: `iterator(element, done)`.
template <class List, class Iterator>
std::vector<Task> tasks(const List& list, Iterator iterator) {
    std::vector<Task> made;
    for (auto& element : list)
        made.push_back([element, iterator](Callback done) { iterator(element, std::move(done)); });
    return made;
}
template <class List, class Iterator>
void map(const List& list, Iterator iterator, Callback final = {}) {
    parallel(tasks(list, std::move(iterator)), std::move(final));
}
template <class List, class Iterator>
void mapSeries(const List& list, Iterator iterator, Callback final = {}) {
    series(tasks(list, std::move(iterator)), std::move(final));
}

} // namespace async
