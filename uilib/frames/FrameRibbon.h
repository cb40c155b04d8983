#pragma once

#include "platform/app/core/Wnd.h"

class CZavuToolbarMenuButton;

/// To a frame whose ribbon stands in for its caption, after a print preview has begun or ended. wParam: it has begun.
inline const UINT ROVA_POSTSETPREVIEWFRAME = ::RegisterWindowMessage(u"ROVA_POSTSETPREVIEWFRAME");

/// What a frame asks of its ribbon. A bar that implements this becomes the frame's ribbon when it is added to it.
class CZavuFrameRibbon {
public:
    /// FALSE: it is one more ribbon inside the frame, which the frame leaves alone.
    virtual BOOL IsMainRibbonBar() const = 0;
    virtual BOOL IsReplaceFrameCaption() const = 0;

    // ---- the keyboard; TRUE: the key is taken ----

    virtual BOOL TranslateFrameKey(CFrameWnd* frame, WPARAM key, LPARAM flags) = 0;
    virtual BOOL TranslateFrameKeyUp(CFrameWnd* frame, WPARAM key) = 0;
    virtual BOOL TranslateMnemonic(UINT character) = 0;
    /// The mode in which it takes Alt and F10 without answering them, and cannot be minimized.
    virtual BOOL IsSwallowingMenuKeys() const = 0;
    /// Ctrl+F1. FALSE: it shows no category.
    virtual BOOL ToggleMinimized() = 0;
    virtual void DeactivateKeyboardFocus(BOOL setFocusToFrame) = 0;
    /// The user goes on by mouse, wherever that is. Only a field that they type in keeps the keyboard.
    virtual void LeaveKeyTips() = 0;
    virtual void RemoveKeyTips() = 0;
    virtual void ResetKeyboardState() = 0;
    /// The command of the element for which help was asked, once; 0 when there is none.
    virtual UINT TakeHelpCommand() = 0;

    // ---- the mouse and menus ----

    enum class Element { None, CaptionButton, BackstageButton, Other };
    /// `BackstageButton` is the one that opens the backstage view, or the one that closes it.
    virtual Element GetElementKindAt(CPoint screen) = 0;
    /// The image of the element with the item's command. FALSE: there is none.
    virtual BOOL DrawMenuImage(CDC* dc, const CZavuToolbarMenuButton* item, const CRect& rect) = 0;

    // ---- what happens to the frame ----

    virtual void OnFrameLookChanged() {}
    /// Of the whole window.
    virtual void OnFrameSizeChanged(CSize) {}
    /// Only a ribbon that stands in for the caption hears of it. The caption is repainted next.
    virtual void OnFrameActivated(BOOL /*active*/) {}
    /// Where the open backstage view belongs, in its parent.
    virtual CRect GetBackstageViewRect() const { return {}; }
    /// The active document is maximized, or no longer.
    virtual void SetMaximizeMode(BOOL /*maximized*/, CWnd* /*child*/) {}
    /// Another document is the active one; null: none.
    virtual void UpdateCaptionButtonsWindow(CWnd* /*child*/) {}
    virtual void SetPrintPreviewMode(BOOL /*preview*/) {}
    /// The small image and the key tip of the element AFX_ID_PREVIEW_NUMPAGE; called whenever the program is idle.
    virtual void SetPreviewPagesButton(int /*image*/, LPCTSTR /*keys*/) {}

protected:
    ~CZavuFrameRibbon() = default;
};

/// A bar that implements this becomes the frame's ribbon status bar when it is added to it.
class CZavuFrameRibbonStatusBar {
public:
    /// It reaches into the frame's lower border.
    virtual BOOL IsBottomFrame() const = 0;
    virtual void SetBottomFrame(BOOL reachesIn) = 0;

protected:
    ~CZavuFrameRibbonStatusBar() = default;
};
