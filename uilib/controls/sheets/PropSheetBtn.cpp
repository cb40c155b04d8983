/*
 * Paints a wizard's Back button from images that the property sheet holds, and gives it a name for
 * accessibility. Painting goes through a memory buffer into DoDrawItem, which picks the image by
 * the button's state.
 */
#include "uilib/controls/sheets/PropSheetBtn.h"

#include "uilib/controls/sheets/PropertySheet.h"
#include "uilib/controls/sheets/res/resource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/MemDC.h"

BEGIN_MESSAGE_MAP(CZavuPropSheetBtn, CZavuButton)
ON_WM_PAINT()
ON_WM_SETFOCUS()
END_MESSAGE_MAP()

CString BackButtonName() {
    return LibraryString(IDS_ZAVU_WIZARD_BACK);
}

// The string is allocated for the caller, who has to free it.
HRESULT CZavuPropSheetBtn::get_accName(VARIANT, BSTR* name) {
    if (!name) {
        return E_INVALIDARG;
    }
    *name = ::SysAllocString(BackButtonName().GetString());
    return S_OK;
}

void CZavuPropSheetBtn::OnPaint() {
    CPaintDC dc(this);
    CZavuMemDC buffer(dc, this);
    CRect client;
    GetClientRect(&client);
    DoDrawItem(&buffer.GetDC(), client, 0);
}

void CZavuPropSheetBtn::DoDrawItem(CDC* dc, CRect rect, UINT) {
    enum Image { Disabled, Normal, Hot, Pressed };
    GlobalData().DrawParentBackground(this, dc, &rect);
    // The first match wins. A pushed button from which the mouse has slid away is not Pressed: it
    // shows Hot while it has the focus, otherwise Normal. The enumeration's values are the indexes
    // of the images.
    const Image image = !IsWindowEnabled()                      ? Disabled
                        : IsPushed() && IsHighlighted()         ? Pressed
                        : IsHighlighted() || GetFocus() == this ? Hot
                                                                : Normal;
    // Under any other parent only the background is drawn.
    if (const auto* const sheet = dynamic_cast<CZavuPropertySheet*>(GetParent())) {
        using Align = CZavuToolBarImages::Align;
        sheet->GetBackButtonImages().DrawInRect(dc, rect, image, Align::Center, Align::Center);
    }
}

void CZavuPropSheetBtn::OnSetFocus(CWnd*) {
    Default();
    // Focus changes the image to Hot.
    Invalidate();
}
