#pragma once

#include <array>
#include <map>

#include "platform/base/time/DateTime.h"
#include "uilib/controls/pickers/popups/PickerMenuButton.h"

/// A toolbar button or menu item that drops a month calendar. All buttons and calendar bars of a command have one date.
class CZavuCalendarMenuButton : public CZavuPickerMenuButton {
    DECLARE_SERIAL(CZavuCalendarMenuButton)

public:
    /// The date that was set or picked last.
    static inline std::map<UINT, COleDateTime> DatesByCommand;

    CZavuCalendarMenuButton() = default;
    CZavuCalendarMenuButton(UINT command, LPCTSTR text, int image = -1)
        : CZavuPickerMenuButton(command, nullptr, image, text) {}

    /// With `notify` the command's other buttons and bars follow.
    virtual void SetDate(const COleDateTime& date, BOOL notify = TRUE);
    const COleDateTime& GetDate() const { return m_dtDate; }

    CZavuPopupMenu* CreatePopupMenu() override;
    /// Anywhere on the button it opens the calendar, or closes it.
    BOOL OnClick(CWnd* bar, BOOL delayed = TRUE) override;
    void CopyFrom(const CZavuToolbarButton& source) override;
    /// Without the date: a loaded button takes that of the others.
    void Serialize(CArchive& archive) override;

private:
    COleDateTime m_dtDate = COleDateTime::GetCurrentTime();
    std::array<int, 4> m_Reserved{-1, -1, -1, 0};  ///< part of the stored form; nothing reads them
};
