#pragma once

#include "platform/app/controls/Static.h"
#include "uilib/controls/dialogs/Dialog.h"
#include "uilib/controls/pickers/colors/ColorBar.h"
#include "uilib/customize/images/ImagePaintArea.h"

/// The tools of the image editor: a toolbar without any room between its rows.
class CZavuImageEditorPaletteBar : public CZavuToolBar {
public:
    int GetRowHeight() const override { return GetButtonSize().cy; }
    BOOL IsShownInToolbarsList() const override { return FALSE; }
};

/// Lets the user paint a small picture pixel by pixel. The bitmap changes at once: after IDCANCEL it is the caller's to
/// throw away.
class CZavuImageEditDlg : public CZavuDialog {
    DECLARE_DYNAMIC(CZavuImageEditDlg)

public:
    /// With 8 bits per pixel or less there are sixteen colours; -1: as many bits as the bitmap has.
    explicit CZavuImageEditDlg(CBitmap* bitmap, CWnd* parent = nullptr, int bitsPerPixel = -1);
    ~CZavuImageEditDlg() override { DestroyWindow(); }

    // For the paint area.
    void OnColorPicked(COLORREF color);
    void OnImageChanged() { InvalidateRect(&m_rectPreviewFrame, FALSE); }

    BOOL OnInitDialog() override;

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
    void OnPaint();
    void OnTool(UINT id);
    void OnUpdateTool(CCmdUI* ui);
    void OnToolClear();
    void OnToolCopy();
    void OnToolPaste();
    void OnUpdateToolPaste(CCmdUI* ui);
    LRESULT OnIdle(WPARAM, LPARAM);
    DECLARE_MESSAGE_MAP()

private:
    CRect PlaceOf(CWnd& placeholder) const;
    void CreateTools();
    void CreateColors();
    void PlaceParts();
    bool Copy();
    bool Paste();

    CStatic m_wndColorsPlace;
    CStatic m_wndToolsPlace;
    CStatic m_wndPreviewPlace;
    CImagePaintArea m_wndPaintArea{this};
    CBitmap* m_pBitmap;
    CSize m_sizeImage;
    int m_nBitsPerPixel;
    CRect m_rectPreviewFrame;
    CRect m_rectPreview;
    CZavuImageEditorPaletteBar m_wndTools;
    CZavuColorBar m_wndColors;
};
