/*
 * Lets the user choose how one toolbar button or menu command looks: image, text or both, with the
 * standard image or one drawn into a strip. The button's state is copied into fields when the
 * dialog opens, the handlers change those fields and enable controls to match, and OnOK checks
 * them and writes them back. A choice in the image list arrives as a click, which keeps m_nImage
 * in step. Drawing goes through Paint, which has a separate bitmap edited and its erased parts
 * made transparent before the strip gets it.
 */
#include "uilib/customize/images/ButtonAppearanceDlg.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/base/Exception.h"
#include "uilib/controls/dialogs/Direction.h"
#include "uilib/customize/ToolbarCustomize.h"
#include "uilib/customize/images/ImageEditDlg.h"
#include "uilib/customize/res/resource.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/images/BitmapContext.h"
#include "uilib/toolbars/ImagePass.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/commands/CommandManager.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/commands/UserToolsManager.h"
#include "uilib/toolbars/res/resource.h"

BEGIN_MESSAGE_MAP(CButtonAppearanceDlg, CDialog)
ON_WM_CREATE()
ON_WM_PAINT()
ON_BN_CLICKED(IDC_ZAVU_NEW_IMAGE, OnNewImage)
ON_BN_CLICKED(IDC_ZAVU_EDIT_IMAGE, OnEditImage)
ON_BN_CLICKED(IDC_ZAVU_USER_IMAGES, OnImageListSelect)
ON_BN_CLICKED(IDC_ZAVU_IMAGE_ONLY, OnImageOnly)
ON_BN_CLICKED(IDC_ZAVU_TEXT_ONLY, OnTextOnly)
ON_BN_CLICKED(IDC_ZAVU_IMAGE_AND_TEXT, OnImageAndText)
ON_BN_CLICKED(IDC_ZAVU_USE_USER_IMAGE, OnUserImage)
ON_BN_CLICKED(IDC_ZAVU_USE_DEFAULT_IMAGE, OnDefaultImage)
END_MESSAGE_MAP()

namespace {

/// What pictures have behind them while they are edited.
constexpr COLORREF kBackground = RGB(192, 192, 192);

}  // namespace

BOOL EditButtonAppearance(CZavuToolbarButton* button, CZavuToolBarImages* userImages, CWnd* parent, BOOL menuStyle) {
    // Over the sheet, which then keeps itself and its frame out of use.
    CWnd* const owner = g_pActiveCustomizeSheet ? g_pActiveCustomizeSheet : parent;
    return CButtonAppearanceDlg(button, userImages, owner, 0, menuStyle).DoModal() == IDOK;
}

CButtonAppearanceDlg::CButtonAppearanceDlg(CZavuToolbarButton* button, CZavuToolBarImages* userImages, CWnd* parent,
                                           int firstImage, BOOL menuMode)
    : CDialog(IDD_ZAVU_BUTTON_APPEARANCE, parent),
      m_pButton(button),
      m_pUserImages(userImages),
      m_nFirstImage(firstImage),
      m_nImage(button->GetImage()),
      m_bShowImage(button->bShowImage &&
                   !(menuMode && GetCommandManager()->IsMenuItemWithoutImage(button->nCommandId))),
      m_bShowText(menuMode || button->bTextBelow || button->bShowText),
      m_bMenuMode(menuMode),
      m_pUserTool(FindUserTool(button->nCommandId)) {
    // Set in the body because it needs m_pUserTool, which is initialised last. A button with
    // neither a tool nor a standard image starts on the user's images.
    m_bUserImage = button->bUserImage || (!m_pUserTool && GetStandardImage() < 0);
}

int CButtonAppearanceDlg::GetStandardImage() const {
    return m_pButton ? LookupCommandImage(m_pButton->nCommandId) : -1;
}

void CButtonAppearanceDlg::DoDataExchange(CDataExchange* exchange) {
    CDialog::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_ZAVU_USE_DEFAULT_IMAGE, m_btnDefaultImage);
    DDX_Control(exchange, IDC_ZAVU_USE_USER_IMAGE, m_btnUserImage);
    DDX_Control(exchange, IDC_ZAVU_DEFAULT_IMAGE, m_wndDefaultImage);
    DDX_Control(exchange, IDC_ZAVU_BUTTON_TEXT, m_wndText);
    DDX_Control(exchange, IDC_ZAVU_NEW_IMAGE, m_btnNew);
    DDX_Control(exchange, IDC_ZAVU_USER_IMAGES, m_wndImages);
    DDX_Control(exchange, IDC_ZAVU_EDIT_IMAGE, m_btnEdit);
    DDX_Text(exchange, IDC_ZAVU_BUTTON_TEXT, m_strText);
    DDX_Text(exchange, IDC_ZAVU_COMMAND_DESCRIPTION, m_strDescription);
}

