/*
 * Talks to the healer and checks that each choice leads to its own window: the catalogue on the
 * fox, the guide on its first page, and the study through a second menu.
 */
#include "tests/game/npc_services/at_npc.h"

namespace test {
namespace {

TEST_F(AtNpc, TheHealerOpensTheCatalogueTheGuideAndTheStudy)
{
    enterWorld();
    visit(sample::kHealer);
    choose("Which pets are there?");
    EXPECT_EQ(textOf("PetFieldGuide/Left/Page8"), "Fox");

    evaluate("CPetIllustration:OnExit()");
    visit(sample::kHealer);
    choose("How do I keep a pet?");
    EXPECT_TRUE(shows("PetGuide/Back/Page1"));

    evaluate("CPetGuideDlg:ToggleOpenHide()");
    server.setMute(false);
    visit(sample::kHealer);
    choose("Help me with my pets");
    choose("Teach a pet a skill");
    EXPECT_TRUE(shows("PetSkill/back/skill1"));
}

} // namespace
} // namespace test
