/*
 * Runs CEGUI's animations for scripts in such a way that an event of an instance may destroy the
 * instance, its animation or its window. Destroying takes an object out of the manager's private
 * lists and parks it in retired, and playAnimations empties that before it steps the instances of
 * the next frame. The map lives has an entry for what scripts have met, and erasing it tells them
 * that the object is gone. Instances without a target point to nowhere, which ends the work on
 * their affectors.
 */
#include "gui/script/animations.h"

#include "gui/script/methods.h"
#include "gui/system/system.h"
#include "gui/window/internals.h"
#include "gui/window/window_extras.h"

#include <CEGUI/Affector.h>
#include <CEGUI/Animation.h>

#include <algorithm>
#include <map>

namespace gui {

using CEGUI::Affector;
using CEGUI::Animation;
using CEGUI::AnimationManager;
using CEGUI::KeyFrame;
using Instance = CEGUI::AnimationInstance;

// These specializations must stand before the first use of on<> with their classes, since the
// language forbids specializing a template after it has been instantiated.
template <>
inline constexpr const char* script::kClassName<AnimationManager> = "CEGUI::AnimationManager";
template <>
inline constexpr const char* script::kClassName<CEGUI::System> = "CEGUI::System";
template <>
inline constexpr const char* script::kClassName<Animation> = "CEGUI::Animation";
template <>
inline constexpr const char* script::kClassName<Affector> = "CEGUI::Affector";
template <>
inline constexpr const char* script::kClassName<KeyFrame> = "CEGUI::KeyFrame";
template <>
inline constexpr const char* script::kClassName<Instance> = "CEGUI::AnimationInstance";

namespace {

using script::on;

// An animation that ends closes its dialog, which destroys it: so it is often at work when it has to go. The library
// would delete it at once, unless it is taken out of its private lists.
const auto [kAnimations, kInstances, kTarget, kReceiver, kSender, kConnections, kRunning, kBackwards] =
    privateMembers(internals::OfAnimations{});

AnimationManager& manager()
{
    return AnimationManager::getSingleton();
}

/// What scripts have ended since the last frame.
struct {
    // They stay connected until clear(), so an event may still reach its instance in the meantime.
    // That is one reason why the instance has to wait here too.
    std::vector<CEGUI::Event::Connection> connections;
    std::vector<std::unique_ptr<Instance>> instances;
    std::vector<std::unique_ptr<Animation>> animations;