int CButtonAppearanceDlg::OnCreate(LPCREATESTRUCT create) {
    FollowProgramDirection(*this);
    return CDialog::OnCreate(create);
}

BOOL CButtonAppearanceDlg::OnInitDialog() {
    CDialog::OnInitDialog();
    if (m_pUserImages) {
        m_wndImages.SetImages(m_pUserImages);
        RebuildImageList();
        m_wndImages.SelectButtonByImage(m_bUserImage ? m_nImage : -1);
    } else {
        m_wndImages.EnableWindow(FALSE);
        m_btnUserImage.EnableWindow(FALSE);
        if (m_nImage < 0) {
            // EnableControls leaves these two alone, so they stay disabled while the dialog is
            // open.
            GetDlgItem(IDC_ZAVU_IMAGE_ONLY)->EnableWindow(FALSE);
            GetDlgItem(IDC_ZAVU_IMAGE_AND_TEXT)->EnableWindow(FALSE);
        }
    }
    const bool isUserImage = m_bUserImage && !m_pButton->bLocked;
    m_btnUserImage.SetCheck(isUserImage);
    m_btnDefaultImage.SetCheck(!isUserImage);
    if (!m_bShowImage) {
        m_bShowText = TRUE;
    }
    CheckRadioButton(IDC_ZAVU_IMAGE_ONLY, IDC_ZAVU_IMAGE_AND_TEXT,
                     !m_bShowImage ? IDC_ZAVU_TEXT_ONLY
                     : m_bShowText ? IDC_ZAVU_IMAGE_AND_TEXT
                                   : IDC_ZAVU_IMAGE_ONLY);
    m_strText = BeforeTab(m_pButton->strText);
    // The tab stays with the shortcut: of "Copy", tab, "Ctrl+C" the user edits "Copy", and OnOK
    // appends the rest unchanged.
    m_strShortcut = m_pButton->strText.Mid(m_strText.GetLength());
    if (const CFrameWnd* const frame = TopLevelFrameOf(m_pParentWnd)) {
        frame->GetMessageString(m_pButton->nCommandId, m_strDescription);
    }
    if (m_bMenuMode || m_pButton->bTextBelow) {
        GetDlgItem(IDC_ZAVU_IMAGE_ONLY)->EnableWindow(FALSE);
    }
    constexpr int kLargestImage = 16;
    m_wndDefaultImage.GetWindowRect(&m_rectDefaultImage);
    ScreenToClient(&m_rectDefaultImage);
    const CSize image = CZavuToolBar::sizeDefaultImage;
    // At most 16 each way before scaling: a 24 by 20 default image is previewed at 16 by 16.
    m_rectDefaultImage =
        CRect(m_rectDefaultImage.TopLeft(), CSize(GlobalData().ScaleRounded(std::min<int>(image.cx, kLargestImage)),
                                                  GlobalData().ScaleRounded(std::min<int>(image.cy, kLargestImage))));
    // Needs m_rectDefaultImage, which it invalidates. UpdateData follows because the exchange in
    // CDialog::OnInitDialog ran while the strings were still empty.
    EnableControls();
    UpdateData(FALSE);
    return TRUE;
}

// ---- what the controls say ----

void CButtonAppearanceDlg::RebuildImageList() {
    // The list holds bare pointers to these buttons, so it must let go of them before clear
    // destroys them.
    m_wndImages.RemoveButtons();
    m_listButtons.clear();
    for (int image = m_nFirstImage; image < m_pUserImages->GetCount(); ++image) {
        m_listButtons.push_back(std::make_unique<CZavuToolbarButton>(0, image));
        m_wndImages.AddButton(m_listButtons.back().get());
    }
}

