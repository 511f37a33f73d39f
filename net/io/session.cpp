/*
 * Moves bytes between a socket and the manager through two replaceable transforms. On the network
 * thread each read is transformed, cut into pieces and offered to the manager; after enough
 * dispatched bytes, reading stops until a marker sent behind them is deleted. Sending, from any
 * thread, queues frames and asks for output, and the network thread writes them as the socket
 * takes them. The lock guards transforms, queue and close state, while parsing state belongs to
 * the network thread. An ordinary close waits for the output to drain; an error ends the session
 * without waiting.
 */
#include "net/io/session.h"

#include "net/io/engine.h"
#include "net/protocol/local_protocol.h"

#include <sys/socket.h>

namespace aio {
namespace {

constexpr size_t kReadSize = 8192;

SessionId nextSessionId()
{
    static std::atomic<SessionId> last = 0;
    return ++last;
}

bool shouldTryAgain(ssize_t result)
{
    return result < 0 && (errno == EAGAIN || errno == EINTR);
}

std::unique_ptr<GNET::Security> keyedTransform(uint32_t id, const GNET::Octets& key)
{
    auto transform = GNET::Security::Create(id);
    if (!transform)
        throw std::invalid_argument("unknown transform");
    transform->SetParameter(key);
    return transform;
}

/// Calls a function when it is deleted, whether it was processed or dropped.
class BacklogMarker final : public LocalProtocol<BacklogMarker> {
public:
    explicit BacklogMarker(std::function<void()> reached) : m_reached(std::move(reached)) {}
    ~BacklogMarker() override { m_reached(); }
    void Process(Manager*, SessionId) override {}

private:
    std::function<void()> m_reached;
};

} // namespace

Manager::Session::Session(GNET::Descriptor socket, std::shared_ptr<Manager> manager)
    : PollIO(std::move(socket)), m_id(nextSessionId()), m_manager(std::move(manager))
{
}

std::string Manager::Session::getCloseInfo() const
{
    const std::scoped_lock lock(m_mutex);
    return m_closeText;
}

bool Manager::Session::Send(GNET::Octets bytes, bool urgent)
{
    const std::scoped_lock lock(m_mutex);
    if (bytes.empty() || m_closing)
        return false;
    // Output is watched only while there is some. Asking under the lock keeps this from crossing
    // with the ForbidSend in sendWaiting.
    if (!hasOutput())
        PermitSend();
    m_queue.insert(urgent ? m_queue.begin() : m_queue.end(), std::move(bytes));
    if (m_sendMode == SendMode::InOrder)
        outputAllQueued();
    return true;
}

void Manager::Session::SetSendMode(SendMode mode)
{
    const std::scoped_lock lock(m_mutex);
    m_sendMode = mode;
    if (mode == SendMode::InOrder)
        outputAllQueued();
}

void Manager::Session::outputFirstQueued()
{
    // First, since what has been transformed can't be transformed again. Compressed, it may be a little longer.
    m_output.reserve(m_output.size() + 2 * m_queue.front().size() + kReadSize);
    m_outputTransform->Update(m_queue.front());
    m_output.append(m_queue.front().view());
    m_queue.pop_front();
}

void Manager::Session::outputAllQueued()
{
    while (!m_queue.empty())
        outputFirstQueued();
}

void Manager::Session::Close(std::string text)
{
    const std::scoped_lock lock(m_mutex);
    m_closing = true;
    m_closeText = std::move(text);
    if (!hasOutput())
        PollIO::Close();
}

void Manager::Session::closeAtOnce(std::string text)
{
    m_ended = true;
    m_frames = {};
    // Takes the lock, which callers must not hold, and leaves the descriptor open while output is
    // pending; the call after it doesn't wait.
    Close(std::move(text));
    PollIO::Close();
}

void Manager::Session::SetISecurity(uint32_t id, const GNET::Octets& key)
{
    auto transform = keyedTransform(id, key);
    const std::scoped_lock lock(m_mutex);
    m_inputTransform = std::move(transform);
    m_inputTransformIsNew = true;
}

void Manager::Session::SetOSecurity(uint32_t id, const GNET::Octets& key)
{
    auto transform = keyedTransform(id, key);
    const std::scoped_lock lock(m_mutex);
    outputAllQueued(); // a change of keys must not overtake what was sent before it
    m_outputTransform = std::move(transform);
}

void Manager::Session::PollIn()
{
    runOrClose(&Session::receive);
}

void Manager::Session::PollOut()
{
    runOrClose(&Session::sendWaiting);
}

void Manager::Session::receive()
{
    if (isBacklogFull()) // input isn't watched then, so this is a reset
        return closeAtOnce("recv error");
    const ssize_t count = recv(m_descriptor.get(), m_received.resize(kReadSize).begin(), kReadSize, 0);
    if (shouldTryAgain(count))
        return;
    if (count <= 0)
        return closeAtOnce("recv error");
    m_received.resize(count);
    OnRecv();
}

void Manager::Session::runOrClose(void (Session::*step)())
{
    try {
        (this->*step)();
    } catch (const std::exception& error) {
        closeAtOnce(error.what());
    }
}

void Manager::Session::OnRecv()
{
    std::unique_lock lock(m_mutex);
    m_inputTransform->Update(m_received);
    m_inputIsBroken = m_inputTransform->IsBroken();
    // The flag is taken only when no part of an earlier frame is left, and otherwise stays set for
    // a later read.
    const bool secured = m_frames.empty() && std::exchange(m_inputTransformIsNew, false);
    lock.unlock();

    if (secured)
        m_manager->OnInputSecured(m_id);
    m_unparsed = m_received.view();
    parseReceived();
}

/// Piece by piece, since one read may decompress to millions of frames.
void Manager::Session::parseReceived()
{
    while (!m_unparsed.empty() && !isBacklogFull()) {
        const base::ByteView piece = m_unparsed.first(std::min(m_unparsed.size(), kReadSize));
        m_unparsed = m_unparsed.subspan(piece.size());
        // What Process takes out of m_frames counts as dispatched: with 100 bytes left over, a
        // piece of 8192 makes 8292, and if 292 remain, the backlog grows by 8000.
        const size_t available = m_frames.append(piece).size();
        m_manager->Process(m_id, m_frames);
        m_backlog += available - m_frames.size();
    }
    // A full backlog goes first; a broken stream then ends the session only after resume has
    // parsed the rest.
    if (isBacklogFull())
        pause();
    else if (m_inputIsBroken)
        closeAtOnce("decompress error");
}

void Manager::Session::pause()
{
    ForbidRecv();
    // The marker may be deleted on another thread, or after the session. Hence the weak pointer,
    // and the detour over the engine instead of touching m_backlog here.
    const auto postResume = [self = weak_from_this()] {
        if (const auto session = std::static_pointer_cast<Session>(self.lock()))
            Engine::getInstance().post([session] { session->resume(); });
    };
    m_manager->Dispatch(m_id, std::make_unique<BacklogMarker>(postResume));
}

void Manager::Session::resume()
{
    if (m_ended)
        return;
    m_backlog = 0;
    PermitRecv();
    // May fill the backlog again with the rest of the last read; pause then withdraws the
    // PermitRecv above.
    runOrClose(&Session::parseReceived);
}

void Manager::Session::sendWaiting()
{
    std::unique_lock lock(m_mutex);
    if (m_ended || !hasOutput())
        return;
    // One frame at a time, so that an urgent one can still overtake those in the queue.
    if (m_output.empty())
        outputFirstQueued();
    const base::ByteView waiting = m_output.view().subspan(m_written);
    const ssize_t count = send(m_descriptor.get(), waiting.data(), waiting.size(), MSG_NOSIGNAL);
    if (shouldTryAgain(count))
        return;
    if (count <= 0) {
        lock.unlock();
        return closeAtOnce("send error");
    }

    m_written += count;
    // Erasing only when half has left saves moving the rest after each write: of 1000 bytes, 400
    // written stay, 600 go. When all has left, m_output becomes empty, on which hasOutput relies.
    if (m_written >= m_output.size() / 2)
        m_output.erase(size_t{0}, std::exchange(m_written, 0));
    // epoll would otherwise go on reporting the writable socket at each poll.
    if (!hasOutput())
        m_closing ? PollIO::Close() : ForbidSend();
}

void Manager::Session::PollClose()
{
    m_ended = true;
    m_manager->DelSession(*this);
}

} // namespace aio
