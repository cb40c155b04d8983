#pragma once

#include <memory>
#include <set>
#include <vector>

#include "platform/app/core/Wnd.h"
#include "platform/app/frames/BarStyles.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/OwnedList.h"
#include "uilib/toolbars/commands/CommandIds.h"

struct TOOLINFO;
class COleDataObject;
class COleDataSource;
class CToolTipCtrl;
class CZavuToolBar;
class CZavuToolBarImages;
class CZavuToolbarButton;
class CZavuToolbarMenuButton;
class CZavuUserTool;
struct CZavuAccessibilityData;

using CZavuButtonList = CZavuOwnedList<CZavuToolbarButton>;

/// In the style of a menu item: it starts a new column.
inline constexpr UINT TBBS_BREAK = 0x20000000;
/// In the style of a menu item: the user is dragging it, and its menu has closed meanwhile.
inline constexpr UINT TBBS_DRAGGED = 0x10000000;

/// An item of a toolbar, a menu bar or a popup menu: a command with an image and a text. It has no window; its bar
/// gives it a rectangle, and asks it to measure and draw itself. All special items derive from it.
class CZavuToolbarButton : public CZavuEnding<CObject> {
    DECLARE_SERIAL(CZavuToolbarButton)

public:
    /// The states in which the look draws a button.
    static constexpr int kNormal = 0;
    static constexpr int kPressed = 1;
    static constexpr int kHighlighted = 2;

    /// Commands that the user may not customize.
    static inline std::set<UINT> lstProtectedCmds;

    CZavuToolbarButton() = default;
    /// With an image of -1 it takes the one that is known for the command. A locked button keeps its image to itself.
    CZavuToolbarButton(UINT command, int image, LPCTSTR text = nullptr, BOOL userImage = FALSE, BOOL locked = FALSE);

    void OnGone() override { pParentWnd = nullptr; }

    // ---- copies ----

    /// Neither the place nor the parent. `source` is of this button's class.
    virtual void CopyFrom(const CZavuToolbarButton& source);
    /// A new button of the same class; null when that class cannot be made from its record.
    std::unique_ptr<CZavuToolbarButton> Clone() const;
    virtual BOOL CompareWith(const CZavuToolbarButton& other) const { return nCommandId == other.nCommandId; }
    /// Gives a menu item what it needs to stand for this button. FALSE: it cannot.
    virtual BOOL ExportToMenuButton(CZavuToolbarMenuButton& item) const;

    // ---- storing and dragging ----

    virtual BOOL CanBeStored() const { return TRUE; }
    void Serialize(CArchive& archive) override;
    /// With its class in front.
    void Write(CArchive& archive);
    /// Throws unless the data hold a button of the expected class, or of one derived from it, that can be stored.
    static std::unique_ptr<CZavuToolbarButton> Read(CArchive& archive,
                                                    const CRuntimeClass* expected = RUNTIME_CLASS(CZavuToolbarButton));
    /// Those that can be stored.
    static void WriteList(CArchive& archive, const CZavuButtonList& list);
    static CZavuButtonList ReadList(CArchive& archive);

    static UINT GetClipboardFormat();
    /// Puts the button on the source, if it can be stored. FALSE: that failed.
    virtual BOOL PrepareDrag(COleDataSource& source);
    /// Null unless the data hold a sound button.
    static std::unique_ptr<CZavuToolbarButton> CreateFromOleData(COleDataObject* data);
    virtual BOOL OnBeforeDrag() { return TRUE; }
    virtual BOOL CanBeDropped(CZavuToolBar*) { return TRUE; }
    virtual BOOL OnBeforeDrop(CZavuToolBar*) { return TRUE; }
    /// It was dropped by a drag with the Alt key.
    virtual void OnAltDragDrop() {}

    // ---- image, text and style ----

