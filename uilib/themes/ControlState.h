#pragma once

#include "platform/app/core/Wnd.h"

// What looks ask of the controls they draw. A control derives from the one that fits it, so that looks need not know
// the controls' classes.

class CZavuControlState {
public:
    /// Null for one that was never made and only stands in for others.
    virtual CWnd* GetControlWnd() = 0;
    /// It follows the look, and is not drawn as the system does.
    virtual BOOL IsDrawnByLook() const { return FALSE; }

protected:
    ~CZavuControlState() = default;
};

class CZavuButtonState : public CZavuControlState {
public:
    virtual BOOL IsHighlighted() const = 0;
    virtual BOOL IsPushed() const = 0;
    /// The mouse button went down on it and is still held, wherever the mouse is now.
    virtual BOOL IsCaptured() const { return IsPushed(); }
    virtual BOOL IsChecked() const { return FALSE; }
    virtual BOOL IsDefaultButton() const { return FALSE; }
    /// Paints what lies under the button.
    virtual void OnDrawParentBackground(CDC* dc, CRect rect) = 0;

protected:
    ~CZavuButtonState() = default;
};

class CZavuHeaderState : public CZavuControlState {
public:
    /// The colours of bars, not those of the system's buttons.
    virtual BOOL IsInBarColors() const = 0;

protected:
    ~CZavuHeaderState() = default;
};

class CZavuListState : public CZavuControlState {
public:
    /// The colours of bars, not those of the system's buttons.
    virtual BOOL IsInBarColors() const = 0;

protected:
    ~CZavuListState() = default;
};

class CZavuListItemState {
public:
    virtual BOOL IsItemEnabled() const = 0;

protected:
    ~CZavuListItemState() = default;
};

/// One field of a status bar.
struct CZavuPaneState {
    UINT style;
    COLORREF textColor;
};

class CZavuSliderState : public CZavuControlState {
public:
    /// Empty without a selection.
    virtual CRect GetSelectionRect() = 0;

protected:
    ~CZavuSliderState() = default;
};
