#pragma once

#include <memory>

#include "uilib/foundation/ToolBarImages.h"
#include "uilib/ribbon/elements/BaseRibbonElement.h"

class CZavuDialog;

/// A page of the backstage view: a dialog, which is made when the page first shows.
class CZavuRibbonBackstageViewItemForm : public CZavuBaseRibbonElement {
    DECLARE_DYNCREATE(CZavuRibbonBackstageViewItemForm)

public:
    CZavuRibbonBackstageViewItemForm();
    /// `formClass`: `CZavuDialog`, or a class derived from it that can be made from its record.
    CZavuRibbonBackstageViewItemForm(UINT dialogTemplate, const CRuntimeClass* formClass);
    ~CZavuRibbonBackstageViewItemForm() override;
    void OnGone() override;

    /// A picture in the page's lower right corner. With a base colour it takes the tone of the application's colour.
    void SetWaterMark(const CZavuToolBarImages& image, COLORREF base = CLR_NONE);
    /// Of a `CZavuRibbonBackstagePageRecent`.
    void SetRecentPageFlags(DWORD flags) { dwRecentPageFlags = flags; }

    /// Null until the page shows.
    CZavuDialog* GetForm() const { return pWndForm.get(); }
    /// Null: it can't be made.
    virtual std::unique_ptr<CZavuDialog> CreateForm();
    virtual void SetWaterMarkRect(const CRect& place);
    /// Called before and after the dialog gets its place.
    virtual void OnRepositionForm(BOOL /*after*/) {}

    CSize GetRegularSize(CDC*) override { return sizeDlg; }
    /// Keys lead into its dialog by way of its command.
    BOOL IsTabStop() const override { return FALSE; }
    void OnAfterChangeRect(CDC* dc) override;
    BOOL CanBeAddedToQuickAccessToolbar() const override { return FALSE; }
    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    void OnDraw(CDC*) override {}
    void OnChangeVisualManager() override;

private:
    bool MakeForm();
    void MirrorWaterMark();
    CRect GetWaterMarkRect() const;
    CZavuToolBarImages& GetShownWaterMark();

    std::unique_ptr<CZavuDialog> pWndForm;
    UINT nDlgTemplateID = 0;
    const CRuntimeClass* pFormClass = nullptr;
    CSize sizeDlg{0, 0};  ///< as the template has it
    CSize sizeWaterMark{0, 0};
    CZavuToolBarImages imageWaterMark;
    CZavuToolBarImages imageWaterMarkColored;
    COLORREF clrWaterMarkBase = CLR_NONE;
    BOOL bIsRTL = FALSE;  ///< the picture is mirrored now
    DWORD dwRecentPageFlags = 0xFFFF;
};
