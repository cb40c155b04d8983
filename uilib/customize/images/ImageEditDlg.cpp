/*
 * Lets the user paint a small image, with a toolbar of tools, a colour bar and a preview at actual
 * size. The parts are built when the dialog opens, at the places of controls in its template. Tool
 * and colour commands are passed on to the paint area, which holds the current tool, and idle
 * updates bring the toolbar into line with it. Clear and paste write straight into the caller's
 * bitmap and nothing here keeps its former content, so a caller that must be able to cancel hands
 * over a copy, as OnEditImage does.
 */
#include "uilib/customize/images/ImageEditDlg.h"

#include <algorithm>
#include <utility>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/windows/transfer/Clipboard.h"
#include "uilib/customize/res/resource.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/images/BitmapContext.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/res/resource.h"

IMPLEMENT_DYNAMIC(CZavuImageEditDlg, CZavuDialog)

BEGIN_MESSAGE_MAP(CZavuImageEditDlg, CZavuDialog)
ON_WM_PAINT()
ON_MESSAGE(WM_KICKIDLE, OnIdle)
ON_MESSAGE(WM_IDLEUPDATECMDUI, OnIdle)
ON_COMMAND_RANGE(ID_ZAVU_TOOL_FILL, ID_ZAVU_TOOL_ELLIPSE, OnTool)
ON_UPDATE_COMMAND_UI_RANGE(ID_ZAVU_TOOL_FILL, ID_ZAVU_TOOL_ELLIPSE, OnUpdateTool)
ON_COMMAND(ID_ZAVU_IMAGE_CLEAR, OnToolClear)
ON_COMMAND(ID_ZAVU_IMAGE_COPY, OnToolCopy)
ON_COMMAND(ID_ZAVU_IMAGE_PASTE, OnToolPaste)
ON_UPDATE_COMMAND_UI(ID_ZAVU_IMAGE_PASTE, OnUpdateToolPaste)
END_MESSAGE_MAP()

namespace {

// Has to equal kBackground in ButtonAppearanceDlg.cpp, the grey laid behind a picture to be
// edited; otherwise the preview would show that grey as paint.
constexpr COLORREF kTransparent = RGB(192, 192, 192);

/// By their commands, from ID_ZAVU_TOOL_FILL on.
constexpr std::array kTools = {CImagePaintArea::fill, CImagePaintArea::pencil,    CImagePaintArea::pickColor,
                               CImagePaintArea::line, CImagePaintArea::rectangle, CImagePaintArea::ellipse};

int ToolOf(UINT command) {
    // Not checked here: the ranges in the message map keep the command within the table, which
    // must follow the order of the identifiers. ID_ZAVU_TOOL_FILL + 3 gives the line.
    return kTools[command - ID_ZAVU_TOOL_FILL];
}

}  // namespace

CZavuImageEditDlg::CZavuImageEditDlg(CBitmap* bitmap, CWnd* parent, int bitsPerPixel)
    : CZavuDialog(IDD_ZAVU_EDIT_BUTTON_IMAGE, parent), m_pBitmap(bitmap) {
    m_bLibraryTemplate = true;
    BITMAP record{};
    ::GetObject(*bitmap, sizeof record, &record);
    m_sizeImage = CSize(record.bmWidth, record.bmHeight);
    // The caller's depth wins over the bitmap's: a 32-bit bitmap for a strip of 4 bits per pixel
    // still gets the small palette in CreateColors.
    m_nBitsPerPixel = bitsPerPixel == -1 ? record.bmBitsPixel : bitsPerPixel;
    EnableVisualManagerStyle(GlobalData().bStdDialogsUseVisualManager, TRUE);
}

void CZavuImageEditDlg::DoDataExchange(CDataExchange* exchange) {
    CZavuDialog::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_ZAVU_IMAGE_COLORS, m_wndColorsPlace);
    DDX_Control(exchange, IDC_ZAVU_IMAGE_TOOLS, m_wndToolsPlace);
    DDX_Control(exchange, IDC_ZAVU_IMAGE_PREVIEW, m_wndPreviewPlace);
    DDX_Control(exchange, IDC_ZAVU_PAINT_AREA, m_wndPaintArea);
}

