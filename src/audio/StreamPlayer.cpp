#include "audio/StreamPlayer.h"

#include <algorithm>
#include <utility>

#include "audio/NotificationCenter.h"
#include "audio/decoding/AudioReader.h"
#include "base/Scheduler.h"
#include "files/FileUtils.h"

namespace engine {

static constexpr int piecesPerSecond = 8;
/// With fewer in the queue a busy machine might run dry right after the start.
static constexpr size_t piecesToStart = 4;
static constexpr std::chrono::milliseconds pollInterval(25);
static constexpr int mostTurnsWithoutDevice = std::chrono::seconds(5) / pollInterval;

std::unique_ptr<StreamPlayer> StreamPlayer::open(AudioDevice::User user, const std::string& name) {
    return open(user, FileUtils::getInstance()->getDataFromFile(name));
}

std::unique_ptr<StreamPlayer> StreamPlayer::open(AudioDevice::User user, Data file) {
    std::unique_ptr<AudioReader> reader = AudioReader::open(file.text());
    return open(user, std::move(reader), std::move(file));
}

std::unique_ptr<StreamPlayer> StreamPlayer::open(AudioDevice::User user, std::unique_ptr<AudioReader> reader,
                                                 Data file) {
    AudioContext context = reader ? AudioDevice::context(user) : nullptr;
    if (!context) return nullptr;
    std::unique_ptr<StreamPlayer> player(
        new StreamPlayer(user, std::move(context), std::move(file), std::move(reader)));
    return player->_source ? std::move(player) : nullptr;
}

StreamPlayer::StreamPlayer(AudioDevice::User user, AudioContext context, Data file, std::unique_ptr<AudioReader> reader)
    : _user(user),
      _file(std::move(file)),
      _reader(std::move(reader)),
      _rate(_reader->rate()),
      _samples((_rate / piecesPerSecond + 1) * _reader->channels()),
      _context(std::move(context)) {
    makeSource();
    NotificationCenter::getInstance().addObserver(this, audioDeviceOpened, [this] { followDevice(); });
    _thread = std::thread(&StreamPlayer::run, this);
}

StreamPlayer::~StreamPlayer() {
    NotificationCenter::getInstance().removeObserver(this);
    {
        const Lock lock(_mutex);
        _quit = true;
    }
    _changed.notify_one();
    _thread.join();
    deleteSource();
}

void StreamPlayer::makeSource() {
    const AudioDevice::Scope scope(_context);
    alGenSources(1, &_source);
    alGenBuffers(static_cast<ALsizei>(_buffers.size()), _buffers.data());
    _freeBuffers.assign(_buffers.begin(), _buffers.end());
    alSourcef(_source, AL_GAIN, _volume);
}

void StreamPlayer::deleteSource() {
    const AudioDevice::Scope scope(_context);
    alDeleteSources(1, &_source);
    alDeleteBuffers(static_cast<ALsizei>(_buffers.size()), _buffers.data());
}

void StreamPlayer::followDevice() {
    AudioContext context = AudioDevice::context(_user);
    const Lock lock(_mutex);
    if (!context || context == _context) return;
    const int64_t frame = currentFrame();
    deleteSource();
    _context = std::move(context);
    makeSource();
    moveTo(frame);
}

void StreamPlayer::play() {
    const Lock lock(_mutex);
    dropPendingFinish();
    _turnsWithoutDevice = 0;
    _state = State::PLAYING;
    _changed.notify_one();
}

void StreamPlayer::pause() {
    const Lock lock(_mutex);
    if (_state != State::PLAYING) return;
    _state = State::PAUSED;
    const AudioDevice::Scope scope(_context);
    alSourcePause(_source);
}

void StreamPlayer::resume() {
    if (isPaused()) play();
}

void StreamPlayer::stop() {
    const Lock lock(_mutex);
    dropPendingFinish();
    _state = State::STOPPED;
    moveTo(0);
}

bool StreamPlayer::isPlaying() const {
    const Lock lock(_mutex);
    return _state == State::PLAYING;
}

bool StreamPlayer::isPaused() const {
    const Lock lock(_mutex);
    return _state == State::PAUSED;
}

void StreamPlayer::seek(double time) {
    const Lock lock(_mutex);
    // No sound is that long, and the bound keeps a file's wild claims from overflowing the count of frames.
    constexpr double latest = 1e9;
    moveTo(time > 0 ? static_cast<int64_t>(std::min({time, duration(), latest}) * _rate) : 0);
}

double StreamPlayer::position() const {
    const Lock lock(_mutex);
    return static_cast<double>(currentFrame()) / _rate;
}

double StreamPlayer::duration() const {
    return static_cast<double>(_reader->statedFrames()) / _rate;
}

void StreamPlayer::setVolume(float volume) {
    const Lock lock(_mutex);
    _volume = volume;
    const AudioDevice::Scope scope(_context);
    alSourcef(_source, AL_GAIN, volume);
}

void StreamPlayer::setLooping(bool looping) {
    const Lock lock(_mutex);
    if (looping == _looping) return;
    const int64_t frame = currentFrame();
    // What is queued beyond the end, or the lack of it, was decided by the old setting.
    if (_isAllQueued || _nextFrame + _rate > _reader->statedFrames()) moveTo(frame);
    _looping = looping;
}

void StreamPlayer::setFinishCallback(std::function<void()> callback) {
    const Lock lock(_mutex);
    _finishCallback = std::make_shared<std::function<void()>>(std::move(callback));
}

int64_t StreamPlayer::currentFrame() const {
    const AudioDevice::Scope scope(_context);
    int64_t frame = _nextFrame;
    if (!AudioDevice::isConnected(_context)) {
        frame = _heardFrame;
    } else if (!_queued.empty()) {
        const ALint offset = sourceInteger(_source, AL_SAMPLE_OFFSET);
        if (sourceState(_source) != AL_STOPPED) frame = _queued.front() + offset;
    }
    return _looping && _reader->statedFrames() > 0 ? frame % _reader->statedFrames() : frame;
}

void StreamPlayer::moveTo(int64_t frame) {
    const AudioDevice::Scope scope(_context);
    alSourceRewind(_source);
    alSourcei(_source, AL_BUFFER, 0);
    _queued.clear();
    _freeBuffers.assign(_buffers.begin(), _buffers.end());
    _nextFrame = _heardFrame = frame;
    _mustSeek = true;
    _isAllQueued = false;
    _changed.notify_one();
}

/// A finish on its way to the main thread knows the callback only weakly.
void StreamPlayer::dropPendingFinish() {
    if (_finishCallback) _finishCallback = std::make_shared<std::function<void()>>(*_finishCallback);
}

// --- The decoding thread ---

void StreamPlayer::run() {
    Lock lock(_mutex);
    while (true) {
        _changed.wait(lock, [this] { return _quit || _state == State::PLAYING; });
        if (_quit) return;

        const AudioDevice::Scope scope(_context);
        if (!hasDevice()) {
            if (!_looping && ++_turnsWithoutDevice > mostTurnsWithoutDevice) finish();
            _changed.wait_for(lock, pollInterval);
            continue;
        }
        reclaimBuffers();
        if (_isAllQueued && _queued.empty()) {
            finish();
            continue;
        }
        keepSounding();
        if (_isAllQueued || _freeBuffers.empty()) {
            _changed.wait_for(lock, pollInterval);
        } else {
            queueNextPiece(lock);
        }
    }
}

bool StreamPlayer::hasDevice() {
    const int64_t frame = currentFrame();
    // Asked after the place: a lost device counts all that is queued as played.
    if (!AudioDevice::isConnected(_context)) return false;
    _heardFrame = frame;
    return true;
}

void StreamPlayer::reclaimBuffers() {
    for (ALint played = sourceInteger(_source, AL_BUFFERS_PROCESSED); played > 0; --played) {
        alSourceUnqueueBuffers(_source, 1, &_freeBuffers.emplace_back());
        _queued.pop_front();
    }
    // A source that has run dry would count whatever is queued next as played.
    if (_queued.empty()) alSourceRewind(_source);
}

void StreamPlayer::queueNextPiece(Lock& lock) {
    const std::optional<int64_t> from = std::exchange(_mustSeek, false) ? std::optional(_nextFrame) : std::nullopt;
    const bool looping = _looping;
    lock.unlock();
    const size_t frames = decodePiece(from, looping);
    lock.lock();
    if (_mustSeek) return;  // The place has changed meanwhile.

    const int channels = _reader->channels();
    _isAllQueued = frames * channels < _samples.size();
    if (frames == 0) return;
    reclaimBuffers();
    const ALuint buffer = _freeBuffers.back();
    _freeBuffers.pop_back();
    const auto size = static_cast<ALsizei>(frames * channels * sizeof(int16_t));
    alBufferData(buffer, PcmData::formatOf(channels, 16), _samples.data(), size, _rate);
    alSourceQueueBuffers(_source, 1, &buffer);
    _queued.push_back(_nextFrame);
    _nextFrame += static_cast<int64_t>(frames);
}

/// A loop's start follows its end within the piece, so nothing lies between them.
size_t StreamPlayer::decodePiece(std::optional<int64_t> from, bool looping) {
    const size_t channels = _reader->channels();
    const size_t wanted = _samples.size() / channels;
    size_t filled = !from || _reader->seek(*from) ? _reader->read(_samples.data(), wanted) : 0;
    while (looping && filled < wanted && _reader->seek(0)) {
        const size_t more = _reader->read(_samples.data() + filled * channels, wanted - filled);
        if (more == 0) break;
        filled += more;
    }
    return filled;
}

void StreamPlayer::keepSounding() {
    const ALint state = sourceState(_source);
    const bool canStart = state == AL_INITIAL && (_isAllQueued || _queued.size() >= piecesToStart);
    if (canStart || state == AL_PAUSED) alSourcePlay(_source);
}

void StreamPlayer::finish() {
    _state = State::STOPPED;
    moveTo(0);
    Scheduler::getMain()->performFunctionInMainThread([pending = std::weak_ptr(_finishCallback)] {
        const auto callback = pending.lock();
        if (callback && *callback) (*callback)();
    });
}

}  // namespace engine
