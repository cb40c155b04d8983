/*
 * Hosts a dialog as a backstage page and paints a picture into its corner. OnAfterChangeRect
 * drives it: an empty rectangle hides the dialog, and the first one with an area makes it through
 * MakeForm and CreateForm, then places and shows it. The dialog holds a bare pointer to the
 * picture kept here, either the plain one or its recoloured copy, so the pointer is set again when
 * the choice between them may change.
 */
#include "uilib/ribbon/backstage/RibbonBackstageViewItemForm.h"

#include <algorithm>

#include "uilib/controls/dialogs/Dialog.h"
#include "uilib/ribbon/backstage/RibbonBackstagePageRecent.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonBackstageViewItemForm, CZavuBaseRibbonElement)

namespace {

/// The look tells its colour to those that derive from it.
class ApplicationColor : public CZavuVisualManager {
public:
    // Access rules let a derived class name the member only through itself. The resulting pointer
    // still has the base's type, so it works on an instance that is no ApplicationColor.
    static COLORREF Get() { return CZavuVisualManager::GetInstance()->*(&ApplicationColor::m_clrMainButton); }
};

}  // namespace

CZavuRibbonBackstageViewItemForm::CZavuRibbonBackstageViewItemForm() = default;

CZavuRibbonBackstageViewItemForm::CZavuRibbonBackstageViewItemForm(UINT dialogTemplate, const CRuntimeClass* formClass)
    : nDlgTemplateID(dialogTemplate), pFormClass(formClass) {}

CZavuRibbonBackstageViewItemForm::~CZavuRibbonBackstageViewItemForm() {
    // Named with its class, since a virtual call in a destructor reaches no further derived
    // override anyway. OnGone may have run before; DestroyWindow on a dialog without a window does
    // nothing.
    CZavuRibbonBackstageViewItemForm::OnGone();
}

void CZavuRibbonBackstageViewItemForm::OnGone() {
    CZavuBaseRibbonElement::OnGone();
    // The window goes, but the dialog object stays in pWndForm, so GetForm() still answers it.
    if (pWndForm) {
        pWndForm->DestroyWindow();
    }
}

void CZavuRibbonBackstageViewItemForm::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuBaseRibbonElement::CopyFrom(source);
    // The source must be of this class, as the cast is unchecked. The dialog and sizeDlg are not
    // taken over: the copy makes its own dialog when it first shows and reports a size of 0 by 0
    // until then.
    const auto& form = static_cast<const CZavuRibbonBackstageViewItemForm&>(source);
    nDlgTemplateID = form.nDlgTemplateID;
    pFormClass = form.pFormClass;
    sizeWaterMark = form.sizeWaterMark;
    imageWaterMark = form.imageWaterMark;
    imageWaterMarkColored = form.imageWaterMarkColored;
    clrWaterMarkBase = form.clrWaterMarkBase;
    bIsRTL = form.bIsRTL;
    dwRecentPageFlags = form.dwRecentPageFlags;
}

// ---- the dialog ----

std::unique_ptr<CZavuDialog> CZavuRibbonBackstageViewItemForm::CreateForm() {
    std::unique_ptr<CZavuDialog> form;
    // Other classes are made from their record. An object that is no CZavuDialog is still owned by
    // `object` and is freed with it; release() comes after the check.
    if (pFormClass == RUNTIME_CLASS(CZavuDialog)) {
        form = std::make_unique<CZavuDialog>();
    } else if (std::unique_ptr<CObject> object(pFormClass ? pFormClass->CreateObject() : nullptr);
               dynamic_cast<CZavuDialog*>(object.get())) {
        form.reset(static_cast<CZavuDialog*>(object.release()));
    }
    if (!form) {
        return nullptr;
    }
    // The flags have to be there before Create, which runs OnInitDialog.
    if (auto* const recent = dynamic_cast<CZavuRibbonBackstagePageRecent*>(form.get())) {
        recent->SetFlags(dwRecentPageFlags);
    }
    if (!form->Create(MAKEINTRESOURCE(nDlgTemplateID), GetParentWnd())) {
        return nullptr;
    }
    form->EnableVisualManagerStyle(TRUE);
    form->m_Impl.EnableBackstageMode();
    // Points at a member of this element, so the dialog must not paint after the element is gone;
    // the destructor destroys its window first.
    form->m_Impl.m_pPicture = &GetShownWaterMark();
    CRect window;
    form->GetWindowRect(&window);
    // Measured before OnAfterChangeRect stretches the dialog over the page, so GetRegularSize
    // answers what the template asked for.
    sizeDlg = window.Size();
    return form;
}

// True means that the dialog was made by this very call. False covers both one that was there
// already and a failure, so the caller also looks at pWndForm.
bool CZavuRibbonBackstageViewItemForm::MakeForm() {
    if (pWndForm) {
        return false;
    }
    pWndForm = CreateForm();
    if (!pWndForm) {
        return false;
    }
    OnRepositionForm(FALSE);
    MirrorWaterMark();
    return true;
}

