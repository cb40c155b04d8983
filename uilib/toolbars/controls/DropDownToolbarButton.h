#pragma once

#include "uilib/toolbars/ToolBar.h"

class CZavuDropDownFrame;

/// A button that stands for a whole toolbar. A click runs the command that was chosen last; holding it down drops the
/// toolbar.
class CZavuDropDownToolbarButton : public CZavuToolbarButton {
    DECLARE_SERIAL(CZavuDropDownToolbarButton)

public:
    /// In milliseconds.
    static inline UINT m_nHoldDelay = 500;

    /// The toolbar stays the program's.
    explicit CZavuDropDownToolbarButton(LPCTSTR label = nullptr, CZavuToolBar* toolbar = nullptr);
    ~CZavuDropDownToolbarButton() override;
    void OnGone() override;

    /// Its name in lists and menus.
    const CString& GetLabel() const { return m_strLabel; }
    /// Null when the program has none for it.
    const CZavuToolBar* GetToolBar() const { return m_pToolBar; }
    void SetDefaultCommand(UINT command);
    /// Beside the button, which lies in `window`; null: in its parent. FALSE: it is open already, or cannot be opened.
    BOOL DropDownToolbar(CWnd* window = nullptr);
    CZavuDropDownFrame* GetOpenFrame() const { return m_pFrame; }
    /// Called by the popup with the toolbar, when it closes.
    void OnFrameClosed();

    void CopyFrom(const CZavuToolbarButton& source) override;
    /// The toolbar is found again by its resource, so it has to be loaded first.
    void Serialize(CArchive& archive) override;
    BOOL ExportToMenuButton(CZavuToolbarMenuButton& item) const override;
    void OnChangeParentWnd(CWnd* parent) override;
    CSize OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL horizontal) override;
    BOOL IsExtraSizeAvailable() const override { return !m_bDrawing && CZavuToolbarButton::IsExtraSizeAvailable(); }
    void OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal = TRUE,
                BOOL customizing = FALSE, BOOL highlighted = FALSE, BOOL drawBorder = TRUE,
                BOOL grayDisabled = TRUE) override;
    int OnDrawOnCustomizeList(CDC* dc, const CRect& line, BOOL selected) override;
    BOOL IsDroppedDown() const override { return m_pFrame != nullptr; }
    BOOL OnClick(CWnd* bar, BOOL delayed = TRUE) override;
    BOOL CanBePressedWhileDisabled() const override { return TRUE; }
    BOOL OnClickUp() override;
    void OnClickCancelled() override { StopWaiting(); }
    void OnCancelMode() override;
    BOOL OnCustomizeMenu(CMenu* menu) override;

private:
    static void OnTimer(HWND window, UINT message, UINT_PTR id, DWORD time);
    void StopWaiting();
    void CloseFrame();
    CZavuToolBarImages* GetDefaultImages() const;
    void DrawDefaultCommand(CDC* dc, const CRect& area, BOOL horizontal, BOOL highlighted, BOOL grayDisabled);
    void DrawCorner(CDC* dc, const CRect& place) const;

    /// The one that is being held.
    static inline CZavuDropDownToolbarButton* m_pWaiting = nullptr;

    CZavuWeakPtr<CZavuToolBar> m_pToolBar;
    UINT m_nResource = 0;  ///< of a toolbar that this run of the program lacks
    CString m_strLabel;
    CZavuDropDownFrame* m_pFrame = nullptr;
    UINT_PTR m_nTimer = 0;
    int m_nDefaultImage = 0;
    CString m_strDefaultText;
    BOOL m_bDefaultIsUserImage = FALSE;
    bool m_bDrawing = false;
};
