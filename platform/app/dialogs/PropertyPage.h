#pragma once

#include <optional>

#include "platform/app/dialogs/Dialog.h"
#include "platform/base/resources/DialogTemplate.h"

class CPropertySheet;

inline constexpr DWORD PSP_USETITLE = 0x00000008;
inline constexpr DWORD PSP_HASHELP = 0x00000020;
inline constexpr DWORD PSP_USEHEADERTITLE = 0x00001000;
inline constexpr DWORD PSP_USEHEADERSUBTITLE = 0x00002000;

struct PROPSHEETPAGE {
    DWORD dwSize;
    DWORD dwFlags;  ///< PSP_ bits
    LPCTSTR pszTitle;
    LPCTSTR pszHeaderTitle;
    LPCTSTR pszHeaderSubTitle;
};

/// One page of a property sheet. Its window is made when the page is first shown and lives until the sheet ends.
class CPropertyPage : public CDialog {
    DECLARE_DYNAMIC(CPropertyPage)

public:
    CPropertyPage() = default;
    /// `captionId`: a string that takes the place of the template's title.
    explicit CPropertyPage(UINT id, UINT captionId = 0);
    explicit CPropertyPage(LPCTSTR name, UINT captionId = 0);
    /// A page that ends before its sheet leaves it.
    ~CPropertyPage() override;
    void OnGone() override;

    /// The page is about to be seen. FALSE: not now, the next page is tried.
    virtual BOOL OnSetActive();
    /// The page is about to be left; its values go to the members. FALSE: stay.
    virtual BOOL OnKillActive();
    /// OK or Apply was pressed and all pages agree.
    virtual BOOL OnApply();
    virtual void OnReset() {}
    virtual BOOL OnQueryCancel() { return TRUE; }
    /// 0: go on, -1: stay, else the template number of the page to go to.
    virtual LRESULT OnWizardNext() { return 0; }
    virtual LRESULT OnWizardBack() { return 0; }
    /// FALSE: stay.
    virtual BOOL OnWizardFinish() { return TRUE; }

    void OnOK() override {}
    void OnCancel() override {}
    BOOL PreTranslateMessage(MSG* message) override;

    /// There is something to apply.
    void SetModified(BOOL changed = TRUE);
    void CancelToClose();
    /// Answers the page's next notification by number.
    LRESULT QuerySiblings(WPARAM wParam, LPARAM lParam);
    /// Null outside a sheet.
    CPropertySheet* GetParentSheet() const { return sheet_; }
    /// As on its tab.
    CString Title() const;

    PROPSHEETPAGE m_psp{};

protected:
    friend class CPropertySheet;

    virtual LRESULT OnQuerySiblings(WPARAM, LPARAM) { return 0; }
    std::optional<DialogTemplate> LoadTemplate() const;
    BOOL CreateIn(CPropertySheet& sheet);

    CString m_strCaption;

private:
    void LeaveSheet();

    CPropertySheet* sheet_ = nullptr;
    bool isChanged_ = false;
};
