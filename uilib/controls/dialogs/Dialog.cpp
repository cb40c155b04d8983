/*
 * Passes a dialog's messages to the shared `m_Impl` first and falls back on `CDialog` for what
 * that leaves undecided. `Create` and `DoModal` open a scope for the library's resources,
 * `PreInitDialog` ends their use, and `OnInitDialog` then applies the wishes stored before the
 * window existed. How OK and Cancel end the dialog depends on whether it lies in a popup, is a
 * backstage page or stands alone.
 */
#include "uilib/controls/dialogs/Dialog.h"

#include <optional>
#include <utility>

#include "platform/app/core/Handlers.h"
#include "platform/base/resources/Resource.h"
#include "uilib/foundation/LocalResource.h"

IMPLEMENT_DYNAMIC(CZavuDialog, CDialog)

BEGIN_MESSAGE_MAP(CZavuDialog, CZavuLibraryDialog)
ON_WM_SIZE()
ON_WM_ERASEBKGND()
ON_WM_CTLCOLOR()
ON_WM_DESTROY()
END_MESSAGE_MAP()

/// The library's resources come first from the call that makes a dialog until the dialog's own code runs. They do not
/// stay when no dialog comes of it. The dialog object may be gone at the end of the call.
class CZavuDialog::LibraryTemplate {
public:
    // Scopes nest: a dialog made while another is still being made becomes the innermost one, and
    // the destructor puts the outer one back. The dialog's flag is read here and not again, so it
    // has to be set before `Create` or `DoModal`.
    explicit LibraryTemplate(const CZavuDialog* dialog) : m_dialog(dialog), m_outer(std::exchange(m_innermost, this)) {
        if (dialog->m_bLibraryTemplate) {
            m_resources.emplace();
        }
    }
    ~LibraryTemplate() { m_innermost = m_outer; }
    LibraryTemplate(const LibraryTemplate&) = delete;
    LibraryTemplate& operator=(const LibraryTemplate&) = delete;

    static void IsLoaded(const CZavuDialog* dialog) {
        // The pointers are only compared, so a dialog that initialises without a scope of its own
        // does not end the resources of the one being made.
        if (m_innermost && m_innermost->m_dialog == dialog) {
            m_innermost->m_resources.reset();
        }
    }

private:
    static inline LibraryTemplate* m_innermost = nullptr;

    const CZavuDialog* m_dialog;
    LibraryTemplate* m_outer;
    std::optional<CZavuLocalResource> m_resources;
};

// ---- life ----

BOOL CZavuDialog::Create(LPCTSTR name, CWnd* parent) {
    const LibraryTemplate library(this);
    return CDialog::Create(name, parent);
}

INT_PTR CZavuDialog::DoModal() {
    const LibraryTemplate library(this);
    return CDialog::DoModal();
}

void CZavuDialog::PreInitDialog() {
    LibraryTemplate::IsLoaded(this);
}

BOOL CZavuDialog::OnInitDialog() {
    PassOnDirection();
    CDialog::OnInitDialog();
    // Runs after the base class, because the look is applied by walking the child windows and
    // wraps only controls that nobody has taken over by then.
    m_Impl.OnInitDialog();
    return TRUE;
}

void CZavuDialog::OnDestroy() {
    // Without the link, a later `OnOK` or `OnCancel` no longer reaches the popup.
    m_pPopupLink.reset();
    CZavuLibraryDialog::OnDestroy();
}

CString CZavuDialog::GetPlacementName() const {
    CString name;
    // A null name passes this test too, as its high bits are zero. Template number 130 gives
    // "130"; null gives the empty name, under which no place is kept.
    if (IS_INTRESOURCE(m_lpszTemplateName)) {
        name.Format(u"%d", static_cast<int>(reinterpret_cast<UINT_PTR>(m_lpszTemplateName)));
        return m_lpszTemplateName ? name : CString();
    }
    return m_lpszTemplateName;
}

void CZavuDialog::OnOK() {
    if (m_pPopupLink) {
        // The popup is told TRUE for OK and FALSE for Cancel, and ending the dialog is left to it.
        // On a backstage page without a link, OK does nothing.
        m_pPopupLink->OnClosePopup(nullptr, TRUE, nullptr);
    } else if (!m_Impl.IsBackstageMode()) {
        CDialog::OnOK();
    }
}

void CZavuDialog::OnCancel() {
    if (m_pPopupLink) {
        m_pPopupLink->OnClosePopup(nullptr, FALSE, nullptr);
    } else if (!m_Impl.IsBackstageMode()) {
        CDialog::OnCancel();
    } else if (CWnd* const parent = GetParent()) {
        // A backstage page does not end by itself: the request to close goes to its parent.
        parent->SendMessage(WM_CLOSE);
    }
}

BOOL CZavuDialog::PreTranslateMessage(MSG* message) {
    return m_Impl.PreTranslateMessage(message) || CDialog::PreTranslateMessage(message);
}

BOOL CZavuDialog::OnCommand(WPARAM wParam, LPARAM lParam) {
    return m_Impl.OnCommand(wParam, lParam) || CDialog::OnCommand(wParam, lParam);
}

// ---- size ----

void CZavuDialog::OnSize(UINT kind, int width, int height) {
    CDialog::OnSize(kind, width, height);
    m_Impl.LayoutCaptionButtons();
    // A minimized window has no useful client area, so the controls keep their places until it is
    // restored.
    if (kind != SIZE_MINIMIZED) {
        AdjustControlsLayout();
    }
}

// ---- the look ----

void CZavuDialog::EnableVisualManagerStyle(BOOL enable, BOOL nonClient, const std::vector<UINT>* excludedIds) {
    // The frame can't stay drawn without the rest of the look: switching off with `nonClient` set
    // still stores FALSE for both.
    m_Impl.EnableVisualManagerStyle(enable, enable && nonClient, excludedIds);
}

BOOL CZavuDialog::OnEraseBkgnd(CDC* dc) {
    const BOOL isFilled = (IsVisualManagerStyle() && m_Impl.FillBackground(dc)) || CDialog::OnEraseBkgnd(dc);
    // Comes after the ground, whichever way that was filled, or the ground would cover the grip.
    m_Impl.DrawSizeGrip(dc);
    return isFilled;
}

HBRUSH CZavuDialog::OnCtlColor(CDC* dc, CWnd* control, UINT kind) {
    const HBRUSH brush = IsVisualManagerStyle() ? m_Impl.OnCtlColor(dc, control, kind) : nullptr;
    return brush ? brush : CDialog::OnCtlColor(dc, control, kind);
}
