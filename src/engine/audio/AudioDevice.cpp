/*
 * Opens the OpenAL device and its context, and runs queued work on one thread of its own. The
 * worker is created last and ended first, and IsOpen goes by it alone, so work has a context for
 * as long as it runs.
 */
#include "engine/audio/AudioDevice.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace engine {

namespace {

class Worker {
public:
    Worker() : m_thread([this](const std::stop_token& stop) { Run(stop); }) {}

    void Add(std::function<void()> work) {
        {
            const std::lock_guard lock(m_mutex);
            m_queue.push_back(std::move(work));
        }
        m_changed.notify_one();
    }

private:
    void Run(const std::stop_token& stop) {
        std::unique_lock lock(m_mutex);
        // Once a stop is requested, the wait still returns true while work is queued, so the
        // thread ends only when the queue is empty.
        while (m_changed.wait(lock, stop, [this] { return !m_queue.empty(); })) {
            const std::function<void()> work = std::move(m_queue.front());
            m_queue.pop_front();
            // Unlocked during the work, so that Add doesn't have to wait for a file to be read,
            // and work may add more.
            lock.unlock();
            work();
            lock.lock();
        }
    }

    std::mutex m_mutex;
    std::condition_variable_any m_changed;
    std::deque<std::function<void()>> m_queue;
    // Must stay the last member: the thread uses the others from its start, and its destructor,
    // which stops and joins it, has to run before theirs.
    std::jthread m_thread;
};

struct State {
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    std::unique_ptr<Worker> worker;
};
State g_state;

// A game in the background makes no sound.
void PauseOrGoOn(bool paused) {
    const char* name = paused ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT";
    // Pausing is an extension of OpenAL; where it is absent, nothing happens.
    if (const auto call = reinterpret_cast<LPALCDEVICEPAUSESOFT>(alcGetProcAddress(g_state.device, name)))
        call(g_state.device);
}

} // namespace

bool AudioDevice::Open() {
    if (IsOpen())
        return true;
    g_state.device = alcOpenDevice(nullptr);
    g_state.context = g_state.device ? alcCreateContext(g_state.device, nullptr) : nullptr;
    if (!g_state.context || !alcMakeContextCurrent(g_state.context)) {
        LogWarning("No sound: this machine has no audio device");
        Close();
        return false;
    }
    g_state.worker = std::make_unique<Worker>();
    Application::OnPause().Add(Bind<&PauseOrGoOn>());
    return true;
}

void AudioDevice::Close() {
    // Waits for all queued work, which may still make buffers and needs the context that is
    // destroyed below.
    g_state.worker.reset();
    Application::OnPause().Remove(Bind<&PauseOrGoOn>());
    alcMakeContextCurrent(nullptr);
    if (g_state.context)
        alcDestroyContext(g_state.context);
    if (g_state.device)
        alcCloseDevice(g_state.device);
    g_state.context = nullptr;
    g_state.device = nullptr;
}

bool AudioDevice::IsOpen() {
    return g_state.worker != nullptr;
}

void AudioDevice::RunLater(std::function<void()> work) {
    g_state.worker->Add(std::move(work));
}

} // namespace engine
