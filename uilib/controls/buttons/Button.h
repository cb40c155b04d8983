#pragma once

#include "platform/app/controls/Button.h"
#include "platform/app/controls/ToolTipCtrl.h"
#include "uilib/controls/buttons/ButtonImages.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/WindowAnswers.h"
#include "uilib/themes/ControlState.h"

/// A push button, check box or radio button that the library draws: through the look in its dialogs, in the classic
/// style elsewhere. With pictures for its states, a second text, a tooltip, and clicks that repeat while it is held.
class CZavuButton : public CButton, public CZavuWindowAnswers, public CZavuButtonState {
    DECLARE_DYNCREATE(CZavuButton)

public:
    ~CZavuButton() override;

    /// For all buttons: whether the look is asked for their borders. On, unless turned off before the first is made.
    static void EnableTheming(BOOL enable = TRUE);
    static BOOL IsThemingEnabled();

    // ---- what it shows; a change is seen with the next painting ----

    enum BorderStyle { Border3D, BorderFlat, BorderSemiFlat, BorderNone, BorderSystem };
    enum Alignment { AlignLeft, AlignRight, AlignCenter };
    /// Flat: only while hot or pressed; semi-flat: the inner line only then; system: as the system's buttons beside it.
    int m_nBorderStyle = Border3D;
    int m_nAlignment = AlignCenter;
    bool m_bImageRight = false;
    bool m_bImageOnTop = false;  ///< wins over `m_bImageRight`
    bool m_bTransparent = false;
    bool m_bDrawFocus = true;
    bool m_bHighlightChecked = true;
    bool m_bGrayDisabled = true;
    bool m_bNoTheme = false;
    bool m_bVisualManagerStyle = false;  ///< the look draws all of it; dialogs set this
    bool m_bPlainImages = false;         ///< the images are never faded, whatever the look wants
    bool m_bTooltipOnTruncate = false;   ///< shows the text as a tooltip where the button cuts it
    CSize m_sizePushOffset{GlobalData().Scale(2), GlobalData().Scale(2)};
    COLORREF m_clrText = CLR_NONE;
    COLORREF m_clrTextHot = CLR_NONE;
    COLORREF m_clrFace = CLR_NONE;
    CString m_strNote;  ///< below the caption, which then is larger

    void SetDrawText(BOOL draw, BOOL redraw = TRUE);
    /// Null takes the tooltip away.
    void SetTooltip(LPCTSTR text);
    void SetMouseCursor(HCURSOR cursor) { m_hCursor = cursor; }
    void SetMouseCursorHand();
    /// Answers the size that text and picture need.
    virtual CSize SizeToContent(BOOL calculateOnly = FALSE);

    // ---- what it does ----

    bool m_bClickOnPress = false;
    /// Clicks while it is held; 0: only one.
    void SetAutorepeatMode(int milliseconds) { m_nAutoRepeat = milliseconds; }

    // ---- pictures ----

    void SetImage(UINT normalId, UINT hotId = 0, UINT disabledId = 0) {
        SetImageFromResource(normalId, hotId, FALSE, disabledId);
    }
    void SetImage(HBITMAP normal, BOOL autoDelete = TRUE, HBITMAP hot = nullptr, BOOL grayIsTransparent = TRUE,
                  HBITMAP disabled = nullptr) {
        SetImageBitmaps(normal, autoDelete, hot, grayIsTransparent, FALSE, disabled);
    }
    void SetImage(HICON normal, BOOL autoDelete = TRUE, HICON hot = nullptr, HICON disabled = nullptr,
                  BOOL keepAlpha = FALSE) {
        SetImageIcons(normal, autoDelete, hot, FALSE, disabled, keepAlpha);
    }
    /// `checked`: those of the checked button.
    void SetImageFromResource(UINT normalId, UINT hotId, BOOL checked, UINT disabledId = 0);
    void SetImageBitmaps(HBITMAP normal, BOOL autoDelete, HBITMAP hot, BOOL grayIsTransparent, BOOL checked,
                         HBITMAP disabled = nullptr);
    void SetImageIcons(HICON normal, BOOL autoDelete, HICON hot, BOOL checked, HICON disabled = nullptr,
                       BOOL keepAlpha = FALSE);
    /// A sign of `CZavuMenuImages` and its colour set. With -1 a disabled button has those of an enabled one.
    void SetStdImage(int glyph, int colorSet = 0, int disabledGlyph = -1, int disabledColorSet = -1);
    void ClearImages(BOOL checked) { m_Images.Clear(checked != FALSE); }
    virtual void CleanUp() { m_Images.Clear(); }
    void ScaleImages() { m_Images.Scale(); }
    /// The caller deletes it.
    static HBITMAP LoadBitmapResource(UINT id);

    // ---- state ----

    CWnd* GetControlWnd() override { return this; }
    BOOL IsHighlighted() const override { return m_bHighlighted; }
    BOOL IsPushed() const override { return m_bPushed; }
    BOOL IsCaptured() const override { return m_bArmed; }
    BOOL IsChecked() const override { return m_bChecked; }
    BOOL IsDrawnByLook() const override { return m_bVisualManagerStyle; }
    BOOL IsBackstageMode() const { return m_bBackstageMode; }
    BOOL IsDefaultButton() const override { return m_bDefaultButton; }
    void OnDrawParentBackground(CDC* dc, CRect rect) override;

