#pragma once

#include "platform/app/controls/ComboBox.h"
#include "uilib/controls/edits/Edit.h"

/// A combo box with a prompt while nothing is chosen or typed, and an error text until the next change. In themed
/// dialogs its frame, text and button are the look's. One whose list is always open looks as the system draws it.
class CZavuComboBox : public CZavuDrawnControl<CComboBox> {
    DECLARE_DYNAMIC(CZavuComboBox)

public:
    ~CZavuComboBox() override;

    /// Null: none.
    void SetPrompt(LPCTSTR text, COLORREF color = CLR_NONE, BOOL redraw = TRUE);
    void SetErrorText(LPCTSTR text, COLORREF color = CLR_NONE, BOOL redraw = TRUE);

protected:
    virtual void OnDraw(CDC* dc, BOOL drawPrompt);
    /// Puts `m_editPart` over the edit box, if there is one and nobody else has it.
    void AttachEditPart();

    void OnDraw(CDC* dc) final { OnDraw(dc, !m_editPart.m_hWnd && IsPromptShown()); }
    bool IsOwnerDrawn() const override;
    void OnVisualManagerStyleChanged() override;
    void PreSubclassWindow() override;

    BOOL OnCloseup();
    int OnCreate(LPCREATESTRUCT create);
    HBRUSH OnCtlColor(CDC* dc, CWnd* part, UINT kind);
    BOOL OnDropdown();
    BOOL OnEditUpdate();
    void OnKillFocus(CWnd* taker);
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave();
    void OnNcPaint();
    BOOL OnSelchange();
    LRESULT OnSetChoice(WPARAM, LPARAM);
    void OnSetFocus(CWnd* loser);
    DECLARE_MESSAGE_MAP()

    CZavuEdit m_editPart;  ///< attached once there is a text to show in it

private:
    struct Ground {
        HBRUSH brush;
        COLORREF color;
    };

    /// That of disabled edit boxes, so that a row of fields looks alike.
    Ground GetDisabledGround();
    bool IsSimple() const { return (GetStyle() & CBS_DROPDOWNLIST) == CBS_SIMPLE; }
    /// Prompt or error stand in the place of the text.
    bool IsPromptShown() const;
    void UpdateEditPart();
    CRect GetButtonRect() const;
    void SetMouseOnButton(bool isOnButton);
    void DrawPrompt(CDC* dc, CRect rect);
    void DrawChosenText(CDC* dc, CRect rect);
    void DrawSystemFace(CDC* dc);
    void RedrawAll();

    bool m_bDropped = false;
    bool m_bMouseOnButton = false;
    bool m_bButtonHot = false;  ///< under the mouse, or the box has the keyboard and no text that could show it
    CString m_strCueText;
    COLORREF m_clrCueText = CLR_NONE;
    CString m_strErrorText;
    COLORREF m_clrError = CLR_NONE;
    bool m_bPrintingDefault = false;
};
