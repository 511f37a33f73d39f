#include "tests/game/npc_services/at_npc.h"

namespace test {
namespace {

TEST_F(AtNpc, TheHealerOpensTheCatalogueAndTheGuide)
{
    enterWorld();
    visit(sample::kHealer);
    choose("Which pets are there?");
    EXPECT_EQ(textOf("PetFieldGuide/Left/Page8"), "Fox");

    evaluate("CPetIllustration:OnExit()");
    visit(sample::kHealer);
    choose("How do I keep a pet?");
    EXPECT_TRUE(shows("PetGuide/Back/Page1"));
}

} // namespace
} // namespace test
