#pragma once

#include "ui/framework/tabs.h"

/// Base of a dialog `Page` that exists at most once and is a tab of the single `Strip`:
///
///     class CPetReturnDlg : public TabPage<CPetReturnDlg, CPetLabelDlg> {
///         CPetReturnDlg() : TabPage("PetReturn.layout") {}
///
/// The strip closes its pages without their `OnClose`: a page cleans up in its destructor.
template <class Page, class Strip>
class TabPage : public CSingletonDialog<Page, CDialogWithLabel> {
public:
    using CSingletonDialog<Page, CDialogWithLabel>::CSingletonDialog;

    void ShowLabel() { Strip::GetSingletonDialogAndShowIt(); }

    bool CloseLabel() override
    {
        const bool hasStrip = Strip::GetSingleton() != nullptr;
        Strip::OnExit();
        return hasStrip;
    }
};
