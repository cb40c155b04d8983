#pragma once

#include <climits>

#include "uilib/foundation/ToolBarImages.h"
#include "uilib/ribbon/elements/RibbonButton.h"

class CZavuClearButton;
class CZavuRibbonEditCtrl;
class CZavuRibbonSpinButtonCtrl;

/// An edit box with an image and a label before it, and if wanted with spin buttons; or a search box, which has a
/// button that clears it. All edits with one command have one text. The command is sent when the user leaves the edit,
/// also if nothing was changed: a program compares the text with what it has.
///
/// The command is posted, unless a document is to be saved or closed first. After a click into a document it comes when
/// the click has been handled: a program that lets the edit show what is chosen there takes the user's text before,
/// when the document gets the keyboard.
class CZavuRibbonEdit : public CZavuRibbonButton {
    DECLARE_DYNCREATE(CZavuRibbonEdit)

public:
    /// What ended the last change.
    enum NotifyReason { NotifyNone, NotifyEnter, NotifyLeft, NotifySpin };
    enum TextAlign { AlignLeft, AlignCenter, AlignRight };

    CZavuRibbonEdit();
    /// The width is that of the box, in pixels at 96 an inch.
    CZavuRibbonEdit(UINT id, int width, LPCTSTR text = nullptr, int smallImage = -1);
    ~CZavuRibbonEdit() override;
    void OnGone() override;

    /// Also of the other edits with this command. Sends nothing.
    void SetEditText(const CString& text);
    const CString& GetEditText() const { return strEdit; }
    /// `floaty`: the width in a panel that is one row.
    void SetWidth(int width, BOOL floaty = FALSE) { (floaty ? nWidthFloaty : nWidth) = width; }
    /// Before it is shown.
    void EnableSpinButtons(int minimum, int maximum);
    virtual BOOL HasSpinButtons() const { return bHasSpinButtons; }

    // ---- what derived classes change ----

    /// TRUE: the edit has ended because of the click.
    virtual BOOL OnClickOutside(CPoint point);
    virtual void OnDrawLabelAndImage(CDC* dc);
    /// Null when that failed; the element then draws its text itself.
    virtual std::unique_ptr<CZavuRibbonEditCtrl> CreateEdit(CWnd* parent, DWORD style);
    /// Opens the list of an element that has one.
    virtual void DropDownList() {}
    /// After each change of the text in the window. TRUE: the window's parent is not told.
    virtual BOOL OnEditChange() { return FALSE; }
    /// The first item of the list that begins so; -1: none.
    virtual int FindItemByPrefix(const CString& /*prefix*/, CString& /*text*/) const { return -1; }

    // ---- as an element ----

    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;
    BOOL IsHighlighted() const override { return bHighlighted || bIsEditFocused; }
    CSize GetRegularSize(CDC* dc) override { return GetIntermediateSize(dc); }
    CSize GetCompactSize(CDC* dc) override;
    CSize GetIntermediateSize(CDC* dc) override;
    BOOL HasLargeMode() const override { return FALSE; }
    BOOL HasCompactMode() const override { return TRUE; }
    void OnAfterChangeRect(CDC* dc) override;
    void OnShow(BOOL show) override;
    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    void OnDrawOnList(CDC* dc, const CString& text, int textOffset, CRect line, BOOL selected,
                      BOOL highlighted) override;
    void OnDraw(CDC* dc) override;
    BOOL CanBeStretched() const override { return FALSE; }
    void Redraw() override;
    void DestroyCtrl() override;
    BOOL OnKeyTip(BOOL menu) override;
    void OnRTLChanged(BOOL rightToLeft) override;
    BOOL IsPlainCommandItem() const override { return FALSE; }
    void OnLButtonDown(CPoint point) override;
    /// A click on the label sends nothing.
    void OnLButtonUp(CPoint) override {}
    void OnHighlight(BOOL highlighted) override;
    void OnSetFocus(BOOL focused) override;
    void OnEnable(BOOL enabled) override;
    BOOL IsEditActive() const override { return bIsEditFocused; }
    BOOL IsTrailingItemPlain() const override { return FALSE; }
    BOOL HasImageArea() const override { return FALSE; }

    /// The mouse has left a window of the edit: tells the window that shows them all, unless it is there now.
    static void PassMouseLeave(CWnd* host);

    BOOL bIsEditFocused = FALSE;  ///< the user is typing
    CString strEdit;
    std::unique_ptr<CZavuRibbonEditCtrl> pWndEdit;
    std::unique_ptr<CZavuRibbonSpinButtonCtrl> pWndSpin;
    std::unique_ptr<CZavuClearButton> pBtnClear;  ///< of a search box
    int nWidth = 0;
    int nWidthFloaty = 0;
    BOOL bHasDropDown = FALSE;
    BOOL bHasSpinButtons = FALSE;
    int nMin = INT_MAX;  ///< of the spin buttons; both INT_MAX: 0 to 100
    int nMax = INT_MAX;
    int nAlign = AlignLeft;
    int nLabelImageWidth = 0;
    BOOL bNotifyOnKillFocus = TRUE;  ///< cleared when the change has been sent already
    BOOL bSearchMode = FALSE;
    CString strSearchPrompt;
    CZavuToolBarImages imagesSearch;  ///< one image, at the right of an empty search box
    BOOL bDontScaleWidth = FALSE;
    BOOL bAutoComplete = FALSE;  ///< completes what is typed from the list
    COLORREF nLastTextColour = CLR_NONE;
    int nNotifyReason = NotifyNone;

protected:
    void RepositionControls();
    BOOL CreateSpinButton(CZavuRibbonEditCtrl* edit, CWnd* parent);

private:
    void InitEdit();
    void Close(CZavuRibbonEditCtrl* edit, CZavuRibbonSpinButtonCtrl* spin, CZavuClearButton* clear);
    int GetBoxWidth() const;
    /// Around the field, where others stand beside and below it.
    CSize GetRoomAround() const;
    /// The field, without its label.
    CRect GetBox() const;
    CSize CalcSize(CDC* dc, bool withLabel);

    CRect m_rectPlaced;  ///< the element's rectangle when its windows were placed last
};
