/*
 * Reads package files, either directly in the caller's thread or as tasks on a worker. A task
 * waits in m_pending while the worker has it, then moves to m_finished, from where OnUpdate()
 * hands it back on the GL thread. Ownership moves with it under m_mutex, while the task's own
 * callbacks run outside the lock. Init() has to come first, since it mounts the files and starts
 * the worker.
 */
#include "engine/io/file_io_manager.h"

#include "base/log.h"
#include "base/survive.h"
#include "base/wide_string.h"
#include "engine/base/milliseconds.h"
#include "engine/io/file_load_log.h"
#include "engine/io/mounts.h"
#include "engine/io/pobject.h"
#include "engine/io/resource_file.h"

namespace Lorivane {

FileIOManager::AsyncReadTask::AsyncReadTask(std::wstring path, int priority)
    : CallbackTask(priority >= 0 && priority < Executor::kPriorityCount ? priority : 0), path(std::move(path))
{
}

void FileIOManager::AsyncReadTask::Execute()
{
    m_manager->GetFileImage(path, buffer);
}

void FileIOManager::AsyncReadTask::Callback()
{
    m_manager->OnAsyncReadFileNotify(this);
}

// Both are defined here because the members' unique_ptr needs the complete Mounts and FileLoadLog,
// which the header only declares.
FileIOManager::FileIOManager() = default;
FileIOManager::~FileIOManager() = default;

bool FileIOManager::Init()
{
    if (m_mounts)
        return false;
    auto mounts = std::make_unique<Mounts>();
    if (!mounts->mount())
        return false;
    // Kept only after success, so a failed Init() can be tried again.
    m_mounts = std::move(mounts);
    m_log = std::make_unique<FileLoadLog>();
    // Started after the mounts and the log, which its tasks use.
    m_executor.Init();
    base::log(base::LogPriority::Debug, "main", "fileio init succ.\n");
    return true;
}

void FileIOManager::Destroy()
{
    m_executor.Destroy();
}

bool FileIOManager::GetFileImage(const std::wstring& path, XBuffer& out)
{
    std::optional<XBuffer> content = readResource(path);
    // An empty file is logged as read, although the answer is false.
    logLoad(path, content.has_value(), false);
    if (!content || content->empty())
        return false;
    out = std::move(*content);
    return true;
}

bool FileIOManager::LoadPObject(const std::wstring& path, PObject& object)
{
    XBuffer content;
    return GetFileImage(path, content) && object.LoadFromMem(content);
}

bool FileIOManager::AsyncReadFile(std::unique_ptr<AsyncReadTask> task)
{
    if (!task)
        return false;
    task->m_manager = this;

    // The lock keeps a quick worker from handing the task back before it is on the list.
    std::lock_guard lock(m_mutex);
    AsyncReadTask* key = task.get();
    const auto pending = m_pending.emplace(key, std::move(task)).first; // first: nobody else would own it
    if (m_executor.AddTask(key))
        return true;
    // Erasing the entry deletes the refused task.
    m_pending.erase(pending);
    return false;
}

void FileIOManager::OnAsyncReadFileNotify(AsyncReadTask* task)
{
    std::unique_lock lock(m_mutex);
    std::unique_ptr<AsyncReadTask> owned = std::move(m_pending.extract(task).mapped());
    if (!task->discarded) {
        m_finished.push_back(std::move(owned));
        return;
    }
    // OnDiscard() may submit another read, which would lock the same mutex again.
    lock.unlock();
    task->OnDiscard();
}

void FileIOManager::OnUpdate()
{
    constexpr int kMostReadsPerFrame = 4;

    m_readsThisFrame = 0;
    m_bytesThisFrame = 0;
    const int start = GetMilliSeconds();
    // The limit in milliseconds grows with the backlog: 35 waiting reads give 4.
    const int timeLimit = static_cast<int>(finishedReadCount() / 10 + 1);
    while (const std::unique_ptr<AsyncReadTask> task = takeFinished()) {
        ++m_readsThisFrame;
        m_bytesThisFrame += task->buffer.size();
        // The task may have been cancelled after the worker finished it.
        if (task->discarded) {
            task->OnDiscard();
        } else {
            logLoad(task->path, !task->buffer.empty(), true);
            base::survive([&] { task->OnReady(); }, base::classOf(task.get()));
        }
        // Tested after the work, so at least one waiting read is handed back however slow it is.
        if (m_readsThisFrame == kMostReadsPerFrame || elapsedBetween(start, GetMilliSeconds()) > timeLimit)
            break;
    }
}

size_t FileIOManager::finishedReadCount() const
{
    std::lock_guard lock(m_mutex);
    return m_finished.size();
}

std::unique_ptr<FileIOManager::AsyncReadTask> FileIOManager::takeFinished()
{
    std::lock_guard lock(m_mutex);
    if (m_finished.empty())
        return nullptr;
    std::unique_ptr<AsyncReadTask> task = std::move(m_finished.front());
    m_finished.pop_front();
    return task;
}

void FileIOManager::logLoad(const std::wstring& path, bool success, bool async)
{
    if (m_log)
        m_log->write(path, success, async);
}

std::wstring FileIOManager::Translate3DPathToQZPath(const std::wstring& path)
{
    constexpr std::pair<std::wstring_view, const wchar_t*> kFolderByStart[] = {
        {L"3", L"/"}, {L"m", L"/"}, {L"e", L"/3d/"}, {L"sh", L"/config/"}, {L"so", L"/"}};

    // Only the comparison is in lower case; the path keeps its own: "E\tree" becomes "/3d/E/tree".
    // An "s" must be followed by "h" or "o" to match.
    const std::wstring start = base::lowerAscii(path.substr(0, 2));
    for (const auto& [letters, folder] : kFolderByStart) {
        if (start.starts_with(letters)) {
            std::wstring translated = folder + path;
            std::ranges::replace(translated, L'\\', L'/');
            return translated;
        }
    }
    return {};
}

} // namespace Lorivane
