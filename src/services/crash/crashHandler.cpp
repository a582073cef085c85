#include "services/crash/crashHandler.h"

#include <fcntl.h>
#include <unistd.h>
#include <unwind.h>

#include <atomic>
#include <climits>

#include "base/SpareStack.h"
#include "base/engineVersion.h"
#include "network/link/networkDump.h"
#include "platform/SharedMemory.h"
#include "services/crash/CrashReport.h"
#include "services/crash/codeModules.h"

// The heap may be what is broken, and the thread may hold any lock: the handler has prepared buffers and system calls,
// and nothing else.

namespace engine {

namespace {

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
constexpr bool isSanitized = true;
#else
constexpr bool isSanitized = false;
#endif

constexpr int mostFrames = 128;

char reportPath[PATH_MAX];
char networkNote[1 << 18];
SharedMemory* sharedMemory = nullptr;
struct sigaction earlierActions[NSIG];
std::atomic_flag crashed;

/// Each field goes to the file at once: a wrecked stack may end the handler at any frame.
struct ReportWriter {
    int file;
    int frames = 0;

    void bytes(const void* start, size_t size) const {
        [[maybe_unused]] const ssize_t count = write(file, start, size);
    }
    void number(uint64_t value) const { bytes(&value, sizeof value); }
    void text(std::string_view text) const {
        number(text.size());
        if (!text.empty()) bytes(text.data(), text.size());
    }
};

_Unwind_Reason_Code writeFrame(_Unwind_Context* context, void* argument) {
    auto& writer = *static_cast<ReportWriter*>(argument);
    int wasInterrupted = 0;
    const uintptr_t address = _Unwind_GetIPInfo(context, &wasInterrupted);
    if (writer.frames == 0 && !wasInterrupted) return _URC_NO_REASON;  // The handler's own.
    if (address == 0 && !wasInterrupted) return _URC_END_OF_STACK;

    // A return address lies behind its call, perhaps in the next function already.
    const uintptr_t place = wasInterrupted ? address : address - 1;
    const CodeModule module = moduleAt(place);
    writer.number(place - module.base);
    writer.text(module.path);
    writer.text(module.buildId);
    return ++writer.frames < mostFrames ? _URC_NO_REASON : _URC_END_OF_STACK;
}

/// The unwinder finds no way on from a call into nowhere, as through a freed object. So it is shown that call.
void writeFrames(ReportWriter& writer, [[maybe_unused]] const siginfo_t& cause, ucontext_t& interrupted) {
    const mcontext_t asItWas = interrupted.uc_mcontext;
#ifdef __x86_64__
    greg_t* registers = interrupted.uc_mcontext.gregs;
    if (cause.si_signo == SIGSEGV && reinterpret_cast<greg_t>(cause.si_addr) == registers[REG_RIP]) {
        registers[REG_RIP] = *reinterpret_cast<const greg_t*>(registers[REG_RSP]) - 1;
        registers[REG_RSP] += sizeof(greg_t);
    }
#endif
    _Unwind_Backtrace(writeFrame, &writer);
    interrupted.uc_mcontext = asItWas;
}

void storeReport(const siginfo_t& cause, ucontext_t& interrupted) {
    ReportWriter writer{open(reportPath, O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600)};
    if (writer.file < 0) return;
    writer.text(CrashReport::mark);
    writer.number(cause.si_signo);
    writer.text(engineVersion);
    writer.text({networkNote, GetNetworkDump(networkNote)});
    writeFrames(writer, cause, interrupted);
    close(writer.file);
}

void onFatalSignal(int signal, siginfo_t* cause, void* interrupted) {
    if (crashed.test_and_set()) {
        sleep(5);  // Another thread is telling of its own crash, and will end the process.
    } else {
        sharedMemory->abandon();
        storeReport(*cause, *static_cast<ucontext_t*>(interrupted));
    }
    std::signal(signal, SIG_DFL);
    raise(signal);  // Arrives when the handler returns.
}

}  // namespace

void installCrashHandler(const std::string& path) {
    reportPath[path.copy(reportPath, sizeof reportPath - 1)] = '\0';
    sharedMemory = &SharedMemory::getInstance();
    // The unwinder sets itself up at its first use, which mustn't be in the handler.
    _Unwind_Backtrace([](_Unwind_Context*, void*) { return _URC_END_OF_STACK; }, nullptr);
    static const SpareStack spareStack;

    struct sigaction action {};
    action.sa_sigaction = onFatalSignal;
    action.sa_flags = SA_ONSTACK | SA_SIGINFO;
    sigfillset(&action.sa_mask);
    for (const FatalSignal& signal : fatalSignals) {
        struct sigaction& earlier = earlierActions[signal.number];
        sigaction(signal.number, nullptr, &earlier);
        // A sanitizer has more to tell.
        if (!isSanitized || earlier.sa_handler == SIG_DFL) sigaction(signal.number, &action, nullptr);
    }
}

void uninstallCrashHandler() {
    for (const FatalSignal& signal : fatalSignals) sigaction(signal.number, &earlierActions[signal.number], nullptr);
}

}  // namespace engine
