#pragma once

#include <map>

#include "uilib/controls/pickers/colors/ColorBar.h"
#include "uilib/controls/pickers/popups/PickerMenuButton.h"

/// To the frame, when a palette opens. wParam: the command; lParam: a `CList<COLORREF, COLORREF>` to fill.
inline const UINT DOVAVUDAVE__GETDOCUMENTCOLORS = ::RegisterWindowMessage(u"DOVAVUDAVE__GETDOCUMENTCOLORS");

/// A toolbar button or menu item that drops a palette, and shows the chosen colour under its image. All buttons and
/// colour bars of a command have one colour; CLR_NONE is the automatic one.
class CZavuColorMenuButton : public CZavuPickerMenuButton {
    DECLARE_SERIAL(CZavuColorMenuButton)

public:
    /// The colour that was set last.
    static inline std::map<UINT, COLORREF> ColorsByCommand;

    CZavuColorMenuButton() = default;
    /// Without colours the palette shows the system's twenty.
    CZavuColorMenuButton(UINT command, LPCTSTR text, CZavuColors colors = {});

    void EnableAutomaticButton(LPCTSTR label, COLORREF automatic, BOOL enable = TRUE);
    void EnableOtherButton(LPCTSTR label, BOOL libraryDialog = TRUE, BOOL enable = TRUE);
    void EnableDocumentColors(LPCTSTR label, BOOL enable = TRUE);
    /// -1: the palette decides. The other two are for a palette that was torn off and docked.
    void SetColumns(int columns, int columnsDockedVertically = -1, int rowsDockedHorizontally = -1);

    /// With `notify` the command's other buttons and bars follow.
    virtual void SetColor(COLORREF color, BOOL notify = TRUE);
    COLORREF GetColor() const { return m_Color; }
    /// FALSE: the user has cancelled.
    virtual BOOL OpenColorDialog(COLORREF initial, COLORREF* result);

    CZavuPopupMenu* CreatePopupMenu() override;
    void CopyFrom(const CZavuToolbarButton& source) override;
    /// Without the chosen colour: a loaded button takes that of the others.
    void Serialize(CArchive& archive) override;
    void OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal = TRUE,
                BOOL customizing = FALSE, BOOL highlighted = FALSE, BOOL drawBorder = TRUE,
                BOOL grayDisabled = TRUE) override;

private:
    struct Options {
        CZavuColors colors;
        int columns = -1;
        int columnsDockedVertically = -1;
        int rowsDockedHorizontally = -1;
        BOOL hasAutomatic = FALSE;
        BOOL hasOther = FALSE;
        BOOL hasDocumentColors = FALSE;
        CString automaticLabel;
        CString otherLabel;
        CString documentLabel;
        COLORREF automatic = 0;
        BOOL systemDialog = FALSE;
    };

    CZavuColors AskForDocumentColors() const;
    void DrawStripe(CDC* dc, CRect stripe, bool raised) const;

    COLORREF m_Color = CLR_NONE;
    Options m_options;
};
