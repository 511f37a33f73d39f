#pragma once

#include "engine/base/executor.h"
#include "engine/io/file_io.h"

#include <memory>
#include <unordered_map>

namespace Lorivane {

class FileLoadLog;
class Mounts;
class PObject;

/// The engine's door to the package file system: mounts it, and reads from it at once or in the background.
class FileIOManager : public IFileIO {
public:
    /// Reads a file on the worker thread. The manager owns a submitted task and deletes it after `OnReady` or
    /// `OnDiscard`. To cancel a read, set `discarded` on the GL thread and forget the task.
    class AsyncReadTask : public Executor::CallbackTask {
    public:
        /// A priority outside 0 to 3 becomes 0.
        explicit AsyncReadTask(std::wstring path, int priority = 0);

        /// Worker thread: fills `buffer`. Override it to decode there as well.
        void Execute() override;
        /// GL thread. `buffer` is empty when the read failed.
        virtual void OnReady() = 0;
        /// On either thread, as is the destructor that follows: neither may touch textures.
        virtual void OnDiscard() {}

        const std::wstring path;
        XBuffer buffer;

    private:
        friend class FileIOManager;
        void Callback() final;

        FileIOManager* m_manager = nullptr;
    };

    FileIOManager();
    /// Unfinished reads are deleted without being told.
    ~FileIOManager() override;

    /// Mounts the storage folder, the installed package and what their mount description names, and starts
    /// the worker. False when something cannot be mounted.
    bool Init();
    /// Ends the worker; tasks are refused from then on.
    void Destroy();

    bool GetFileImage(const std::wstring& path, XBuffer& out) override;
    bool LoadPObject(const std::wstring& path, PObject& object);

    /// GL thread. False, and the task is deleted, when the worker doesn't run.
    bool AsyncReadFile(std::unique_ptr<AsyncReadTask> task);
    bool AddTask(Executor::Task* task) { return m_executor.AddTask(task); }
    bool AddTask(std::function<void()> work, int priority = 0) { return m_executor.AddTask(std::move(work), priority); }

    /// Once a frame: hands back a few finished reads, so that a burst of them doesn't stall one frame.
    void OnUpdate();

    /// Reads that are finished and wait for `OnUpdate`.
    size_t finishedReadCount() const;
    /// Blocks until the worker has nothing to do.
    void waitForWorker() { m_executor.waitUntilIdle(); }

    /// What the last `OnUpdate` handed back.
    int readsThisFrame() const { return m_readsThisFrame; }
    size_t bytesThisFrame() const { return m_bytesThisFrame; }

    /// Readers in the background count their bytes here; the engine's housekeeping resets it. GL thread.
    struct LoadCounters {
        size_t mapBytes = 0;
        size_t animationBytes = 0;
    } loadCounters;

    /// The package path of a resource named in the older three-dimensional scheme; empty when it has none.
    static std::wstring Translate3DPathToQZPath(const std::wstring& path);

private:
    void OnAsyncReadFileNotify(AsyncReadTask* task);
    std::unique_ptr<AsyncReadTask> takeFinished();
    void logLoad(const std::wstring& path, bool success, bool async);

    std::unique_ptr<Mounts> m_mounts;
    std::unique_ptr<FileLoadLog> m_log;
    mutable std::mutex m_mutex; ///< Guards the two collections.
    std::unordered_map<AsyncReadTask*, std::unique_ptr<AsyncReadTask>> m_pending;
    std::deque<std::unique_ptr<AsyncReadTask>> m_finished;
    int m_readsThisFrame = 0;
    size_t m_bytesThisFrame = 0;
    Executor m_executor; ///< Last, so that its thread ends before anything it uses.
};

} // namespace Lorivane
