/*
 * Checks in which order a worker thread serves its tasks and what becomes of those it doesn't run.
 * Tasks leave their marks in a shared text, and semaphores hold the worker still while a test
 * fills the queue.
 */
#include "engine/base/executor.h"

#include <gmock/gmock.h>

using Lorivane::Executor;

namespace {

/// Notes its name when it runs, then "." for its end or "!" for being dropped.
struct NotingTask : Executor::Task {
    NotingTask(std::string& notes, char name, int priority) : Task(priority), notes(notes), name(name) {}
    void Execute() override { notes += name; }
    void ExecuteEndAndDestroy() override { notes += '.'; }
    void UnexecuteAndDestroy() override { notes += '!'; }

    std::string& notes;
    char name;
};

// Keeps the worker inside a first task until goOn is fired, so that later tasks pile up in the
// queue. Waiting for busy makes sure that this task has already been taken.
struct BusyWorker : testing::Test {
    BusyWorker()
    {
        worker.Init();
        worker.AddTask([this] {
            busy.fire();
            goOn.wait();
        });
        busy.wait();
    }

    std::string notes;
    core::CSemaphore busy, goOn;
    // Declared last, so it is destroyed before the text and semaphores its tasks use.
    Executor worker;
};

TEST_F(BusyWorker, ServesHigherPrioritiesFirstAndSkipsWhatIsDiscarded)
{
    NotingTask tasks[] = {{notes, 'a', 0}, {notes, 'b', 2}, {notes, 'c', 0}, {notes, 'd', 3}};
    for (NotingTask& task : tasks)
        EXPECT_TRUE(worker.AddTask(&task));
    tasks[3].discarded = true;
    NotingTask unknownPriority(notes, 'x', 4);
    EXPECT_FALSE(worker.AddTask(&unknownPriority));

    goOn.fire();
    worker.waitUntilIdle();
    // The leading dot belongs to d: it comes first by priority and is not executed, but is still
    // ended. Then b follows, and a and c keep the order in which they were added.
    EXPECT_EQ(notes, ".b.a.c.");
}

TEST_F(BusyWorker, DropsWaitingTasksWhenItStops)
{
    NotingTask waiting(notes, 'a', 0);
    worker.AddTask(&waiting);
    // Must come before goOn is fired, or the worker could take the waiting task first.
    worker.stopRunning();
    goOn.fire();
    worker.Destroy();

    EXPECT_EQ(notes, "!");
    EXPECT_FALSE(worker.AddTask(&waiting));
}

TEST(Worker, OutlivesATaskThatThrows)
{
    Executor worker;
    worker.Init();
    bool ran = false;
    worker.AddTask([] { throw std::bad_alloc(); });
    worker.AddTask([&] { ran = true; });
    worker.waitUntilIdle();
    EXPECT_TRUE(ran);
}

TEST(Worker, StartsAgainAfterBeingAskedToStopInItsSleep)
{
    Executor worker;
    int ran = 0;
    for (int round = 0; round < 20; ++round) {
        ASSERT_TRUE(worker.Init());
        EXPECT_FALSE(worker.Init());
        worker.AddTask([&] { ++ran; });
        worker.waitUntilIdle();
        // No Destroy follows, so the next Init has to cope with a worker that was only asked to
        // stop.
        worker.stopRunning();
    }
    EXPECT_EQ(ran, 20);
}

} // namespace