void CZavuRibbonBackstageViewItemForm::OnAfterChangeRect(CDC* dc) {
    OnRepositionForm(FALSE);
    CZavuBaseRibbonElement::OnAfterChangeRect(dc);
    // This is how the panel hides a page, with a null dc. The dialog is kept, along with what the
    // user entered.
    if (rect.IsRectEmpty()) {
        if (pWndForm) {
            pWndForm->ShowWindow(SW_HIDE);
        }
        return;
    }
    const CZavuWeakPtr<CZavuBaseRibbonElement> self(this);
    const bool isNew = MakeForm();
    // Making a dialog runs its own code, which may remove this element.
    if (!self || !pWndForm) {
        return;
    }
    SetWaterMarkRect(GetWaterMarkRect());
    pWndForm->SetWindowPos(nullptr, rect.left, rect.top, rect.Width(), rect.Height() + 1,
                           SWP_NOZORDER | SWP_NOACTIVATE);
    if (!pWndForm->IsWindowVisible()) {
        pWndForm->ShowWindow(SW_SHOWNOACTIVATE);
    }
    OnRepositionForm(TRUE);
    const CZavuRibbonPanel* const panel = isNew ? GetParentPanel() : nullptr;
    if (panel && panel->pParentMenuBar && panel->pParentMenuBar->m_hWnd) {
        // Only now is the page's size known to the scroll bars.
        CRect client;
        panel->pParentMenuBar->GetClientRect(&client);
        // Posted, so the menu bar lays itself out after the present layout has ended. A client
        // rectangle starts at 0, 0, so right and bottom are its width and height.
        panel->pParentMenuBar->PostMessage(WM_SIZE, SIZE_RESTORED, MAKELPARAM(client.right, client.bottom));
    }
    pWndForm->RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
}

// ---- the picture on its ground ----

void CZavuRibbonBackstageViewItemForm::SetWaterMark(const CZavuToolBarImages& image, COLORREF base) {
    imageWaterMark = image;
    sizeWaterMark = image.GetImageSize();
    clrWaterMarkBase = base;
    // A new picture comes unmirrored; MirrorWaterMark turns it when the dialog is made under a
    // right-to-left parent.
    bIsRTL = FALSE;
    OnChangeVisualManager();
}

CZavuToolBarImages& CZavuRibbonBackstageViewItemForm::GetShownWaterMark() {
    return imageWaterMarkColored.IsValid() ? imageWaterMarkColored : imageWaterMark;
}

void CZavuRibbonBackstageViewItemForm::MirrorWaterMark() {
    const CWnd* const parent = GetParentWnd();
    const BOOL isRTL = parent && (parent->GetExStyle() & WS_EX_LAYOUTRTL) != 0;
    // Mirror flips whatever is there, so bIsRTL records the present state and keeps a second call
    // from flipping the picture back.
    if (imageWaterMark.IsValid() && isRTL != bIsRTL) {
        bIsRTL = isRTL;
        imageWaterMark.Mirror();
        OnChangeVisualManager();
    }
}

void CZavuRibbonBackstageViewItemForm::OnChangeVisualManager() {
    if (clrWaterMarkBase == CLR_NONE || !imageWaterMark.IsValid()) {
        return;
    }
    // Made anew from the plain picture, since Recolor starts from the base colour, which an
    // already toned copy no longer has. Without a tone the copy stays empty and the plain picture
    // shows.
    imageWaterMarkColored.Clear();
    if (const COLORREF tone = ApplicationColor::Get(); tone != CLR_NONE) {
        imageWaterMarkColored = imageWaterMark;
        imageWaterMarkColored.Recolor(clrWaterMarkBase, tone, TRUE);
    }
    if (pWndForm) {
        pWndForm->m_Impl.m_pPicture = &GetShownWaterMark();
    }
}

CRect CZavuRibbonBackstageViewItemForm::GetWaterMarkRect() const {
    if (sizeWaterMark == CSize(0, 0)) {
        return {0, 0, 0, 0};
    }
    // Takes the larger of dialog and page in each direction. A dialog of 600 by 400 on a page of
    // 800 by 300 with a picture of 100 by 50 gives the corner 700, 350.
    const CPoint corner(std::max<int>(sizeDlg.cx, rect.Width()) - sizeWaterMark.cx,
                        std::max<int>(sizeDlg.cy, rect.Height()) - sizeWaterMark.cy);
    return {corner, sizeWaterMark};
}

void CZavuRibbonBackstageViewItemForm::SetWaterMarkRect(const CRect& place) {
    if (pWndForm) {
        pWndForm->m_Impl.m_rectPicture = place;
    }
}