// ---- its parts ----

BOOL CZavuImageEditDlg::OnInitDialog() {
    CZavuDialog::OnInitDialog();
    // PlaceParts comes last because it measures the colour bar that CreateColors makes. The base
    // class must have attached the placeholders before.
    CreateTools();
    CreateColors();
    PlaceParts();
    return TRUE;
}

CRect CZavuImageEditDlg::PlaceOf(CWnd& placeholder) const {
    CRect place;
    placeholder.GetClientRect(&place);
    placeholder.MapWindowPoints(const_cast<CZavuImageEditDlg*>(this), &place);
    return place;
}

void CZavuImageEditDlg::CreateTools() {
    constexpr int kColumns = 3;
    constexpr UINT kBarId = 0xE800;
    const CZavuLocalResource resources;
    m_wndToolsPlace.ShowWindow(SW_HIDE);
    CRect place = PlaceOf(m_wndToolsPlace);
    m_wndTools.SetLargeIcons(FALSE);
    m_wndTools.bRouteCommandsViaFrame = FALSE;
    m_wndTools.Create(this, WS_CHILD | WS_VISIBLE | CBRS_ALIGN_TOP | CBRS_HIDE_INPLACE, kBarId);
    m_wndTools.InheritVisualManagerStyle(this);
    m_wndTools.LoadToolBar(IDR_ZAVU_IMAGE_TOOLS, 0, 0, TRUE, 0, 0,
                           GlobalData().HasHighColorImages() ? IDB_ZAVU_IMAGE_TOOLS_HOT : 0);
    m_wndTools.SetBarStyle((m_wndTools.GetBarStyle() | CBRS_TOOLTIPS | CBRS_FLYBY) & ~(CBRS_GRIPPER | CBRS_BORDER_ANY));
    m_wndTools.SetOwner(this);
    const int width = kColumns * m_wndTools.GetButtonSize().cx;
    // Full height at first, so the buttons have room to wrap three to a row; the true height is
    // then read from the last button once it is in place.
    m_wndTools.SetWindowPos(&wndTop, 0, 0, width, place.Height(), SWP_NOACTIVATE);
    m_wndTools.WrapToolBar(width);
    m_wndTools.AdjustLocations();
    const CSize size(width, m_wndTools.GetButton(m_wndTools.GetCount() - 1)->rect.bottom);
    const CSize room = place.Size() - size;
    // Centred: 11 spare pixels put the bar 5 in. Where the bar is larger than its place, the max
    // keeps it at the corner.
    place = CRect(place.TopLeft() + CSize(std::max<int>(0, room.cx / 2), std::max<int>(0, room.cy / 2)), size);
    m_wndTools.MoveWindow(&place);
}

void CZavuImageEditDlg::CreateColors() {
    constexpr int kFullColors = 8;
    m_wndColorsPlace.ShowWindow(SW_HIDE);
    const CRect place = PlaceOf(m_wndColorsPlace);
    // The colour bar takes over this identifier, by which OnCommand recognises it, so the
    // placeholder must give it up.
    m_wndColorsPlace.SetDlgCtrlID(-1);
    if (m_nBitsPerPixel > kFullColors) {
        m_wndColors.SetVertMargin(1);
        m_wndColors.SetHorzMargin(1);
        m_wndColors.EnableOtherButton(u"Other");
        m_wndColors.CreateControl(this, place, IDC_ZAVU_IMAGE_COLORS, 5);
    } else {
        // Without the four in the middle, which change with the system's scheme.
        CZavuColors colors;
        CZavuColorBar::InitColors(nullptr, colors);
        colors.erase(colors.begin() + 8, colors.begin() + 12);
        CPalette palette;
        // LOGPALETTE already includes one entry, so one is spare: 16 colours need 4 + 16 * 4 = 68
        // bytes and get 72.
        std::vector<std::byte> record(sizeof(LOGPALETTE) + colors.size() * sizeof(PALETTEENTRY));
        auto* const entries = reinterpret_cast<LOGPALETTE*>(record.data());
        entries->palVersion = 0x300;
        entries->palNumEntries = static_cast<WORD>(colors.size());
        std::ranges::transform(colors, entries->palPalEntry, [](COLORREF color) {
            return PALETTEENTRY{GetRValue(color), GetGValue(color), GetBValue(color), 0};
        });
        palette.CreatePalette(entries);
        m_wndColors.CreateControl(this, place, IDC_ZAVU_IMAGE_COLORS, 4, &palette);
    }
    m_wndColors.SetColor(RGB(0, 0, 0));
}

