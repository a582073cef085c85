#include "audio/AudioDevice.h"

#include <dlfcn.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <string>
#include <string_view>

#include "audio/AudioThread.h"
#include "audio/NotificationCenter.h"
#include "base/Scheduler.h"
#include "base/log.h"

namespace engine {

using namespace std::chrono_literals;

static constexpr std::chrono::milliseconds watchInterval(200);

/// An open device with a context for each user. For the audio thread, but for the look at its contexts.
class AudioDevice::Output {
public:
    /// Null when there is none.
    static std::shared_ptr<Output> open() {
        ALCdevice* device = alcOpenDevice(nullptr);
        if (!device) return nullptr;
        std::shared_ptr<Output> output(new Output(device), [](Output* unused) {
            AudioThread::getInstance().perform([unused] { delete unused; });
        });
        return std::ranges::count(output->_contexts, nullptr) == 0 ? output : nullptr;
    }
    ~Output() { close(); }

    void close() {
        if (!_device) return;
        for (ALCcontext* context : _contexts) {
            if (context) alcDestroyContext(context);
        }
        alcCloseDevice(std::exchange(_device, nullptr));
    }
    ALCcontext* context(User user) const { return _contexts[static_cast<size_t>(user)]; }

private:
    explicit Output(ALCdevice* device) : _device(device) {
        // Without attributes: any would set the device up anew for each.
        for (ALCcontext*& context : _contexts) context = alcCreateContext(_device, nullptr);
    }

    ALCdevice* _device;
    std::array<ALCcontext*, 4> _contexts{};
};

AudioDevice& AudioDevice::instance() {
    static auto* const device = new AudioDevice;  // As long-lived as the thread.
    AudioThread& thread = AudioThread::getInstance();
    static const struct AtExit {
        AudioThread& thread;
        // Some users never let go.
        ~AtExit() {
            thread.perform([] {
                if (const auto output = device->present()) output->close();
            });
        }
    } atExit{thread};
    return *device;
}

std::shared_ptr<AudioDevice::Output> AudioDevice::present() {
    const std::lock_guard lock(_mutex);
    return _output.lock();
}

AudioContext AudioDevice::context(User user) {
    AudioDevice& device = instance();
    const std::lock_guard asking(device._askMutex);
    std::shared_ptr<Output> output = device.present();
    if (!output) {
        const bool isLooking = [&] {
            const std::lock_guard lock(device._mutex);
            return std::exchange(device._isLooking, true);
        }();
        if (isLooking) return nullptr;
        output = AudioThread::getInstance().ask([&device] { return device.look(Clock::now()); });
    }
    return output ? AudioContext(output, output->context(user)) : nullptr;
}

bool AudioDevice::isConnected(const AudioContext& context) {
    ALCint connected = ALC_TRUE;
    alcGetIntegerv(alcGetContextsDevice(context.get()), ALC_CONNECTED, 1, &connected);
    return connected;
}

// --- The audio thread ---

static void ignoreAlsaError(const char*, int, const char*, int, const char*, ...) {}

/// It has told by now why there is no device, in a dozen lines, and would do so at every look. OpenAL has it loaded.
static void silenceAlsa() {
    void* library = dlopen("libasound.so.2", RTLD_NOW | RTLD_NOLOAD);
    if (!library) return;
    const auto setHandler =
        reinterpret_cast<int (*)(decltype(&ignoreAlsaError))>(dlsym(library, "snd_lib_error_set_handler"));
    if (setHandler) setHandler(&ignoreAlsaError);
    dlclose(library);
}

/// Again and again until there is one, the more rarely the longer that takes.
std::shared_ptr<AudioDevice::Output> AudioDevice::look(Clock::time_point since) {
    const std::shared_ptr<Output> output = Output::open();
    std::unique_lock lock(_mutex);
    if (output) _output = output;
    _isLooking = !output;
    const bool wasMissing = std::exchange(_isMissing, !output);
    lock.unlock();

    if (!output) {
        if (!wasMissing) log("Audio::AudioDevice - no sound output can be opened");
        silenceAlsa();
        const Clock::duration interval = std::clamp<Clock::duration>((Clock::now() - since) / 4, 250ms, 10s);
        AudioThread::getInstance().perform([this, since] { look(since); }, interval);
        return nullptr;
    }
    if (wasMissing) log("Audio::AudioDevice - a sound output is there again");
    watch(output);
    // Held until all its users have heard of it.
    Scheduler::getMain()->performFunctionInMainThread(
        [output] { NotificationCenter::getInstance().post(audioDeviceOpened); });
    return output;
}

void AudioDevice::watch(const std::weak_ptr<Output>& watched) {
    const auto check = [this, watched] {
        const std::shared_ptr<Output> output = watched.lock();
        if (!output) return;
        if (isConnected(AudioContext(output, output->context(User::EFFECTS)))) return watch(watched);
        log("Audio::AudioDevice - the sound output is lost");
        {
            const std::lock_guard lock(_mutex);
            _isLooking = _isMissing = true;
        }
        look(Clock::now());
    };
    AudioThread::getInstance().perform(check, watchInterval);
}

// --- Settings ---

void AudioDevice::configure() {
    // It would complain at every look for a device.
    setenv("ALSOFT_LOGLEVEL", "0", false);
    // OpenAL takes this from no call, only from a file.
    static constexpr std::string_view settings = "[pulse]\nallow-moves = true\n";
    if (std::getenv("ALSOFT_CONF")) return;
    const int file = memfd_create("alsoft.conf", MFD_CLOEXEC);
    if (file < 0 || write(file, settings.data(), settings.size()) < 0) return;
    const std::string path = "/proc/" + std::to_string(getpid()) + "/fd/" + std::to_string(file);
    setenv("ALSOFT_CONF", path.c_str(), true);
}

}  // namespace engine