// Works from the fields, so handlers must set them before the call.
void CButtonAppearanceDlg::EnableControls() {
    const bool isLocked = !m_pButton || m_pButton->bLocked;
    const bool hasList = m_bShowImage && m_pUserImages && !isLocked;
    m_wndText.EnableWindow(m_bShowText && !m_bLockTexts && !(m_bMenuMode && m_pUserTool));
    m_wndImages.EnableWindow(hasList && m_bUserImage);
    m_btnNew.EnableWindow(hasList && m_bUserImage);
    m_btnEdit.EnableWindow(hasList && m_bUserImage && m_nImage >= 0);
    m_btnUserImage.EnableWindow(hasList);
    // A user tool can go back to its own icon even when locked or without an image; another
    // command needs a standard image to return to.
    m_btnDefaultImage.EnableWindow(m_pUserTool || (m_bShowImage && GetStandardImage() >= 0 && !isLocked));
    InvalidateRect(&m_rectDefaultImage);
}

void CButtonAppearanceDlg::ShowParts(BOOL image, BOOL text) {
    m_bShowImage = image;
    m_bShowText = text;
    EnableControls();
}

void CButtonAppearanceDlg::OnUserImage() {
    // The former choice is dropped, so OK refuses to show an image until the user picks one.
    // SelectButton below may send a click, after which OnImageListSelect stores -1 again.
    m_nImage = -1;
    m_bUserImage = TRUE;
    m_btnDefaultImage.SetCheck(BST_UNCHECKED);
    EnableControls();
    m_wndImages.SelectButton(nullptr);
}

void CButtonAppearanceDlg::OnDefaultImage() {
    m_nImage = m_pButton ? m_pButton->GetImage() : -1;
    m_bUserImage = FALSE;
    m_btnUserImage.SetCheck(BST_UNCHECKED);
    EnableControls();
}

void CButtonAppearanceDlg::OnImageListSelect() {
    const CZavuToolbarButton* const selected = m_wndImages.GetSelectedButton();
    m_nImage = selected ? selected->GetImage() : -1;
    // The list's enabled state stands for the other conditions, which EnableControls applied to
    // it.
    m_btnEdit.EnableWindow(m_nImage >= 0 && m_wndImages.IsWindowEnabled());
}

void CButtonAppearanceDlg::OnPaint() {
    // Built before the early returns: without BeginPaint the window stays invalid and Windows
    // keeps sending WM_PAINT.
    CPaintDC dc(this);
    if (!m_pButton) {
        return;
    }
    if (m_pUserTool) {
        m_pUserTool->DrawToolIcon(&dc, m_rectDefaultImage);
        return;
    }
    CZavuToolBarImages& images = CZavuToolBar::imagesShared;
    const CZavuImagePass pass(&images, m_rectDefaultImage.Size());
    if (m_pButton->bLocked) {
        // A locked button draws itself, forced for this one drawing to image without text, from
        // its toolbar's locked strip or, without a toolbar, the shared one.
        const CZavuScopedValue text(m_pButton->bShowText, FALSE);
        const CZavuScopedValue image(m_pButton->bShowImage, TRUE);
        auto* const bar = dynamic_cast<CZavuToolBar*>(m_pButton->pParentWnd);
        m_pButton->OnDraw(&dc, m_rectDefaultImage, bar ? &bar->imagesLocked : &images, TRUE, FALSE, FALSE, FALSE);
    } else if (m_bShowImage && GetStandardImage() >= 0) {
        images.Draw(&dc, m_rectDefaultImage.left, m_rectDefaultImage.top, GetStandardImage());
    }
}

// ---- images of the user's own ----

template <class Work>
void CButtonAppearanceDlg::Guard(Work work) {
    // Exceptions of other types pass through. Unwinding has destroyed the work's bitmaps and
    // contexts before the message box opens.
    try {
        work();
    } catch (const CException&) {
        AfxMessageBox(LibraryString(IDS_ZAVU_TOOLBAR_INTERNAL_ERROR));
    } catch (const std::exception&) {
        AfxMessageBox(LibraryString(IDS_ZAVU_TOOLBAR_INTERNAL_ERROR));
    }
}

bool CButtonAppearanceDlg::Paint(CBitmap& bitmap) {
    const int bits = m_pUserImages->GetBitsPerPixel();
    const bool isDone = g_pActiveCustomizeSheet ? g_pActiveCustomizeSheet->EditButtonImage(this, &bitmap, bits)
                                                : CZavuImageEditDlg(&bitmap, this, bits).DoModal() == IDOK;
    if (isDone) {
        const CRect whole(CPoint(), m_pUserImages->GetImageSize());
        // GDI drawing tends to leave alpha at 0, so the picture is made opaque first. The clearing
        // must follow, or erased pixels would turn opaque again.
        CZavuDrawManager::SetAlphaInRect(whole, bitmap, 255);
        // The editor stores what the user erases in the colour of buttons.
        for (const COLORREF clear : {kBackground, COLORREF{GlobalData().clrBtnFace}}) {
            // Erased means either the grey that OnEditImage lays behind a picture or the button
            // face that OnNewImage starts from. Paint in exactly these colours turns transparent
            // too.
            CZavuDrawManager::ClearColorInRect(whole, bitmap, clear);
        }
    }
    return isDone;
}