    /// Of a separator: its width. -1 takes the command's; without any image the button shows its text.
    virtual void SetImage(int image);
    int GetImage() const { return bUserImage ? iUserImage : iImage; }
    bool HasImage() const { return bShowImage && GetImage() >= 0; }
    virtual void ResetImageToDefault();
    virtual CString GetDisplayText() const;
    virtual void SetStyle(UINT style) { nStyle = style; }
    virtual void SetRadio() {}
    bool IsSeparator() const { return (nStyle & TBBS_SEPARATOR) != 0; }
    bool IsDisabled() const { return (nStyle & TBBS_DISABLED) != 0; }
    bool IsDown() const { return (nStyle & (TBBS_PRESSED | TBBS_CHECKED)) != 0; }
    /// While the user customizes, buttons that cannot be edited look disabled.
    bool LooksDisabled(BOOL customizing) const { return customizing ? !IsEditable() : IsDisabled(); }
    virtual BOOL IsEditable() const;
    virtual BOOL IsDroppedDown() const { return FALSE; }

    // ---- place ----

    virtual void OnChangeParentWnd(CWnd* parent);
    virtual CSize OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL horizontal);
    /// Calls `OnMove` when the place is another one.
    void SetRect(const CRect& place);
    virtual void OnMove() {}
    /// The user has stretched it.
    virtual void OnSize(int /*width*/) {}
    virtual BOOL CanBeStretched() const { return FALSE; }
    /// Whether it fits on its bar. Calls `OnShow` at a change.
    void Show(BOOL show);
    virtual void OnShow(BOOL) {}
    virtual CRect GetInvalidateRect() const { return rect; }
    virtual BOOL IsExtraSizeAvailable() const { return bExtraBorder; }
    virtual BOOL IsFirstInGroup() const;
    virtual BOOL IsLastInGroup() const;
    virtual void OnGlobalFontsChanged() {}

    // ---- drawing ----

    /// `images`, which may be null, is prepared for drawing.
    virtual void OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal = TRUE,
                        BOOL customizing = FALSE, BOOL highlighted = FALSE, BOOL drawBorder = TRUE,
                        BOOL grayDisabled = TRUE);
    /// As a line of a list of commands. Answers the width that it used.
    virtual int OnDrawOnCustomizeList(CDC* dc, const CRect& line, BOOL selected);
    /// The context has the text's colour already; `color` and `state` are for derived buttons.
    virtual void DrawButtonText(CDC* dc, const CString& text, CRect place, UINT format, COLORREF color, int state);
    void FillInterior(CDC* dc, const CRect& place, BOOL highlighted, BOOL menuImage = FALSE);
    virtual BOOL HasHotBorder() const { return TRUE; }

    // ---- the user; TRUE: the button has dealt with it, and the bar sends no command ----

    /// `delayed`: the mouse only rests on it, or a key has chosen it.
    virtual BOOL OnClick(CWnd* /*bar*/, BOOL /*delayed*/ = TRUE) { return FALSE; }
    virtual BOOL CanBePressedWhileDisabled() const { return FALSE; }
    virtual BOOL OnClickUp() { return FALSE; }
    virtual void OnClickCancelled() {}
    virtual void OnDblClk(CWnd* /*bar*/) {}
    virtual void OnCancelMode() {}
    virtual BOOL OnContextHelp(CWnd* /*bar*/) { return FALSE; }
    /// TRUE: it has set up the menu that customizes it.
    virtual BOOL OnCustomizeMenu(CMenu*) { return FALSE; }
    virtual void OnAddToCustomizePage() {}

    // ---- a control in the button's place ----

    virtual BOOL HasControlWindow() const { return FALSE; }
    virtual HWND GetHwnd() const { return nullptr; }
    /// TRUE: the bar passes the control's notification on to its owner.
    virtual BOOL NotifyCommand(int /*code*/) { return FALSE; }
    virtual HBRUSH OnCtlColor(CDC*, UINT /*kind*/) { return nullptr; }
    /// Its control, which never can be used while the bar can't.
    virtual void EnableWindow(BOOL enable = TRUE);
    virtual BOOL IsWindowVisible() const;
    virtual BOOL IsOwnerOf(HWND window) const;
    virtual BOOL HasFocus() const { return IsOwnerOf(::GetFocus()); }

    // ---- tooltips and screen readers ----

    /// TRUE: `tool` has a text, which the caller frees.
    virtual BOOL OnToolHitTest(const CWnd* bar, TOOLINFO* tool);
    virtual BOOL GetCustomToolTipText(CString&) { return FALSE; }
    /// TRUE: it has added its own tool.
    virtual BOOL OnUpdateToolTip(CWnd* /*bar*/, int /*index*/, CToolTipCtrl&, CString& /*text*/) { return FALSE; }
    virtual BOOL GetKeyboardShortcut(CString& text) const;
    virtual BOOL IsAccessible() const { return bVisible && !rect.IsRectEmpty() && !IsSeparator(); }
    virtual BOOL FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data);

    BOOL bUserImage = FALSE;  ///< it shows `iUserImage` instead of `iImage`
    UINT nCommandId = 0;
    UINT nStyle = 0;  ///< TBBS_ bits
    CString strText;
    BOOL bShowText = FALSE;
    BOOL bShowImage = TRUE;
    BOOL bWrap = FALSE;            ///< the row ends after it
    BOOL bWholeText = TRUE;        ///< else a menu item ends its text with dots
    BOOL bTextBelow = FALSE;       ///< on a horizontal bar
    CString strListLabel;          ///< for lists of commands in which the text alone would be ambiguous
    BOOL bFromCollection = FALSE;  ///< it is being dragged out of a list of commands
    DWORD_PTR dwItemData = 0;      ///< the program's
    CRect rect;                    ///< in the bar's client area
    CRect rectImageDrawn;          ///< where its image was drawn last
    int iImage = -1;
    int iUserImage = -1;
    BOOL bLocked = FALSE;          ///< its image is one of its bar's own
    BOOL bOverflowHidden = FALSE;  ///< it does not fit on its bar
    CSize sizeText;                ///< of the text below the image
    BOOL bNoInteriorFill = FALSE;
    BOOL bExtraBorder = FALSE;  ///< its bar grants the look's extra border
    BOOL bHorizontal = TRUE;    ///< as it was drawn last
    BOOL bVisible = TRUE;
    CWnd* pParentWnd = nullptr;

