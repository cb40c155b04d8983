#pragma once

#include <initializer_list>
#include <vector>

#include "platform/app/dialogs/PropertyPage.h"

class CTabCtrl;

inline constexpr DWORD PSH_WIZARD = 0x00000020;
inline constexpr DWORD PSH_NOAPPLYNOW = 0x00000080;
inline constexpr DWORD PSH_HASHELP = 0x00000200;
inline constexpr DWORD PSH_MODELESS = 0x00000400;
inline constexpr DWORD PSH_WIZARD97 = 0x01000000;

inline constexpr UINT PSM_SETCURSEL = 0x0465;
inline constexpr UINT PSM_CHANGED = 0x0468;
inline constexpr UINT PSM_CANCELTOCLOSE = 0x046B;
inline constexpr UINT PSM_QUERYSIBLINGS = 0x046C;
inline constexpr UINT PSM_UNCHANGED = 0x046D;
inline constexpr UINT PSM_APPLY = 0x046E;
inline constexpr UINT PSM_SETWIZBUTTONS = 0x0470;
inline constexpr UINT PSM_PRESSBUTTON = 0x0471;
inline constexpr UINT PSM_GETTABCONTROL = 0x0474;
inline constexpr UINT PSM_GETCURRENTPAGEHWND = 0x0476;
inline constexpr UINT PSM_SETTITLEW = 0x0478;
inline constexpr UINT PSM_SETTITLE = PSM_SETTITLEW;
inline constexpr UINT PSM_SETFINISHTEXTW = 0x0479;
inline constexpr UINT PSM_SETFINISHTEXT = PSM_SETFINISHTEXTW;

/// For PSM_PRESSBUTTON.
inline constexpr int PSBTN_BACK = 0;
inline constexpr int PSBTN_NEXT = 1;
inline constexpr int PSBTN_FINISH = 2;
inline constexpr int PSBTN_OK = 3;
inline constexpr int PSBTN_APPLYNOW = 4;
inline constexpr int PSBTN_CANCEL = 5;
inline constexpr int PSBTN_HELP = 6;

/// For PSM_SETWIZBUTTONS.
inline constexpr DWORD PSWIZB_BACK = 1;
inline constexpr DWORD PSWIZB_NEXT = 2;
inline constexpr DWORD PSWIZB_FINISH = 4;
inline constexpr DWORD PSWIZB_DISABLEDFINISH = 8;

struct PROPSHEETHEADER {
    DWORD dwSize;
    DWORD dwFlags;  ///< PSH_ bits
    UINT nStartPage;
};

/// Several pages in one window: behind tabs with OK, Cancel and Apply, or as a wizard with Back, Next and Finish.
class CPropertySheet : public CWnd {
    DECLARE_DYNAMIC(CPropertySheet)

public:
    CPropertySheet() = default;
    explicit CPropertySheet(UINT captionId, CWnd* parent = nullptr, UINT firstPage = 0);
    explicit CPropertySheet(LPCTSTR caption, CWnd* parent = nullptr, UINT firstPage = 0);
    ~CPropertySheet() override;

    // ---- pages; the sheet does not own them ----

    /// The page leaves the sheet that it was in.
    void AddPage(CPropertyPage* page);
    void RemovePage(CPropertyPage* page);
    void RemovePage(int index) { RemovePage(GetPage(index)); }
    int GetPageCount() const { return static_cast<int>(m_pages.size()); }
    CPropertyPage* GetPage(int index) const { return m_pages[static_cast<std::size_t>(index)]; }
    /// -1 when it is not of this sheet.
    int GetPageIndex(const CPropertyPage* page) const;
    int GetActiveIndex() const { return m_nActive; }
    CPropertyPage* GetActivePage() const;
    /// FALSE when the present page does not want to be left.
    BOOL SetActivePage(int index);
    /// Also wizards have it, hidden.
    CTabCtrl* GetTabControl() const;
    BOOL SetActivePage(CPropertyPage* page) { return SetActivePage(GetPageIndex(page)); }

    // ---- kind ----

    void SetWizardMode() { m_psh.dwFlags |= PSH_WIZARD; }
    BOOL IsWizard() const { return (m_psh.dwFlags & (PSH_WIZARD | PSH_WIZARD97)) != 0; }
    BOOL IsModeless() const { return m_bModeless; }
    /// Several rows of tabs instead of arrows.
    void EnableStackedTabs(BOOL stacked) { m_bStacked = stacked; }
    void SetTitle(LPCTSTR text, UINT style = 0);

