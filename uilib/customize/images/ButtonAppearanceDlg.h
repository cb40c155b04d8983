#pragma once

#include "platform/app/controls/Edit.h"
#include "platform/app/controls/Static.h"
#include "platform/app/dialogs/Dialog.h"
#include "uilib/customize/images/ButtonsList.h"

class CZavuUserTool;

/// How one button of a toolbar or menu looks: its image, which may be one that the user draws, and its text. The button
/// changes at OK. New and edited images are in the user's strip from the moment they are drawn.
class CButtonAppearanceDlg : public CDialog {
public:
    static inline BOOL m_bLockTexts = FALSE;  ///< programs may keep the user from changing the texts of buttons

    /// The strip may be null. In menu mode, the image is that of the command wherever it stands in a menu.
    CButtonAppearanceDlg(CZavuToolbarButton* button, CZavuToolBarImages* userImages, CWnd* parent = nullptr,
                         int firstImage = 0, BOOL menuMode = FALSE);

    BOOL OnInitDialog() override;
    void OnOK() override;

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    int OnCreate(LPCREATESTRUCT create);
    void OnNewImage();
    void OnEditImage();
    void OnImageListSelect();
    void OnImageOnly() { ShowParts(TRUE, FALSE); }
    void OnTextOnly() { ShowParts(FALSE, TRUE); }
    void OnImageAndText() { ShowParts(TRUE, TRUE); }
    void OnUserImage();
    void OnDefaultImage();
    void OnPaint();
    DECLARE_MESSAGE_MAP()

private:
    void ShowParts(BOOL image, BOOL text);
    void RebuildImageList();
    void EnableControls();
    int GetStandardImage() const;
    /// Lets the user paint in the bitmap. What is erased becomes transparent. False: cancelled.
    bool Paint(CBitmap& bitmap);
    /// Runs it, and tells the user when it throws.
    template <class Work>
    void Guard(Work work);

    CButton m_btnDefaultImage;
    CButton m_btnUserImage;
    CStatic m_wndDefaultImage;
    CEdit m_wndText;
    CButton m_btnNew;
    CButtonsList m_wndImages;
    CButton m_btnEdit;
    CString m_strText;
    CString m_strDescription;

    CZavuWeakPtr<CZavuToolbarButton> m_pButton;
    CZavuToolBarImages* m_pUserImages;
    int m_nFirstImage;
    std::vector<std::unique_ptr<CZavuToolbarButton>> m_listButtons;
    int m_nImage;  ///< -1: none is chosen
    BOOL m_bShowImage;
    BOOL m_bShowText;
    BOOL m_bMenuMode;
    BOOL m_bUserImage;
    CRect m_rectDefaultImage;
    CString m_strShortcut;  ///< behind the text's tab
    CZavuUserTool* m_pUserTool;
};