protected:
    /// Every field becomes what it is in a new button.
    void Initialize();

    /// What the look is told for a button that is drawn now.
    int DrawState(BOOL highlighted) const { return highlighted ? kHighlighted : IsDown() ? kPressed : kNormal; }
    /// Whether the button has the border of highlighted ones: a checked or disabled one looks as such.
    bool ShowsHotBorder(BOOL highlighted) const {
        return highlighted && !(nStyle & (TBBS_DISABLED | TBBS_CHECKED | TBBS_INDETERMINATE));
    }
    CSize GetExtraBorder() const;
    /// The tool whose icon takes the place of a standard image; null when there is none.
    CZavuUserTool* FindTool() const;
    /// Draws the image; `raised` lifts it over its shadow.
    void DrawImage(CDC* dc, CZavuToolBarImages& images, CPoint at, bool raised, bool gray, bool highlighted);
    static bool HasHotImageShadow();
    /// The label as it is to be drawn: its mnemonic shows only to who uses the keyboard.
    static CString WithCuesAsWanted(const CString& label);
    /// Puts the command's key, as it is now, behind the text.
    void UpdateShortcutText();
    /// Paints the button anew at once.
    void Redraw() const;
    void EnableControl(HWND control, BOOL enable) const;

private:
    struct Face;

    void Load(CArchive& archive);
    bool EndsGroupSeenFrom(int step) const;
    Face PlaceFace(CDC* dc, const CRect& place, CSize imageSize, BOOL customizing) const;
    void DrawHorizontalText(CDC* dc, const Face& face, COLORREF color, int state);
    void DrawVerticalText(CDC* dc, const CRect& place, const Face& face);
};