void CZavuImageEditDlg::PlaceParts() {
    constexpr int kPreviewMargin = 4;
    constexpr int kGap = 10;
    CRect area;
    m_wndPaintArea.GetWindowRect(&area);
    ScreenToClient(&area);
    CRect colors;
    m_wndColors.GetWindowRect(&colors);
    ScreenToClient(&colors);
    // Made square if the gap to the colours remains: at a scale of 1, an area of 100 by 150 from
    // 10 needs them beyond 10 + 150 + 10 = 170.
    if (area.Width() < area.Height() && area.left + area.Height() + GlobalData().Scale(kGap) < colors.left) {
        area.right = area.left + area.Height();
        m_wndPaintArea.MoveWindow(&area);
    }
    m_wndPaintArea.SetBitmap(m_pBitmap);
    m_wndPaintArea.ModifyStyle(WS_TABSTOP, 0);
    const CRect place = PlaceOf(m_wndPreviewPlace);
    const CSize room = place.Size() - m_sizeImage;
    // Unscaled and centred: an image 16 wide in a place of 40 starts 12 in.
    m_rectPreview = CRect(place.TopLeft() + CSize(room.cx / 2, room.cy / 2), m_sizeImage);
    m_rectPreviewFrame = m_rectPreview;
    m_rectPreviewFrame.InflateRect(GlobalData().Scale(kPreviewMargin), GlobalData().Scale(kPreviewMargin));
}

void CZavuImageEditDlg::OnPaint() {
    CPaintDC dc(this);
    CZavuGlobalData& data = GlobalData();
    const bool isThemed = IsVisualManagerStyle();
    dc.FillRect(&m_rectPreviewFrame, isThemed ? &data.brBarFace : &data.brBtnFace);
    {
        // The block ends the context, so the bitmap isn't left selected. Grey pixels aren't
        // copied, and the fill above shows through.
        CZavuBitmapContext image(*m_pBitmap);
        CZavuToolBarImages::TransparentBlt(dc, m_rectPreview.left, m_rectPreview.top, m_sizeImage.cx, m_sizeImage.cy,
                                           &image, 0, 0, kTransparent);
    }
    dc.Draw3dRect(&m_rectPreviewFrame, isThemed ? data.clrBarHilite : data.clrBtnHilite,
                  isThemed ? data.clrBarShadow : data.clrBtnShadow);
    const COLORREF color =
        isThemed ? CZavuVisualManager::GetInstance()->GetToolTipFrameColor() : COLORREF{data.clrBtnShadow};
    for (const CWnd* const bar : std::initializer_list<const CWnd*>{&m_wndTools, &m_wndColors}) {
        CRect frame;
        bar->GetWindowRect(&frame);
        ScreenToClient(&frame);
        frame.InflateRect(1, 1);
        dc.Draw3dRect(&frame, color, color);
    }
}

// ---- tools and colours ----

LRESULT CZavuImageEditDlg::OnIdle(WPARAM, LPARAM) {
    // Leads to OnUpdateTool and OnUpdateToolPaste. Without it the checked tool would lag behind
    // OnColorPicked and paste behind the clipboard.
    m_wndTools.UpdateButtons(this, TRUE);
    return 0;
}

void CZavuImageEditDlg::OnTool(UINT id) {
    m_wndPaintArea.SetTool(ToolOf(id));
}

void CZavuImageEditDlg::OnUpdateTool(CCmdUI* ui) {
    ui->Enable(TRUE);
    ui->SetCheck(m_wndPaintArea.GetTool() == ToolOf(ui->m_nID));
}

BOOL CZavuImageEditDlg::OnCommand(WPARAM wParam, LPARAM lParam) {
    if (LOWORD(wParam) == IDC_ZAVU_IMAGE_COLORS) {
        m_wndPaintArea.SetColor(m_wndColors.GetColor());
        return TRUE;
    }
    return CZavuDialog::OnCommand(wParam, lParam);
}

