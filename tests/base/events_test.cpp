/*
 * Checks broadcast events, singletons and callbacks tied to an object's life. Native listeners and
 * script handlers write to one shared log, so a single string shows the order across both. The
 * fixture is itself the script host from its constructor to its destructor, and `fire` triggers
 * the event and takes the log away, leaving it empty for the next round.
 */
#include "base/events.h"
#include "base/singleton.h"

#include <gtest/gtest.h>

#include <optional>
#include <string>
#include <utility>

namespace {

class Events : public testing::Test, public base::ScriptHandlers {
protected:
    struct Listener : base::Life {
        Listener(std::string& log, const char* name) : log(log), name(name) {}

        void onChange()
        {
            log += name + " ";
            // Moved out before it runs, so the action happens in one round only.
            if (const auto action = std::exchange(once, {}))
                action();
        }
        void onValue(long long value) { log += name + std::to_string(value) + " "; }
        EventObject bound() { return CBroadcastEvent::EventBind(this, &Listener::onChange); }

        std::string& log;
        std::string name;
        std::function<void()> once;
    };

    Events() { base::setScriptHandlers(this); }
    ~Events() override { base::setScriptHandlers(nullptr); }

    void callHandler(int id) override { log += "script" + std::to_string(id) + " "; }
    void callHandler(int, int value) override { log += "script(" + std::to_string(value) + ") "; }
    void releaseHandler(int id) override { log += "release" + std::to_string(id) + " "; }

    std::string fire()
    {
        event->Bingo();
        return std::exchange(log, {});
    }

    std::string log;
    std::unique_ptr<CBroadcastEvent> event = std::make_unique<CBroadcastEvent>();
    Listener a{log, "a"}, b{log, "b"}, c{log, "c"};
};

TEST_F(Events, CallSubscribersOnceAndThenScripts)
{
    event->InsertScriptFunctor(7);
    event->InsertScriptFunctor(7);
    for (Listener* listener : {&b, &a, &b})
        *event += listener->bound();
    // Subscribing b twice calls it once, in its first place; functor 7 inserted twice runs twice,
    // and after the subscribers although it came first.
    EXPECT_EQ(fire(), "b a script7 script7 ");
    // Takes away one of the two registrations of 7, so one release is logged and one call remains.
    event->RemoveScriptFunctor(7);
    *event -= b.bound();
    EXPECT_EQ(fire(), "release7 a script7 ");
}

TEST_F(Events, BearChangesWhileTheyFire)
{
    *event += a.bound();
    *event += b.bound();
    a.once = [&] {
        *event -= a.bound();
        *event -= b.bound();
        *event += c.bound();
    };
    // b is removed before its turn and skipped; c joins during the round and waits for the next.
    EXPECT_EQ(fire(), "a ");
    EXPECT_EQ(fire(), "c ");
}

TEST_F(Events, ReachThoseBehindASubscriberThatFails)
{
    *event += a.bound();
    *event += b.bound();
    event->InsertScriptFunctor(7);
    a.once = [] { throw std::runtime_error("out of order"); };
    EXPECT_EQ(fire(), "a b script7 ");
}

TEST_F(Events, BearBeingDestroyedWhileTheyFire)
{
    *event += a.bound();
    *event += b.bound();
    event->InsertScriptFunctor(7);
    a.once = [&] { event.reset(); };
    // Once the event is gone neither b nor the script is called, but functor 7 is still released.
    EXPECT_EQ(fire(), "a release7 ");
}

TEST_F(Events, ForgetOwnersThatAreGone)
{
    std::optional<Listener> passing(std::in_place, log, "old");
    *event += passing->bound();
    event->subscribe(*passing, [&] { log += "lambda "; });
    EXPECT_EQ(fire(), "old lambda ");
    passing.emplace(log, "new"); // at the same address
    // If owners were told apart by address alone, the new listener would answer to the old one's
    // subscriptions here.
    EXPECT_EQ(fire(), "");
    *event += passing->bound();
    EXPECT_EQ(fire(), "new ");
}

TEST_F(Events, PassTheValueToEachObjectAndItsLowHalfToScripts)
{
    CEvent<long long> changed;
    changed += {&a, &Listener::onValue};
    changed += {&b, &Listener::onValue};
    changed.InsertScriptFunctor(7);
    // This is 2^32 + 5: the objects get 4294967301 whole, the script gets the low 32 bits, 5.
    changed(0x100000005);
    EXPECT_EQ(log, "a4294967301 b4294967301 script(5) ");
}

TEST_F(Events, HandlersOfAnEarlierScriptHostAreVoid)
{
    event->InsertScriptFunctor(7);
    // Setting the same host again counts as a new one, so functor 7 is neither called nor
    // released.
    base::setScriptHandlers(this);
    EXPECT_EQ(fire(), "");
    event.reset();
    EXPECT_EQ(log, "");
}

TEST(Singleton, ExistsFromItsConstructorToItsRemoval)
{
    struct Manager : CSingleton<Manager> {
        // Evaluated during construction, so the instance must be known before its constructor
        // ends.
        bool foundItself = GetInstance().get() == this;
    };
    Manager* manager = Manager::NewInstance();
    EXPECT_TRUE(manager->foundItself);
    EXPECT_EQ(Manager::NewInstance(), manager);
    const auto ask = base::whileAlive(*manager, [] { return 5; });
    EXPECT_EQ(ask(), 5);
    Manager::RemoveInstance();
    EXPECT_FALSE(Manager::GetInstance());
    EXPECT_EQ(ask(), 0);
}

TEST(Maybe, WhoGoesOnWithoutItEndsThere)
{
    struct Manager : CSingleton<Manager> {
        int answer = 5;
    };
    bool wentOn = false;
    const base::Life owner;
    const auto ask = base::whileAlive(owner, [&] {
        // Without an instance this access ends the callback, and `whileAlive` returns 0 in its
        // place.
        const int answer = Manager::GetInstance()->answer;
        wentOn = true;
        return answer;
    });
    EXPECT_EQ(ask(), 0);
    EXPECT_FALSE(wentOn);
    Manager::NewInstance();
    EXPECT_EQ(ask(), 5);
    Manager::RemoveInstance();
    EXPECT_THROW(*Manager::GetInstance(), base::Missing);
}

} // namespace
