/*
 * Defines bit flags for bars and their buttons, together with the messages and the structure by
 * which a toolbar is asked about its buttons. The groups are separate number spaces that reuse the
 * same bits, so a value means something only together with the group it came from.
 */
#pragma once

// Styles of the bars in a frame and of their buttons, and the questions that every toolbar answers.

#include "platform/base/Types.h"

// ---- bars ----

inline constexpr DWORD CBRS_FLOATING = 0x0001;
inline constexpr DWORD CBRS_SIZE_FIXED = 0x0002;
inline constexpr DWORD CBRS_SIZE_DYNAMIC = 0x0004;
inline constexpr DWORD CBRS_HIDE_INPLACE = 0x0008;
inline constexpr DWORD CBRS_TOOLTIPS = 0x0010;
inline constexpr DWORD CBRS_FLYBY = 0x0020;
inline constexpr DWORD CBRS_FLOAT_MULTI = 0x0040;
inline constexpr DWORD CBRS_BORDER_3D = 0x0080;
// The edges come in the same order here and in the alignment bits, four places higher: 0x0100 << 4
// is CBRS_ALIGN_LEFT.
inline constexpr DWORD CBRS_BORDER_LEFT = 0x0100;
inline constexpr DWORD CBRS_BORDER_TOP = 0x0200;
inline constexpr DWORD CBRS_BORDER_RIGHT = 0x0400;
inline constexpr DWORD CBRS_BORDER_BOTTOM = 0x0800;
inline constexpr DWORD CBRS_BORDER_ANY = 0x0F00;
inline constexpr DWORD CBRS_ALIGN_LEFT = 0x1000;
inline constexpr DWORD CBRS_ALIGN_TOP = 0x2000;
inline constexpr DWORD CBRS_ALIGN_RIGHT = 0x4000;
inline constexpr DWORD CBRS_ALIGN_BOTTOM = 0x8000;
inline constexpr DWORD CBRS_ALIGN_ANY = 0xF000;
inline constexpr DWORD CBRS_GRIPPER = 0x00400000;
inline constexpr DWORD CBRS_ALL = 0x0040FFFF;
// A bar at the top or bottom runs horizontally, so both bits are in the mask: 0x2000 | 0x8000 =
// 0xA000.
inline constexpr DWORD CBRS_ORIENT_HORZ = CBRS_ALIGN_TOP | CBRS_ALIGN_BOTTOM;
inline constexpr DWORD CBRS_ORIENT_VERT = CBRS_ALIGN_LEFT | CBRS_ALIGN_RIGHT;
inline constexpr DWORD CBRS_ORIENT_ANY = CBRS_ALIGN_ANY;
/// At an edge, with a border towards the middle.
inline constexpr DWORD CBRS_LEFT = CBRS_ALIGN_LEFT | CBRS_BORDER_RIGHT;
inline constexpr DWORD CBRS_TOP = CBRS_ALIGN_TOP | CBRS_BORDER_BOTTOM;
inline constexpr DWORD CBRS_RIGHT = CBRS_ALIGN_RIGHT | CBRS_BORDER_LEFT;
inline constexpr DWORD CBRS_BOTTOM = CBRS_ALIGN_BOTTOM | CBRS_BORDER_TOP;

/// What a bar is asked to lay itself out for.
inline constexpr DWORD LM_STRETCH = 0x01;
inline constexpr DWORD LM_HORZ = 0x02;
inline constexpr DWORD LM_MRUWIDTH = 0x04;
inline constexpr DWORD LM_HORZDOCK = 0x08;
inline constexpr DWORD LM_VERTDOCK = 0x10;
inline constexpr DWORD LM_LENGTHY = 0x20;
inline constexpr DWORD LM_COMMIT = 0x40;

/// Window styles of a bar that does not place itself.
inline constexpr DWORD CCS_NOMOVEY = 0x0002;
inline constexpr DWORD CCS_NORESIZE = 0x0004;
inline constexpr DWORD CCS_NOPARENTALIGN = 0x0008;
inline constexpr DWORD CCS_NODIVIDER = 0x0040;
// This and the next have the same values as CBRS_BORDER_BOTTOM and CBRS_ALIGN_BOTTOM, so the two
// sorts of styles can't share one DWORD.
inline constexpr DWORD TBSTYLE_FLAT = 0x0800;
inline constexpr DWORD TBSTYLE_TRANSPARENT = 0x8000;

// ---- buttons: the kind in the low word, the state in the high one ----

inline constexpr UINT TBBS_BUTTON = 0x0000;
// The kinds are bits, while TBBS_BUTTON is 0: a plain button shows by the lack of them, not by a
// test with &.
inline constexpr UINT TBBS_SEPARATOR = 0x0001;
inline constexpr UINT TBBS_CHECKBOX = 0x0002;
inline constexpr UINT TBBS_GROUP = 0x0004;
inline constexpr UINT TBBS_CHECKGROUP = TBBS_GROUP | TBBS_CHECKBOX;
inline constexpr UINT TBBS_DROPDOWN = 0x0008;
inline constexpr UINT TBBS_AUTOSIZE = 0x0010;
inline constexpr UINT TBBS_NOPREFIX = 0x0020;
// Shifted down by sixteen, checked, pressed and hidden equal their TBSTATE_ bits; the third is the
// reverse, as TBBS_DISABLED stands where TBSTATE_ENABLED does.
inline constexpr UINT TBBS_CHECKED = 0x00010000;
inline constexpr UINT TBBS_PRESSED = 0x00020000;
inline constexpr UINT TBBS_DISABLED = 0x00040000;
inline constexpr UINT TBBS_HIDDEN = 0x00080000;
inline constexpr UINT TBBS_INDETERMINATE = 0x00100000;
inline constexpr UINT TBBS_WRAPPED = 0x00200000;
inline constexpr UINT TBBS_ELLIPSES = 0x00400000;
inline constexpr UINT TBBS_MARKED = 0x00800000;

// ---- questions to a toolbar ----

inline constexpr UINT TB_GETBUTTON = 0x0417;
inline constexpr UINT TB_BUTTONCOUNT = 0x0418;
inline constexpr UINT TB_GETITEMRECT = 0x041D;
inline constexpr UINT TB_GETBUTTONTEXTW = 0x044B;
// The plain name stands for the wide form, so the buffer must hold UTF-16.
inline constexpr UINT TB_GETBUTTONTEXT = TB_GETBUTTONTEXTW;

// The last two members are as wide as a pointer, so the size depends on the platform: 32 bytes on
// 64 bits, 20 on 32.
struct TBBUTTON {
    int iBitmap;
    int idCommand;
    BYTE fsState;
    BYTE fsStyle;
    DWORD_PTR dwData;
    INT_PTR iString;
};
inline constexpr BYTE TBSTATE_CHECKED = 0x01;
inline constexpr BYTE TBSTATE_PRESSED = 0x02;
inline constexpr BYTE TBSTATE_ENABLED = 0x04;
inline constexpr BYTE TBSTATE_HIDDEN = 0x08;
