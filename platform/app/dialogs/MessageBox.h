#pragma once

#include <vector>

#include "platform/base/Types.h"

class CDialog;

inline constexpr UINT MB_OK = 0x0000;
inline constexpr UINT MB_OKCANCEL = 0x0001;
inline constexpr UINT MB_ABORTRETRYIGNORE = 0x0002;
inline constexpr UINT MB_YESNOCANCEL = 0x0003;
inline constexpr UINT MB_YESNO = 0x0004;
inline constexpr UINT MB_RETRYCANCEL = 0x0005;
inline constexpr UINT MB_TYPEMASK = 0x000F;
inline constexpr UINT MB_ICONHAND = 0x0010;
inline constexpr UINT MB_ICONERROR = MB_ICONHAND;
inline constexpr UINT MB_ICONSTOP = MB_ICONHAND;
inline constexpr UINT MB_ICONQUESTION = 0x0020;
inline constexpr UINT MB_ICONEXCLAMATION = 0x0030;
inline constexpr UINT MB_ICONWARNING = MB_ICONEXCLAMATION;
inline constexpr UINT MB_ICONASTERISK = 0x0040;
inline constexpr UINT MB_ICONINFORMATION = MB_ICONASTERISK;
inline constexpr UINT MB_ICONMASK = 0x00F0;
inline constexpr UINT MB_DEFBUTTON1 = 0x0000;
inline constexpr UINT MB_DEFBUTTON2 = 0x0100;
inline constexpr UINT MB_DEFBUTTON3 = 0x0200;
inline constexpr UINT MB_DEFMASK = 0x0F00;
/// This layer's own: the message comes by itself, see `CDialog::ComeUnasked`.
inline constexpr UINT MB_UNASKED = 0x01000000;

/// Tells or asks the user something and answers the button's number. The text may be of any length; Ctrl+C copies it.
/// The owner is disabled meanwhile.
int MessageBox(HWND owner, LPCTSTR text, LPCTSTR caption, UINT type);

/// Over the program's active window, under the program's name.
int AfxMessageBox(LPCTSTR text, UINT type = MB_OK, UINT help = 0);
int AfxMessageBox(UINT stringId, UINT type = MB_OK, UINT help = 0);

/// Something that may end before the user has read what messages say of it, like work that goes on. They close with it,
/// so that nothing waits for him.
class CMessageSubject {
public:
    CMessageSubject() = default;
    CMessageSubject(const CMessageSubject&) = delete;
    CMessageSubject& operator=(const CMessageSubject&) = delete;

    void Begin() { isGoingOn_ = true; }
    /// As `AfxMessageBox`, but 0 when there was no answer in time. Shows nothing when it has ended already.
    int ShowMessage(LPCTSTR text, UINT type = MB_OK);
    void End();

private:
    bool isGoingOn_ = false;
    std::vector<CDialog*> open_;
};
