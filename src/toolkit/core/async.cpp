/*
 * Runs lists of callback tasks and gathers their outcome in one final call. A shared `Run` holds
 * the tasks, results and progress. A task's callback passes through `start`, which refuses a
 * second call and checks that the agent lives, to `finish`, which records the result and either
 * ends the run or calls `next`. In a series `next` leads to the following task; in parallel it
 * does nothing, as a loop starts them all. A waterfall is a series whose steps share one record.
 */
#include "toolkit/core/async.h"

#include <stdexcept>

namespace {

// What the tasks of one list share. Only their callbacks hold it.
struct Run : std::enable_shared_from_this<Run> {
    explicit Run(RtAgent& owner)
        : agent(owner), whileAlive(owner.guard([](const std::function<void()>& work) { work(); })) {}

    RtAgent& agent; // only where it is alive
    std::function<void(const std::function<void()>&)> whileAlive;
    std::vector<async::Task> tasks;
    Callback final;
    Record results = Record::list();
    size_t done = 0;
    bool failed = false;

    // Starts a task; `next` runs once after its success. An error ends the run as a whole.
    void start(size_t index, std::function<void()> next) {
        // Shared, since the callback may be copied and all copies must see the one call.
        auto called = std::make_shared<bool>(false);
        tasks[index]([=, this, self = shared_from_this()](const std::string& error, const Record& result) {
            if (*called) throw std::logic_error("Callback was already called.");
            *called = true;
            whileAlive([&] { finish(index, error, result, next); });
        });
    }

    void finish(size_t index, const std::string& error, const Record& result,
                const std::function<void()>& next) {
        // Tasks in parallel may still report after an error; they neither add results nor reach
        // `final` again.
        if (failed) return;
        // Placed by task and not by arrival: the task at index 0 fills place 1 even if it ends
        // last.
        results.set(static_cast<double>(index + 1), result);
        failed = !error.empty();
        if (failed) return final(error, results);
        if (++done == tasks.size()) return final({}, results);
        next();
    }

    void startSerial(size_t index) {
        // Still false when the callback comes from inside the task's own call, which is how a task
        // done at once is told from one that took time.
        auto returned = std::make_shared<bool>(false);
        start(index, [=, this, self = shared_from_this()] {
            if (*returned) return startSerial(index + 1);
            // Tasks that are done at once take a frame each, so that a long list of them builds no deep
            // stack.
            agent.nextFrame([self, index] { self->startSerial(index + 1); });
        });
        *returned = true;
    }
};

std::shared_ptr<Run> makeRun(RtAgent& agent, std::vector<async::Task> tasks, Callback final) {
    auto run = std::make_shared<Run>(agent);
    run->tasks = std::move(tasks);
    run->final = std::move(final);
    // Without tasks no callback would ever end the run, so it ends here.
    if (run->tasks.empty()) run->final({}, run->results);
    return run;
}

} // namespace

void async::series(RtAgent& agent, std::vector<Task> tasks, Callback final) {
    auto run = makeRun(agent, std::move(tasks), std::move(final));
    if (!run->tasks.empty()) run->startSerial(0);
}

void async::parallel(RtAgent& agent, std::vector<Task> tasks, Callback final) {
    auto run = makeRun(agent, std::move(tasks), std::move(final));
    for (size_t i = 0; i < run->tasks.size(); ++i) run->start(i, [] {});
}

void async::waterfall(RtAgent& agent, std::vector<Step> steps, Callback final) {
    auto before = std::make_shared<Record>();
    auto pass = [before](Step step) {
        return [before, step = std::move(step)](Callback done) {
            // The result is stored before `done` runs, because `done` may start the next step at
            // once, and that step reads it.
            auto keep = [before, done](const std::string& error, const Record& result) {
                *before = result;
                done(error, result);
            };
            // A temporary of its own, because `keep` may overwrite `*before` while the step still
            // uses its argument.
            step(keep, Record(*before));
        };
    };
    std::vector<Task> tasks;
    for (auto& step : steps) tasks.push_back(pass(std::move(step)));
    series(agent, std::move(tasks),
           [before, final = std::move(final)](const std::string& error) { final(error, *before); });
}