    // ---- life ----

    /// IDOK, IDCANCEL, or ID_WIZFINISH for a wizard's last button.
    virtual INT_PTR DoModal();
    /// Modeless; with WS_CHILD in the style, as a part of the parent.
    virtual BOOL Create(CWnd* parent = nullptr, DWORD style = 0xFFFFFFFF, DWORD exStyle = 0);
    void EndDialog(int result);
    virtual BOOL OnInitDialog();

    // ---- buttons ----

    /// Takes effect when the messages before it are done, so it may be called while a page is being activated.
    void SetWizardButtons(DWORD buttons);
    /// Finish alone, with this text.
    void SetFinishText(LPCTSTR text);
    BOOL PressButton(int button);

    BOOL PreTranslateMessage(MSG* message) override;
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
    BOOL OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) override;
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override;

    PROPSHEETHEADER m_psh{};

protected:
    // ---- for sheets that arrange their pages otherwise ----

    /// Where the active page goes.
    virtual CRect PageArea() const;
    /// In pixels: what the sheet has beside and above its pages when it is shown, the tabs included. Asked before it
    /// has a window, so that it is made to fit the screen with that.
    virtual CSize RoomBesidePages();
    /// The page has become the active one, and is in its place.
    virtual void OnPageShown(CPropertyPage*) {}
    /// The page that had this index has left the sheet. It may be in the middle of its destruction.
    virtual void OnPageRemoved(const CPropertyPage*, int /*index*/) {}
    /// Pages get their windows when they are first shown, or by this. False: it cannot be made.
    bool CreatePageWindow(CPropertyPage& page) { return page.m_hWnd || page.CreateIn(*this); }
    /// Where a page's answer to Next or Back leads, unless it is -1.
    int PageAfterTurn(LRESULT wish, int direction) const;

    LRESULT HandleInitDialog(WPARAM wParam, LPARAM lParam);
    LRESULT OnSetWizardButtons(WPARAM wParam, LPARAM lParam);
    LRESULT OnSetFinishText(WPARAM wParam, LPARAM lParam);
    LRESULT OnSetCurrentPage(WPARAM wParam, LPARAM lParam);
    LRESULT OnPageChanged(WPARAM wParam, LPARAM lParam);
    LRESULT OnPageUnchanged(WPARAM wParam, LPARAM lParam);
    LRESULT OnCancelToClose(WPARAM wParam, LPARAM lParam);
    LRESULT OnQuerySiblings(WPARAM wParam, LPARAM lParam);
    LRESULT OnPressButton(WPARAM wParam, LPARAM lParam);
    LRESULT OnGetTabControl(WPARAM wParam, LPARAM lParam);
    LRESULT OnGetCurrentPage(WPARAM wParam, LPARAM lParam);
    LRESULT OnApplyNow(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

    std::vector<CPropertyPage*> m_pages;
    CWnd* m_pParentWnd = nullptr;
    CString m_strCaption;
    BOOL m_bStacked = TRUE;
    BOOL m_bModeless = FALSE;

private:
    friend class CPropertyPage;

    /// Takes the page out of the list and off the tabs without touching the page itself.
    void Forget(const CPropertyPage* page);
    /// The sheet's own window as a dialog: tabs, line and buttons, around the largest page.
    DialogTemplate MakeTemplate();
    bool HasButton(int id) const;
    void MakeTabs();
    /// Shows the page, or the next one in this direction that wants to be seen.
    bool Activate(int index, int direction);
    void Turn(int direction);
    bool Apply();
    void Cancel();
    void UpdateApplyButton();
    void EnableButton(int id, bool enable);
    /// Of Back, Next and Finish.
    void ShowButtons(std::initializer_list<int> shown, int defaultId);
    /// In a wizard, its keyboard goes to the default button.
    void Hide(HWND window);
    /// False while the user works with another window or program.
    bool HasKeyboard() const;
    /// The control that has the keyboard, or gets it when the user comes back.
    HWND GetKeyboardHolder() const;
    /// As long as that is disabled, another button stands in for it.
    void GiveKeyboardToDefaultButton();
    /// Moves the focus to the button when the control that had it is gone.
    void KeepFocus(int fallback);
    LRESULT MarkPage(HWND window, bool isChanged);

    int m_nActive = -1;
    CString finishText_;
    CSize pageUnits_;  ///< the room for pages, in dialog units
    bool isChanging_ = false;
    HWND standIn_ = nullptr;  ///< has the keyboard only because the default button is disabled
};