    void clear()
    {
        // The list is emptied before the loop, so whatever a disconnection adds to it cannot
        // disturb the iteration. Connections go first, as they lead to the instances below.
        for (auto& connection : std::exchange(connections, {}))
            connection->disconnect();
        instances.clear(); // each looks at its animation once more
        animations.clear();
    }
} retired;

/// Of all that scripts know.
std::map<const void*, base::Life> lives;

/// The target of an instance that has none. The library would ask a null pointer for its properties.
CEGUI::PropertySet nowhere;

template <class T>
::script::Identity identify(const void* object)
{
    ::script::Identity identity = ::script::identityOf(static_cast<const T*>(object));
    // The first look at an object creates its entry. Entries are keyed by address, so each must be
    // erased with its object, or a new object at that address would take over the old life.
    identity.life = lives[object].token();
    return identity;
}

/// An event that this instance listens to may be calling it.
void stopListening(Instance& instance)
{
    // The instance is left with an empty list and the connections live on in retired, so nothing
    // is cut off in the middle of a call.
    std::ranges::move(std::exchange(instance.*kConnections, {}), std::back_inserter(retired.connections));
}

void leaveSender(Instance& instance)
{
    stopListening(instance);
    // Written straight into the member, because setEventSender would unsubscribe from the old
    // sender at once.
    instance.*kSender = nullptr;
}

void destroyInstance(AnimationManager& manager, Instance& instance)
{
    // Once it is out of the manager's map, the library no longer deletes it and stepAll no longer
    // finds it.
    std::erase_if(manager.*kInstances, [&](const auto& entry) { return entry.second == &instance; });
    lives.erase(&instance);
    leaveSender(instance);
    // A step of this instance may still be under way further up the stack. Without a receiver
    // tell() fires nothing more, and with nowhere as target the loop over the affectors ends.
    instance.*kReceiver = nullptr;
    instance.*kTarget = &nowhere;
    instance.*kRunning = false;
    // From here retired owns it, which is right only because the manager has already let go of it.
    retired.instances.emplace_back(&instance);
}

void destroyInstancesOf(AnimationManager& manager, Animation& animation)
{
    const auto& all = manager.*kInstances;
    // Looked up anew each time, because destroyInstance erases the entry that the iterator stands
    // on.
    for (auto entry = all.find(&animation); entry != all.end(); entry = all.find(&animation))
        destroyInstance(manager, *entry->second);
}

void forgetKeyFrames(const Affector& affector)
{
    // Erasing a key frame that scripts never met does nothing, so all of them can be tried.
    for (size_t index = 0; index < affector.getNumKeyFrames(); ++index)
        lives.erase(affector.getKeyFrameAtIdx(index));
}

void destroyAnimation(AnimationManager& manager, Animation& animation)
{
    // The instances go first, since they refer to the animation.
    destroyInstancesOf(manager, animation);
    for (size_t index = 0; index < animation.getNumAffectors(); ++index) {
        // Affectors and key frames are deleted together with their animation, so the scripts' hold
        // on them has to end here as well.
        forgetKeyFrames(*animation.getAffectorAtIdx(index));
        lives.erase(animation.getAffectorAtIdx(index));
    }
    lives.erase(&animation);
    (manager.*kAnimations).erase(animation.getName());
    // Kept until the next frame, because step() may be holding a reference to it while its event
    // destroys it.
    retired.animations.emplace_back(&animation);
}

void tell(Instance& instance, const String& event)
{
    CEGUI::AnimationEventArgs args(&instance);
    // The receiver is null after destroyInstance or after its window has gone. A handler may do
    // either, so callers go on only with what retired keeps alive.
    if (CEGUI::EventSet* receiver = instance.getEventReceiver())
        receiver->fireEvent(event, args, Instance::EventNamespace);
}

/// Where an instance that turns round or begins again comes to, after telling of each time.
float afterLaps(Instance& instance, float position, float duration, bool bounces)
{
    constexpr int kMostLaps = 100; // in a frame
    for (int lap = 0; position > duration || position < 0; ++lap) {
        // A duration of 0 would never bring the position into range, so it ends at 0 without an
        // event. The limit on laps does the same for a very long step.
        if (lap == kMostLaps || !(duration > 0))
            return 0;
        if (bounces) {
            // The position is mirrored at the end it has passed. With a duration of 2, 2.5 becomes
            // 1.5 and runs backwards, and -0.5 becomes 0.5 and runs forwards.
            instance.*kBackwards = position > duration;
            position = (position > duration ? 2 * duration : 0) - position;
        } else {
            // With a duration of 2, a position of 5 becomes 3 and then 1, which tells of two laps.
            position -= duration;
        }
        tell(instance, Instance::EventAnimationLooped);
    }
    return position;
}

/// In place of the library's, which goes on when an event has destroyed its target, and never ends without a duration.
void step(Instance& instance, float seconds)
{
    if (!instance.isRunning())
        return;
    if (seconds < 0)
        throw CEGUI::InvalidRequestException("an animation cannot be played backwards");
    const Animation& animation = *instance.getDefinition();
    const float duration = animation.getDuration();
    // An instance marked to skip a step stands still for this one; the mark is cleared right
    // after.
    const float way = instance.getSkipNextStep() ? 0 : seconds * instance.getSpeed();
    instance.setSkipNextStep(false);
    float position = instance.getPosition() + (instance.*kBackwards ? -way : way);
    if (animation.getReplayMode() != Animation::RM_Once) {
        position = afterLaps(instance, position, duration, animation.getReplayMode() == Animation::RM_Bounce);
    } else if (position >= duration) {
        // The library refuses a position beyond the duration, so 2.3 of 2 becomes 2.
        position = duration;
        instance.stop();
        tell(instance, Instance::EventAnimationEnded);
    }
    instance.setPosition(position);
    const auto hasTarget = [&] { return instance.getTarget() && instance.getTarget() != &nowhere; };
    // The target is asked for again before each affector, because setting a property can fire an
    // event that destroys the window.
    for (size_t index = 0; index < animation.getNumAffectors() && hasTarget(); ++index)
        animation.getAffectorAtIdx(index)->apply(&instance);
}

// What takes the place of the library's methods.

void stepAll(AnimationManager& manager, float seconds)
{
    // By index, since an event may destroy any of them.
    for (size_t index = 0; index < manager.getNumAnimationInstances(); ++index) {
        // The reference outlasts a handler that destroys the instance, since retired keeps it
        // until it is next cleared.
        Instance& instance = *manager.getAnimationInstanceAtIdx(index);
        if (!survive([&] { step(instance, seconds); }))
            instance.*kRunning = false; // it would fail in every frame
    }
}

bool injectTimePulse(CEGUI::System&, float seconds)
{
    // A pulse sent by a script takes the same path as a frame, so it gets the same protection from
    // events that destroy things.
    stepAll(manager(), seconds);
    return true;
}

Instance* instantiate(AnimationManager& manager, Animation& animation)
{
    Instance* instance = manager.instantiateAnimation(&animation);
    // The library starts an instance without a target, which would be the null pointer that
    // nowhere is there to avoid.
    instance->*kTarget = &nowhere;
    return instance;
}

Instance* instantiateNamed(AnimationManager& manager, const String& name)
{
    // getAnimation throws for an unknown name, so there is something to dereference.
    return instantiate(manager, *manager.getAnimation(name));
}

void destroyNamed(AnimationManager& manager, const String& name)
{
    destroyAnimation(manager, *manager.getAnimation(name));
}

void setSender(Instance& instance, CEGUI::EventSet* sender)
{
    // With the old sender already forgotten, the library finds nothing to disconnect at once. It
    // then subscribes to the new one as usual.
    leaveSender(instance);
    instance.setEventSender(sender);
}

void setTargetWindow(Instance& instance, Window& window)
{
    // The library makes the window sender and receiver as well as target, so the old sender has to
    // be left here too.
    leaveSender(instance);
    instance.setTargetWindow(&window);
}

void autoUnsubscribe(Animation&, Instance& instance)
{
    // The connections lie with the instance, so the animation isn't needed.
    stopListening(instance);
}

void destroyAffector(Animation& animation, Affector& affector)
{
    // Checked before any life is erased, or the affector of another animation would seem gone to
    // scripts while it still exists.
    if (affector.getParent() != &animation)
        throw CEGUI::InvalidRequestException("it is no affector of this animation");
    // Must precede the destruction, as the key frames are found through the affector.
    forgetKeyFrames(affector);
    lives.erase(&affector);
    animation.destroyAffector(&affector);
}

void destroyKeyFrame(Affector& affector, KeyFrame& frame)
{
    // As with affectors, the parent is checked before the life ends.
    if (frame.getParent() != &affector)
        throw CEGUI::InvalidRequestException("it is no key frame of this affector");
    lives.erase(&frame);
    affector.destroyKeyFrame(&frame);
}

/// The second argument is an animation or its name.
template <auto OfObject, auto OfName>
int onAnimation(lua_State* state)
{
    // lua_isstring also accepts a number, which is then looked up as a name.
    return lua_isstring(state, 2) ? on<AnimationManager, OfName>(state) : on<AnimationManager, OfObject>(state);
}

constexpr luaL_Reg kManagerMethods[] = {
    {"instantiateAnimation", onAnimation<instantiate, instantiateNamed>},
    {"destroyAnimation", onAnimation<destroyAnimation, destroyNamed>},
    {"destroyAnimationInstance", on<AnimationManager, destroyInstance>},
    {"destroyAllInstancesOfAnimation", on<AnimationManager, destroyInstancesOf>},
    {"autoStepInstances", on<AnimationManager, stepAll>},
};
constexpr luaL_Reg kAnimationMethods[] = {
    {"autoUnsubscribe", on<Animation, autoUnsubscribe>},
    {"destroyAffector", on<Animation, destroyAffector>},
};
constexpr luaL_Reg kAffectorMethods[] = {{"destroyKeyFrame", on<Affector, destroyKeyFrame>}};
constexpr luaL_Reg kInstanceMethods[] = {
    {"setEventSender", on<Instance, setSender>},
    {"setTargetWindow", on<Instance, setTargetWindow>},
    {"step", on<Instance, step>},
};
constexpr luaL_Reg kClockMethods[] = {{"injectTimePulse", on<CEGUI::System, injectTimePulse>}};

template <class T>
constexpr ::script::Family kFamily{.identify = identify<T>};

template <class T>
void install(lua_State* state, std::span<const luaL_Reg> methods)
{
    ::script::setFamily(state, script::kClassName<T>, kFamily<T>);
    script::addMethods(state, script::kClassName<T>, methods);
}

} // namespace

void installAnimations(lua_State* state)
{
    install<Animation>(state, kAnimationMethods);
    install<Affector>(state, kAffectorMethods);
    // Key frames get no methods here, but they need the family for scripts to learn when one is
    // gone.
    install<KeyFrame>(state, {});
    install<Instance>(state, kInstanceMethods);
    script::addMethods(state, script::kClassName<AnimationManager>, kManagerMethods);
    script::addMethods(state, script::kClassName<CEGUI::System>, kClockMethods);
}

void playAnimations(float seconds)
{
    // Done at the start of a frame, when no step of the last one is still at work on these
    // objects.
    retired.clear();
    stepAll(manager(), seconds);
}

void endAnimationsOf(const Window& window)
{
    // The loop only changes members of the instances and never the map, so its iterators stay
    // valid.
    for (const auto& [animation, instance] : manager().*kInstances) {
        if (instance->*kSender == &window)
            leaveSender(*instance);
        if (instance->*kReceiver == &window)
            instance->*kReceiver = nullptr;
        if (instance->*kTarget == &window) {
            // The instance itself remains, at rest, and a script can give it another window.
            instance->*kTarget = &nowhere;
            instance->*kRunning = false;
        }
    }
}

void endAnimations()
{
    retired.clear();
    // This ends the lives of everything still known, including what was never destroyed one by
    // one.
    lives.clear();
}

} // namespace gui