    void DrawItem(LPDRAWITEMSTRUCT item) override;
    BOOL PreCreateWindow(CREATESTRUCT& create) override;
    void PreSubclassWindow() override;
    BOOL PreTranslateMessage(MSG* message) override;
    HRESULT get_accRole(VARIANT child, VARIANT* role) override;
    HRESULT get_accState(VARIANT child, VARIANT* state) override;

protected:
    // ---- painting, from the whole to the parts ----

    virtual void DoDrawItem(CDC* dc, CRect rect, UINT itemState);
    virtual void OnFillBackground(CDC* dc, const CRect& rect);
    /// Leaves the inside in `rect`.
    virtual void OnDrawBorder(CDC* dc, CRect& rect, UINT itemState);
    virtual void OnDraw(CDC* dc, const CRect& rect, UINT itemState);
    virtual void OnDrawText(CDC* dc, const CRect& rect, const CString& text, UINT format, UINT itemState);
    virtual void OnDrawFocusRect(CDC* dc, const CRect& rect);
    /// Answers the former font.
    virtual CFont* SelectFont(CDC* dc);
    virtual int GetImageHorzMargin() const;
    virtual int GetVertMargin() const;

    void InitStyle(DWORD style);
    /// A menu is open that this button is no part of: the keys are the menu's.
    BOOL IsOtherPopupMenuActive() const;
    BOOL CheckNextPrevRadioButton(BOOL next);
    void UncheckRadioButtonsInGroup();

    void OnCancelMode();
    void OnCaptureChanged(CWnd* window);
    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point);
    BOOL OnSetCursor(CWnd* window, UINT hitCode, UINT message);
    void OnEnable(BOOL enable);
    void OnSize(UINT kind, int width, int height);
    void OnKillFocus(CWnd* window);
    void OnTimer(UINT_PTR timer);
    void OnDestroy();
    UINT OnGetDlgCode();
    void OnPaint();
    LRESULT OnPrintClient(WPARAM wParam, LPARAM lParam);
    LRESULT OnGetCheck(WPARAM wParam, LPARAM lParam);
    LRESULT OnSetCheck(WPARAM wParam, LPARAM lParam);
    LRESULT OnSetStyle(WPARAM wParam, LPARAM lParam);
    LRESULT OnGetImage(WPARAM wParam, LPARAM lParam);
    LRESULT OnSetImage(WPARAM wParam, LPARAM lParam);
    LRESULT OnGetObject(WPARAM wParam, LPARAM lParam);
    LRESULT OnUpdateToolTips(WPARAM wParam, LPARAM lParam);
    LRESULT OnSetVisualManagerMode(WPARAM wParam, LPARAM lParam);
    LRESULT OnSetBackstageMode(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

private:
    HWND GetAnsweringWindow() const override { return m_hWnd; }
    bool IsThemed() const { return IsThemingEnabled() && !m_bNoTheme; }
    static DWORD OwnerDrawnStyle(DWORD style);
    void TakeImage(DWORD style);
    /// The system asks only some kinds of buttons to be drawn by their owners. The others paint themselves.
    bool IsSelfPainted() const { return m_bThreeState || (m_bRadioButton && !m_bAutomatic); }
    UINT ItemState() const;

    void Repaint();
    void ArmPress();
    void EndPress();
    /// FALSE: the parent has destroyed this window.
    bool SendClick();
    void AdvanceCheck();
    void SetCheckState(bool checked, bool indeterminate);

    // Painting.
    bool IsCheckLike() const;
    CString Caption() const;
    CRect DrawMark(CDC* dc, CRect rect);
    void TintFace(CDC* dc, CRect rect, UINT itemState);
    /// Where lines of text stand in the rectangle, by the button's style.
    CRect PlaceLines(const CRect& rect, CSize size) const;
    struct Content {
        CRect text;
        CRect image;  ///< empty without a picture
    };
    Content PlaceContent(const CRect& rect, bool hasText) const;
    void CheckTruncation(CDC* dc, const CRect& rect, const CString& text, UINT format);

    CZavuButtonImages m_Images;
    CToolTipCtrl* m_pToolTip = nullptr;
    HCURSOR m_hCursor = nullptr;
    int m_nAutoRepeat = 0;
    bool m_bDrawText = true;
    bool m_bCheckTruncation = false;
    bool m_bBackstageMode = false;
    COLORREF m_clrLookText = CLR_NONE;  ///< of the text, as the look chose it when it drew the frame

    // The kind.
    bool m_bCheckBox = false;
    bool m_bThreeState = false;
    bool m_bRadioButton = false;
    bool m_bAutomatic = false;
    bool m_bDefaultButton = false;  ///< Enter presses it
    bool m_bTextLeft = false;       ///< the text stands left of the mark

    bool m_bChecked = false;
    bool m_bIndeterminate = false;  ///< `m_bChecked` is set, too

protected:
    bool m_bPushed = false;  ///< looks pressed
    bool m_bArmed = false;   ///< the press began here
    bool m_bHighlighted = false;
};
