#pragma once

// What the rich edit knows beyond the messages of the plain one.

#include "platform/controls/edit/EditMessages.h"

inline constexpr LPCTSTR RICHEDIT_CLASS = u"RichEdit20W";

inline constexpr UINT EM_EXGETSEL = 0x0434;
inline constexpr UINT EM_EXSETSEL = 0x0437;
inline constexpr UINT EM_GETCHARFORMAT = 0x043A;
inline constexpr UINT EM_GETEVENTMASK = 0x043B;
/// With a wParam other than 0: the system's colour.
inline constexpr UINT EM_SETBKGNDCOLOR = 0x0443;
inline constexpr UINT EM_SETCHARFORMAT = 0x0444;
inline constexpr UINT EM_SETEVENTMASK = 0x0445;
/// Answers 0 for TM_PLAINTEXT, the only mode there is.
inline constexpr UINT EM_SETTEXTMODE = 0x0459;

inline constexpr WPARAM TM_PLAINTEXT = 1;
inline constexpr WPARAM SCF_DEFAULT = 0;

/// Changes are told only when the event mask asks for them.
inline constexpr DWORD ENM_NONE = 0;
inline constexpr DWORD ENM_CHANGE = 1;
inline constexpr DWORD ENM_UPDATE = 2;

inline constexpr DWORD CFM_COLOR = 0x40000000;
inline constexpr DWORD CFE_AUTOCOLOR = 0x40000000;

/// One format for the whole text.
struct CHARFORMAT {
    UINT cbSize;
    DWORD dwMask;
    DWORD dwEffects;
    COLORREF crTextColor;
};

struct CHARRANGE {
    LONG cpMin;
    LONG cpMax;  ///< -1: to the end
};
