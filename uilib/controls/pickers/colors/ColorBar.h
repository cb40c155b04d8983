#pragma once

#include <vector>

#include "uilib/controls/pickers/popups/PickerBar.h"
#include "uilib/foundation/GlobalData.h"

class CPalette;
class CZavuColorMenuButton;
class CZavuPopupOwner;
class CZavuToolBarColorButton;

using CZavuColors = std::vector<COLORREF>;

void WriteColors(CArchive& archive, const CZavuColors& colors);
CZavuColors ReadColors(CArchive& archive);

/// A grid of colours to choose from, with optional rows: "automatic" above; the document's colours and "other" below.
/// CLR_NONE stands for the automatic colour. An empty label leaves its row out.
///
/// The choice goes to the button or the `CZavuPopupOwner` that its popup belongs to; without a popup, the bar's owner
/// gets the command.
class CZavuColorBar : public CZavuPickerBar {
    DECLARE_SERIAL(CZavuColorBar)

public:
    CZavuColorBar() : CZavuPickerBar(0) {}
    /// For a popup. Counts of 0 or less are the bar's to choose.
    CZavuColorBar(CZavuColors colors, COLORREF selected, LPCTSTR automaticLabel, LPCTSTR otherLabel,
                  LPCTSTR documentLabel, CZavuColors documentColors, int columns, int rowsDockedHorizontally,
                  int columnsDockedVertically, COLORREF automatic, UINT command);
    /// A dockable bar with the other's colours.
    CZavuColorBar(const CZavuColorBar& source, UINT command);

    /// A bar that has no colours yet takes the counts, and the palette's colours; null: the system's twenty.
    virtual BOOL Create(CWnd* parent, DWORD style, UINT id, CPalette* palette, int columns = 0,
                        int rowsDockedHorizontally = 0, int columnsDockedVertically = 0);
    BOOL Create(CWnd* parent, DWORD style = kDefaultStyle, UINT id = AFX_IDW_TOOLBAR) override {
        return Create(parent, style, id, nullptr);
    }
    /// A control whose square cells fill the rectangle; `id` is its command.
    virtual BOOL CreateControl(CWnd* parent, const CRect& place, UINT id, int columns = -1,
                               CPalette* palette = nullptr);
    /// Answers how many there are.
    static int InitColors(CPalette* palette, CZavuColors& colors);
    // Screens here have no palette: these answer FALSE and null, as they do on every screen of more than 256 colours.
    static BOOL CreatePalette(const CZavuColors& colors, CPalette& palette);
    CPalette* SelectPalette(CDC*) { return nullptr; }

    void EnableAutomaticButton(LPCTSTR label, COLORREF automatic, BOOL enable = TRUE);
    void EnableOtherButton(LPCTSTR label, BOOL libraryDialog = TRUE, BOOL enable = TRUE);
    void SetVertMargin(int margin);
    void SetHorzMargin(int margin);
    void SetColor(COLORREF color);
    COLORREF GetColor() const { return m_clrSelected; }

    /// Columns by rows, of the palette alone.
    CSize GetColumnsAndRows(BOOL vertical) const;
    /// Of all that is not the palette.
    int GetExtraHeight(int columns) const;
    void FitCellsToClient(BOOL square, BOOL center);

    CSize CalcSize(BOOL vertical) override;
    void AdjustLocations() override;
    BOOL OnClick(CZavuToolbarButton* button) override;
    BOOL OnKey(UINT key) override;
    void OnUpdateCmdUI(CFrameWnd* target, BOOL disableIfNoHandler) override;
    /// Neither the chosen colour nor the document's.
    void Serialize(CArchive& archive) override;

    bool m_bSystemDialog = false;  ///< "other" opens the system's dialog instead of the library's

protected:
    /// FALSE: the user has cancelled.
    virtual BOOL OpenColorDialog(COLORREF initial, COLORREF& result);
    /// Makes the buttons anew.
    virtual void Rebuild();
    bool HasOwnerControl() const override { return GetPopupOwner() != nullptr; }

    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    UINT OnGetDlgCode() { return DLGC_WANTARROWS; }
    void OnKeyDown(UINT key, UINT repeats, UINT flags);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point);
    DECLARE_MESSAGE_MAP()

private:
    class Placer;

    CZavuPopupOwner* GetPopupOwner() const;
    CZavuColorMenuButton* GetMenuButton() const;
    CZavuToolBarColorButton* GetColorButton(int index) const;
    int GetTextRowHeight() const { return m_sizeCell.cy * 3 / 2; }
    bool ShowsDocumentColors() const { return m_bPopupContent || IsFloating(); }
    bool HasDocumentColors() const { return !m_strDocument.IsEmpty() && !m_documentColors.empty(); }
    void MarkSelected();
    /// False: there is none, or the bar is gone.
    bool AskForOtherColor(int buttonIndex, COLORREF& color);
    void Deliver(COLORREF color);
    bool IsInFrame();
    void FocusFrame();

    CZavuColors m_colors;
    CZavuColors m_documentColors;
    MousePress<int> m_buttonPress;
    COLORREF m_clrSelected = CLR_NONE;
    COLORREF m_clrAutomatic = CLR_NONE;
    CString m_strAutomatic;
    CString m_strOther;
    CString m_strDocument;
    int m_nColumns = 0;
    int m_nRowsDockedHorizontally = 0;
    int m_nColumnsDockedVertically = 0;
    CSize m_sizeCell{1, 1};
    CSize m_sizeMargin{GlobalData().Scale(4), GlobalData().Scale(4)};
    CSize m_sizeOffset{0, 0};  ///< beside the margins, where the cells are centred
    bool m_bStandAlone = true;
    bool m_bPopupContent = false;
    bool m_bEnabled = true;
};
