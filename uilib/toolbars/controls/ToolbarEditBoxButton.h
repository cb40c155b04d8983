#pragma once

#include "uilib/toolbars/controls/ControlButton.h"
#include "uilib/toolbars/controls/HostedEdit.h"

class CZavuToolbarEditBoxButton;

class CZavuToolbarEditCtrl : public CZavuHostedEdit {
public:
    explicit CZavuToolbarEditCtrl(CZavuToolbarEditBoxButton& button);

    /// The clipboard's keys are the box's, whatever the frame has bound to them.
    BOOL PreTranslateMessage(MSG* message) override;
};

/// An edit box on a toolbar. All of one command show one text. The bar's owner gets the command at each change with the
/// code EN_UPDATE, for ON_EN_UPDATE, and by Enter with none, for ON_COMMAND.
class CZavuToolbarEditBoxButton : public CZavuControlButton {
    DECLARE_SERIAL(CZavuToolbarEditBoxButton)

public:
    static constexpr DWORD kUsualStyle = WS_CHILD | WS_VISIBLE | ES_AUTOHSCROLL;
    /// The frame shows only while the box is hot.
    static inline BOOL bFlatLook = TRUE;

    CZavuToolbarEditBoxButton() = default;
    /// A width of 0 is the usual one.
    CZavuToolbarEditBoxButton(UINT command, int image, DWORD style = kUsualStyle, int width = 0)
        : CZavuControlButton(command, image, width), m_dwEditStyle(style | WS_CHILD | WS_VISIBLE) {}
    ~CZavuToolbarEditBoxButton() override;
    void OnGone() override;

    /// Nobody is told.
    virtual void SetEditText(const CString& text);
    const CString& GetEditText() const { return m_strContents; }
    /// Null until the button is on a bar that has a window.
    CEdit* GetEditBox() const { return m_pEdit.get(); }
    /// On its bar.
    virtual void GetEditFrameRect(CRect& frame) const;

    void CopyFrom(const CZavuToolbarButton& source) override;
    void Serialize(CArchive& archive) override;
    void OnChangeParentWnd(CWnd* parent) override;
    CSize OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL horizontal) override;
    void OnMove() override;
    void OnShow(BOOL show) override;
    CRect GetInvalidateRect() const override;
    void OnGlobalFontsChanged() override;
    void OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal = TRUE,
                BOOL customizing = FALSE, BOOL highlighted = FALSE, BOOL drawBorder = TRUE,
                BOOL grayDisabled = TRUE) override;
    int OnDrawOnCustomizeList(CDC* dc, const CRect& line, BOOL selected) override;
    BOOL HasHotBorder() const override { return !IsWindowVisible(); }
    BOOL OnClick(CWnd*, BOOL = TRUE) override { return IsWindowVisible(); }
    HWND GetHwnd() const override { return m_pEdit ? m_pEdit->m_hWnd : nullptr; }
    BOOL NotifyCommand(int code) override;
    BOOL OnUpdateToolTip(CWnd* bar, int index, CToolTipCtrl& tip, CString& text) override;
    BOOL FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) override;

    DWORD m_dwEditStyle = kUsualStyle;
    BOOL m_bFileBrowse = FALSE;  ///< the box has a button that asks for a file

protected:
    /// Null: it cannot be made.
    virtual std::unique_ptr<CEdit> CreateEdit(CWnd* parent, const CRect& place);
    virtual void OnShowEdit(BOOL /*shown*/) {}

private:
    void ShowEdit(BOOL show);
    void WriteText();
    void DestroyEdit();

    std::unique_ptr<CEdit> m_pEdit;
    CString m_strContents;
};