void CZavuImageEditDlg::OnColorPicked(COLORREF color) {
    m_wndColors.SetColor(color);
    m_wndPaintArea.SetColor(color);
    m_wndPaintArea.SetTool(CImagePaintArea::pencil);
}

// ---- the whole image ----

void CZavuImageEditDlg::OnToolClear() {
    const CRect whole(CPoint(), m_sizeImage);
    // Button face, not kTransparent, stands for erased here; Paint in ButtonAppearanceDlg.cpp
    // clears both.
    CZavuBitmapContext(*m_pBitmap).FillRect(&whole, &GlobalData().brBtnFace);
    m_wndPaintArea.Invalidate();
    OnImageChanged();
}

bool CZavuImageEditDlg::Copy() {
    CBitmap copy;
    // The clipboard takes ownership of what it gets, so it is given a copy and m_pBitmap stays the
    // caller's.
    if (!copy.Attach(CZavuDrawManager::CreateBitmap32(m_sizeImage))) {
        return false;
    }
    {
        CZavuBitmapContext image(*m_pBitmap);
        CZavuBitmapContext target(copy);
        target.BitBlt(0, 0, m_sizeImage.cx, m_sizeImage.cy, &image, 0, 0, SRCCOPY);
    }
    // BitBlt may bring over an alpha of 0, and a program that heeds alpha would paste an invisible
    // picture.
    CZavuDrawManager::SetAlphaInRect(CRect(CPoint(), m_sizeImage), copy, 255);
    if (!::OpenClipboard(m_hWnd)) {
        return false;
    }
    const bool isCopied = ::EmptyClipboard() && ::SetClipboardData(CF_BITMAP, copy);
    ::CloseClipboard();
    // The system owns the handle now, so the destructor must not delete it. After a failure it
    // still does.
    if (isCopied) {
        copy.Detach();
    }
    return isCopied;
}

void CZavuImageEditDlg::OnToolCopy() {
    if (!Copy()) {
        AfxMessageBox(LibraryString(IDS_ZAVU_CANNOT_COPY_BITMAP));
    }
}

void CZavuImageEditDlg::OnUpdateToolPaste(CCmdUI* ui) {
    ui->Enable(::IsClipboardFormatAvailable(CF_BITMAP));
}

bool CZavuImageEditDlg::Paste() {
    if (!::OpenClipboard(m_hWnd)) {
        return false;
    }
    // The clipboard keeps this handle: it isn't deleted here and must be used before
    // CloseClipboard.
    const auto pasted = static_cast<HBITMAP>(::GetClipboardData(CF_BITMAP));
    BITMAP record{};
    const bool isBitmap = pasted && ::GetObject(pasted, sizeof record, &record) != 0;
    if (isBitmap) {
        const CRect whole(CPoint(), m_sizeImage);
        CZavuBitmapContext image(*m_pBitmap);
        CZavuBitmapContext source(pasted);
        // Comes after the test, so a failed paste leaves the image alone. The fill remains around
        // a smaller picture and under its grey pixels.
        image.FillRect(&whole, &GlobalData().brBtnFace);
        const CSize size(std::min<int>(record.bmWidth, m_sizeImage.cx), std::min<int>(record.bmHeight, m_sizeImage.cy));
        // Not scaled: a 10 by 10 picture in a 16 by 16 image lands 3 in, and of 32 by 32 the top
        // left 16 by 16 is taken.
        CZavuToolBarImages::TransparentBlt(image, (m_sizeImage.cx - size.cx) / 2, (m_sizeImage.cy - size.cy) / 2,
                                           size.cx, size.cy, &source, 0, 0, kTransparent);
    }
    ::CloseClipboard();
    return isBitmap;
}

void CZavuImageEditDlg::OnToolPaste() {
    if (!Paste()) {
        // The clipboard is closed again by now, so the open message box doesn't keep it from other
        // programs.
        AfxMessageBox(LibraryString(IDS_ZAVU_CANNOT_PASTE_BITMAP));
        return;
    }
    m_wndPaintArea.Invalidate();
    OnImageChanged();
}
