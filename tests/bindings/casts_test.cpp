/*
 * Checks that a script can cast an object to the classes it really has, not just to the one it was
 * pushed as. The fixture binds a small hierarchy, pushes each object as a plain Animal, and lets
 * Lua try the casts under `pcall`, collecting the names that succeed.
 */
#include "app/script/script_engine.h"
#include "script/binding_support.h"

#include <gtest/gtest.h>

namespace {

struct Animal : base::Life {
    // Makes the type polymorphic, so the real class can be found through an Animal pointer.
    virtual ~Animal() = default;
};
struct Winged {
    virtual ~Winged() = default;
};
struct Bird : Animal, Winged {};
struct Duck : Bird {};
struct Fish : Animal {};
// Not bound on purpose of the test: scripts see it as its nearest bound base, Fish.
struct FlyingFish : Fish, Winged {};

class Casts : public testing::Test {
protected:
    Casts()
    {
        bind<Animal, Animal>("Animal", "");
        bind<Bird, Animal>("Bird", "Animal");
        bind<Duck, Bird>("Duck", "Bird");
        bind<Fish, Animal>("Fish", "Animal");
        // Bound without a link to Bird, so no Animal is expected to reach it by a cast.
        bind<Winged, Winged>("Winged", "");
    }

    template <class T, class Base>
    void bind(const char* name, const char* base)
    {
        tolua_usertype(m_state, name);
        tolua_module(m_state, nullptr, 0);
        tolua_beginmodule(m_state, nullptr);
        tolua_cclass(m_state, name, name, base, nullptr);
        script::describeClass<T, Base>(m_state, name, name);
        tolua_endmodule(m_state);
    }

    /// The classes that scripts may cast it to.
    std::string castsOf(Animal&& animal)
    {
        // Lua gets only the address of a temporary, which lives until the caller's full expression
        // ends, after the script has run.
        script::pushPointer(m_state, &animal, "Animal");
        lua_setglobal(m_state, "animal");
        luaL_dostring(m_state, R"(
            local classes = ""
            for _, name in ipairs{"Animal", "Bird", "Duck", "Fish", "Winged"} do
                if pcall(tolua.cast, animal, name) then classes = classes .. name .. " " end
            end
            return classes)");
        return lua_tostring(m_state, -1);
    }

    std::unique_ptr<ScriptEngine> m_engine = ScriptEngine::engine();
    lua_State* m_state = m_engine->getLuaState();
};

TEST_F(Casts, ReachWhatAnObjectReallyIs)
{
    EXPECT_EQ(castsOf(Animal()), "Animal ");
    EXPECT_EQ(castsOf(Bird()), "Animal Bird ");
    EXPECT_EQ(castsOf(Duck()), "Animal Bird Duck ");
    EXPECT_EQ(castsOf(FlyingFish()), "Animal Fish ");
}

} // namespace
