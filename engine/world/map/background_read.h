#pragma once

#include "engine/io/file_io_manager.h"

#include <utility>

namespace Lorivane {

/// One read on the worker thread, which is cancelled when its owner dies or starts another. GL thread only.
class BackgroundRead {
public:
    using Task = FileIOManager::AsyncReadTask;

    BackgroundRead() = default;
    BackgroundRead(const BackgroundRead&) = delete;
    ~BackgroundRead() { cancel(); }

    /// `done` gets the finished `Reader`. It may be destroyed on the worker thread, so it must own nothing. False
    /// when the worker doesn't run.
    template <class Reader = Task, class Done>
    bool start(FileIOManager& files, const std::wstring& path, Done done)
    {
        struct Reporting : Reader {
            Reporting(const std::wstring& path, FileIOManager& files, Task*& running, Done done)
                : Reader(path), files(files), running(running), done(done)
            {
            }
            void OnReady() override
            {
                running = nullptr;
                files.loadCounters.mapBytes += this->buffer.size();
                done(static_cast<Reader&>(*this));
            }
            FileIOManager& files;
            Task*& running;
            Done done;
        };

        cancel();
        auto task = std::make_unique<Reporting>(path, files, m_running, done);
        Task* const submitted = task.get();
        m_running = files.AsyncReadFile(std::move(task)) ? submitted : nullptr;
        return isRunning();
    }

    bool isRunning() const { return m_running; }

    void cancel()
    {
        if (m_running)
            std::exchange(m_running, nullptr)->discarded = true;
    }

private:
    Task* m_running = nullptr;
};

} // namespace Lorivane
