/*
 * Runs works one after another on a single thread, which the first Start brings up. Start wraps
 * the work so that it reports its own end, queues it and returns at once; the frames then see only
 * the atomic flag.
 */
#include "engine/scene/background_work.h"

#include "core/errors.h"
#include "core/log_util.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace client {

namespace {

class Worker {
public:
    void Add(std::function<void()> work) {
        {
            const std::lock_guard guard(m_Lock);
            m_Works.push_back(std::move(work));
        }
        m_HasNew.notify_one();
    }

private:
    void Run(const std::stop_token& stop) {
        for (;;) {
            std::unique_lock guard(m_Lock);
            // At the program's end the stop wins over a filled queue: the work in hand is
            // finished, those still waiting are dropped.
            if (!m_HasNew.wait(guard, stop, [this] { return !m_Works.empty(); }) || stop.stop_requested())
                return;
            const std::function<void()> work = std::move(m_Works.front());
            m_Works.pop_front();
            // Unlocked before the work runs, so that others, and the work itself, can add more
            // meanwhile.
            guard.unlock();
            work();
        }
    }

    std::mutex m_Lock;
    std::condition_variable_any m_HasNew;
    std::deque<std::function<void()>> m_Works;
    std::jthread m_Thread{
        [this](const std::stop_token& stop) { Run(stop); }}; // last, since it uses the others
};

} // namespace

std::shared_ptr<BackgroundWork> BackgroundWork::Start(std::function<void()> work) {
    static Worker s_Worker;
    auto started = std::make_shared<BackgroundWork>();
    // The queued function holds `started` too, so the flag is still there if the caller lets go.
    s_Worker.Add([started, work = std::move(work)] {
        try {
            work();
        } catch (...) {
            // An exception that left the thread would end the program. The flag is set after a
            // failure as well, or a routine would wait forever; being done doesn't mean having
            // succeeded.
            LogUtil::ErrorLog("work beside the frames failed: {0}", CurrentErrorText());
        }
        started->m_IsDone = true;
    });
    return started;
}

} // namespace client