void CButtonAppearanceDlg::OnNewImage() {
    Guard([this] {
        const CRect whole(CPoint(), m_pUserImages->GetImageSize());
        CBitmap bitmap;
        if (!bitmap.Attach(CZavuDrawManager::CreateBitmap32(whole.Size()))) {
            return;
        }
        // The temporary context is gone after this statement, which frees the bitmap for the
        // editor: GDI lets a bitmap be selected into one device context at a time.
        CZavuBitmapContext(bitmap).FillRect(&whole, &GlobalData().brBtnFace);
        if (!Paint(bitmap)) {
            return;
        }
        const int image = m_pUserImages->AddImage(bitmap);
        if (image < 0) {
            AfxMessageBox(LibraryString(IDS_ZAVU_CANNOT_CREATE_IMAGE));
            return;
        }
        // Rebuilding drops the selection silently. Selecting the new button sends the click
        // through which OnImageListSelect sets m_nImage and enables Edit.
        RebuildImageList();
        m_wndImages.SelectButtonByImage(image);
    });
}

void CButtonAppearanceDlg::OnEditImage() {
    Guard([this] {
        const CRect whole(CPoint(), m_pUserImages->GetImageSize());
        CBitmap bitmap;
        if (m_nImage < 0 || !bitmap.Attach(CZavuDrawManager::CreateBitmap32(whole.Size()))) {
            return;
        }
        {
            CZavuBitmapContext context(bitmap);
            context.FillSolidRect(&whole, kBackground);
            // With the strip's transparent colour equal to the fill, clear parts come out in that
            // grey and Paint can find them again. The former colour is put back because the strip
            // is the caller's.
            const COLORREF former = m_pUserImages->SetTransparentColor(kBackground);
            const CZavuImagePass pass(m_pUserImages, whole.Size());
            m_pUserImages->Draw(&context, 0, 0, m_nImage);
            m_pUserImages->SetTransparentColor(former);
        }
        // The edit was made on a copy, so cancelling leaves the strip as it was. The index stays
        // the same, so a repaint is enough.
        if (Paint(bitmap)) {
            m_pUserImages->UpdateImage(m_nImage, bitmap);
            Invalidate();
            m_wndImages.Invalidate();
        }
    });
}

// ---- the end ----

void CButtonAppearanceDlg::OnOK() {
    UpdateData(TRUE);
    CZavuToolbarButton* const button = m_pButton;
    // The button may be destroyed while the dialog is open; IDCANCEL then makes
    // EditButtonAppearance return FALSE.
    if (!button) {
        EndDialog(IDCANCEL);
        return;
    }
    // With strip image 3 chosen this is 3, for a user tool 0, otherwise the standard image;
    // nothing chosen gives -1. Both checks come before the first write, so a refused OK leaves the
    // button unchanged.
    const int image = m_bUserImage ? m_nImage : m_pUserTool ? 0 : GetStandardImage();
    if (m_bShowImage && image < 0) {
        AfxMessageBox(LibraryString(IDS_ZAVU_SELECT_AN_IMAGE));
        m_wndImages.SetFocus();
        return;
    }
    if (m_bShowText && m_strText.IsEmpty()) {
        AfxMessageBox(LibraryString(IDS_ZAVU_ENTER_A_TEXT));
        m_wndText.SetFocus();
        return;
    }
    if (!button->bTextBelow) {
        button->bShowText = m_bShowText;
    }
    if (m_bMenuMode) {
        // In a menu the command manager keeps whether the image shows, by command, so the button's
        // own bShowImage stays as it is.
        GetCommandManager()->SetMenuImageState(button->nCommandId, m_bShowImage, m_bUserImage ? image : -1);
    } else {
        button->bShowImage = m_bShowImage;
    }
    button->bUserImage = m_bUserImage;
    button->SetImage(image);
    button->strText = m_strText + m_strShortcut;
    CDialog::OnOK();
}
