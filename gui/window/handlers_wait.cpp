/*
 * Queues handlers while a HandlersWait lives; the outermost one runs them in order of arrival as
 * it is destroyed.
 */
#include "gui/window/handlers_wait.h"

#include "gui/system/errors.h"

#include <utility>
#include <vector>

namespace gui {
namespace {

std::vector<std::function<void()>> waiting;
bool mustWait = false;
int living = 0;

} // namespace

HandlersWait::HandlersWait() : m_isOutermost(!std::exchange(mustWait, true))
{
    ++living;
}

HandlersWait::~HandlersWait()
{
    if (m_isOutermost) {
        mustWait = false;
        // The queue is taken out first, as a handler may open a HandlersWait and add to it.
        for (const auto& handler : std::exchange(waiting, {}))
            survive(handler);
    }
    --living;
}

bool HandlersWait::now()
{
    return mustWait;
}

void HandlersWait::add(std::function<void()> handler)
{
    waiting.push_back(std::move(handler));
}

bool HandlersWait::isLibraryBusy()
{
    return living > 0;
}

} // namespace gui
