/*
 * Samples where the program spends its processor time, and helps to stop at a condition.
 * startProfileHook() sets a timer whose signal makes sample() store the address of the running
 * instruction; currentProfile() later turns the addresses into names and counts them. Finishing
 * only stops the timer, so the samples can be read until resetProfile().
 */
#include "game/developer/debugUtil.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <fmt/core.h>
#include <sys/time.h>
#include <ucontext.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <csignal>
#include <fstream>
#include <map>
#include <memory>

#include "host/Record.h"
#include "host/print.h"
#include "toolkit/core/text.h"

namespace {

// A signal's handler may touch nothing but this.
std::array<std::atomic<void*>, 1 << 16> samples; // a minute of them
std::atomic<size_t> sampled = 0;

void* runningAt(const void* context) {
    const mcontext_t& machine = static_cast<const ucontext_t*>(context)->uc_mcontext;
#if defined(__x86_64__)
    return reinterpret_cast<void*>(machine.gregs[REG_RIP]);
#elif defined(__aarch64__)
    return reinterpret_cast<void*>(machine.pc);
#else
#error "Tell where this processor's context keeps the running instruction."
#endif
}

void sample(int, siginfo_t*, void* context) {
    // The atomic increment gives each signal its own slot, even on several threads. It goes on
    // past the end of the array, where samples are dropped, so readers must limit the count.
    if (size_t index = sampled++; index < samples.size()) samples[index] = runningAt(context);
}

void setTimer(int microseconds) {
    // ITIMER_PROF runs on processor time, so an idle program yields no samples. At 1000
    // microseconds the 65536 slots last about 65.5 seconds of it; 0 turns the timer off.
    const itimerval period{{0, microseconds}, {0, microseconds}};
    setitimer(ITIMER_PROF, &period, nullptr);
}

std::string functionAt(void* address) {
    Dl_info info{};
    if (!dladdr(address, &info)) return "unknown";
    if (!info.dli_sname) return fmt::format("[{}]", info.dli_fname ? info.dli_fname : "unknown");
    int status = 0;
    // The demangled name is allocated with malloc, hence std::free. Names that can't be demangled,
    // such as those of C functions, are returned as they are.
    std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status), std::free);
    return name ? name.get() : info.dli_sname;
}

bool debuggerAttached() {
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("TracerPid:")) return std::stoi(line.substr(10)) != 0;
    return false;
}

} // namespace

namespace debugUtil {

void startProfileHook() {
    struct sigaction action {};
    action.sa_sigaction = sample;
    action.sa_flags = SA_SIGINFO | SA_RESTART;
    // The handler must be in place before the timer starts, since an unhandled SIGPROF ends the
    // process.
    sigaction(SIGPROF, &action, nullptr);
    setTimer(1000);
}

void finishProfile() {
    setTimer(0);
}

void resetProfile() {
    // Old addresses stay in the array but lie beyond the count, so they aren't read.
    sampled = 0;
}

std::vector<Sampled> currentProfile() {
    std::map<std::string, int> counts;
    for (size_t i = 0, count = std::min(sampled.load(), samples.size()); i < count; ++i)
        ++counts[functionAt(samples[i])];
    std::vector<Sampled> list;
    for (auto& [name, count] : counts) list.push_back({name, count});
    // Being stable, the sort leaves names with equal counts in the map's alphabetical order.
    std::stable_sort(list.begin(), list.end(), [](auto& a, auto& b) { return a.count > b.count; });
    return list;
}

void printCurrentProfile() {
    constexpr size_t most = 10;
    const std::vector<Sampled> list = currentProfile();
    if (list.size() > most) print("The list is too long, print items less then 500.\n");
    for (size_t i = 0; i < std::min(most, list.size()); ++i) {
        print("------------------\n");
        printTable(Record::table({{"name", list[i].name}, {"count", list[i].count}}), 1);
    }
}

void printStack() {
    std::array<void*, 64> frames;
    const int count = backtrace(frames.data(), int(frames.size()));
    // Starts at 1 to leave out printStack() itself.
    for (int i = 1; i < count; ++i) print("{:>4}  {}\n", i, functionAt(frames[i]));
}

Timer breakPointCondition(RtAgent& agent, std::function<bool()> condition) {
    return agent.everyFrame([condition = std::move(condition)](double time, double) {
        if (!condition || !condition()) return;
        print("breakpoint at {:.2f} s\n", time);
        // Without a debugger SIGTRAP would end the process, so the stack is printed instead.
        debuggerAttached() ? void(std::raise(SIGTRAP)) : printStack();
    });
}

} // namespace debugUtil
