/*
 * Lays out a tab page that pairs a list of carried pets with fields for the chosen one: its level,
 * stars and rate now and next, aptitudes, score and the essence to feed. A choice in the list
 * leads to HandleSelectedPet and a click on the feed button to HandleFeedBtnClick, while changes
 * in items, pet data and pet names come in through the private notify overrides.
 */
#pragma once

#include "game/panels/pet/kit/pet_fields.h"
#include "game/panels/pet/kit/pet_icon.h"
#include "game/panels/pet/pet_label.h"
#include "game/panels/pet_services/pet_choice.h"
#include "game/role/notify.h"
#include "gui/widgets/cells/item_cell.h"
#include "ui/kit/tab_page.h"

/// The page on which a pet is fed the essence that refines its blood line.
class CPetXuemaiDlg : public TabPage<CPetXuemaiDlg, CPetLabelDlg>,
                      public CItemNumChangeNotify,
                      public CPetDataChangeNotify,
                      public CPetNameChangeNotify {
public:
    CPetXuemaiDlg() : TabPage("petblood.layout") {}
    void OnCreate() override;

    void LoadData();
    void LoadPetData(const stMainPetData& pet);

private:
    void OnItemNumChangeNotify(const ItemIDParameter& item) override;
    void OnPetDataChangeNotify(const int& key) override;
    // A new name touches the list row alone, as no other field on this page is filled here.
    void OnPetNameChangeNotify(const int& key) override { m_list.rewrite(key); }

    void HandleSelectedPet();
    void ClearPetData();
    void HandleFeedBtnClick();
    void showStars();
    void showEssence();

    // The list stores the chosen key before it calls the handler, and doesn't call it when a tap
    // leaves no row selected.
    PetChoice m_list{this, "petblood/petlist", &CPetXuemaiDlg::HandleSelectedPet};
    CPetIcon m_model{this, "petblood/effect"};
    Child<> m_boundMark{this, "petblood/icon/type"};
    Child<> m_level{this, "petblood/level"};
    Child<> m_progress{this, "petblood/left/power/num"};
    Child<> m_stars{this, "petblood/left/level/num"};
    Child<> m_rate{this, "petblood/left/up/num"};
    Child<> m_nextStars{this, "petblood/left/level1/num"};
    Child<> m_nextRate{this, "petblood/left/up1/num"};
    PetAptitudeRows m_aptitudes{this, "petblood/right/#"};
    Child<> m_score{this, "petblood/right/grade1"};
    Child<gui::ItemCell> m_essence{this, "petblood/item"};
    Child<> m_feed{this, "petblood/back/return", gui::Window::EventMouseClick, &CPetXuemaiDlg::HandleFeedBtnClick};
};
