/*
 * Gives the drawing functions their shared vocabulary: plain records that travel by pointer, and
 * numbers that select a mode, name a kind or stand for single bits. It holds no state, and its two
 * constexpr helpers just pack a value into a larger number. Several groups share one integer by
 * keeping to their own bits, while others reuse the same small numbers and mean something only
 * beside the field or parameter they go with. Field order and sizes matter, since some records are
 * the start of a longer block of memory.
 */
#pragma once

// Records and numbers of the drawing functions, with the platform's own values: callers combine and compare them.

#include "platform/base/Types.h"

// Pens
inline constexpr int PS_SOLID = 0, PS_DASH = 1, PS_DOT = 2, PS_DASHDOT = 3, PS_DASHDOTDOT = 4, PS_NULL = 5,
                     PS_INSIDEFRAME = 6, PS_USERSTYLE = 7, PS_ALTERNATE = 8, PS_STYLE_MASK = 0xF;
// Line style, end cap, join and type share one number: PS_GEOMETRIC | PS_JOIN_BEVEL |
// PS_ENDCAP_FLAT | PS_DASH is 0x11201, and PS_ENDCAP_MASK takes 0x200 back out. The round cap is
// 0, so it shows only as an empty masked part, not as a bit.
inline constexpr int PS_ENDCAP_ROUND = 0, PS_ENDCAP_SQUARE = 0x100, PS_ENDCAP_FLAT = 0x200, PS_ENDCAP_MASK = 0xF00;
inline constexpr int PS_JOIN_ROUND = 0, PS_JOIN_BEVEL = 0x1000, PS_JOIN_MITER = 0x2000, PS_JOIN_MASK = 0xF000;
inline constexpr int PS_COSMETIC = 0, PS_GEOMETRIC = 0x10000;

// The width is a point, as on the platform, where x holds the width and y goes unused.
struct LOGPEN {
    UINT lopnStyle;
    POINT lopnWidth;
    COLORREF lopnColor;
};

// Brushes
inline constexpr UINT BS_SOLID = 0, BS_NULL = 1, BS_HOLLOW = 1, BS_HATCHED = 2, BS_PATTERN = 3, BS_DIBPATTERNPT = 6;
inline constexpr int HS_HORIZONTAL = 0, HS_VERTICAL = 1, HS_FDIAGONAL = 2, HS_BDIAGONAL = 3, HS_CROSS = 4,
                     HS_DIAGCROSS = 5;

// The style decides how lbHatch is read: one of the HS_ numbers for BS_HATCHED, a bitmap handle
// for BS_PATTERN. That is why the field is as wide as a pointer.
struct LOGBRUSH {
    UINT lbStyle;
    COLORREF lbColor;
    ULONG_PTR lbHatch;
};

// Stock objects
inline constexpr int WHITE_BRUSH = 0, LTGRAY_BRUSH = 1, GRAY_BRUSH = 2, DKGRAY_BRUSH = 3, BLACK_BRUSH = 4,
                     NULL_BRUSH = 5, HOLLOW_BRUSH = 5, WHITE_PEN = 6, BLACK_PEN = 7, NULL_PEN = 8, OEM_FIXED_FONT = 10,
                     ANSI_FIXED_FONT = 11, ANSI_VAR_FONT = 12, SYSTEM_FONT = 13, DEVICE_DEFAULT_FONT = 14,
                     DEFAULT_PALETTE = 15, SYSTEM_FIXED_FONT = 16, DEFAULT_GUI_FONT = 17, DC_BRUSH = 18, DC_PEN = 19;

// Kinds of objects
inline constexpr UINT OBJ_PEN = 1, OBJ_BRUSH = 2, OBJ_DC = 3, OBJ_PAL = 5, OBJ_FONT = 6, OBJ_BITMAP = 7, OBJ_REGION = 8,
                      OBJ_MEMDC = 10, OBJ_EXTPEN = 11;

// Raster operations on two and three operands
inline constexpr int R2_BLACK = 1, R2_NOTMERGEPEN = 2, R2_MASKNOTPEN = 3, R2_NOTCOPYPEN = 4, R2_MASKPENNOT = 5,
                     R2_NOT = 6, R2_XORPEN = 7, R2_NOTMASKPEN = 8, R2_MASKPEN = 9, R2_NOTXORPEN = 10, R2_NOP = 11,
                     R2_MERGENOTPEN = 12, R2_COPYPEN = 13, R2_MERGEPENNOT = 14, R2_MERGEPEN = 15, R2_WHITE = 16;
// Bits 16 to 23 are the truth table of the operation, with 0xF0 for the pattern, 0xCC for the
// source and 0xAA for the destination. SRCAND has 0xCC & 0xAA = 0x88 there, and SRCINVERT has 0xCC
// ^ 0xAA = 0x66. Code that needs just the table shifts the number right by 16.
inline constexpr DWORD SRCCOPY = 0x00CC0020, SRCPAINT = 0x00EE0086, SRCAND = 0x008800C6, SRCINVERT = 0x00660046,
                       SRCERASE = 0x00440328, NOTSRCCOPY = 0x00330008, NOTSRCERASE = 0x001100A6, MERGECOPY = 0x00C000CA,
                       MERGEPAINT = 0x00BB0226, PATCOPY = 0x00F00021, PATPAINT = 0x00FB0A09, PATINVERT = 0x005A0049,
                       DSTINVERT = 0x00550009, BLACKNESS = 0x00000042, WHITENESS = 0x00FF0062;

// Context attributes
inline constexpr int TRANSPARENT = 1, OPAQUE = 2;
inline constexpr int ALTERNATE = 1, WINDING = 2;
inline constexpr int BLACKONWHITE = 1, WHITEONBLACK = 2, COLORONCOLOR = 3, HALFTONE = 4;
inline constexpr int MM_TEXT = 1, MM_LOMETRIC = 2, MM_HIMETRIC = 3, MM_LOENGLISH = 4, MM_HIENGLISH = 5, MM_TWIPS = 6,
                     MM_ISOTROPIC = 7, MM_ANISOTROPIC = 8;
inline constexpr DWORD LAYOUT_RTL = 1, LAYOUT_BITMAPORIENTATIONPRESERVED = 8;
inline constexpr DWORD GDI_ERROR = 0xFFFFFFFF;
// The same bits as GDI_ERROR and CLR_NONE, so the number alone does not tell which was meant. RGB
// leaves the high byte at 0, so no plain colour equals it.
inline constexpr COLORREF CLR_INVALID = 0xFFFFFFFF;

// Regions
inline constexpr int RGN_AND = 1, RGN_OR = 2, RGN_XOR = 3, RGN_DIFF = 4, RGN_COPY = 5;
// Only 0 is a failure. An empty region gives 1, so a result that is not zero does not yet mean
// that there is something to draw.
inline constexpr int ERROR = 0, NULLREGION = 1, SIMPLEREGION = 2, COMPLEXREGION = 3;

// Device capabilities
inline constexpr int TECHNOLOGY = 2, HORZSIZE = 4, VERTSIZE = 6, HORZRES = 8, VERTRES = 10, BITSPIXEL = 12, PLANES = 14,
                     NUMCOLORS = 24, RASTERCAPS = 38, LOGPIXELSX = 88, LOGPIXELSY = 90, SIZEPALETTE = 104,
                     PHYSICALWIDTH = 110, PHYSICALHEIGHT = 111, PHYSICALOFFSETX = 112, PHYSICALOFFSETY = 113;
inline constexpr int DT_RASDISPLAY = 1, DT_RASPRINTER = 2;
// A bit in the answer for RASTERCAPS, to be tested with &, whereas the DT_RAS numbers above are
// whole answers for TECHNOLOGY, to be compared.
inline constexpr int RC_PALETTE = 0x100;

// Fonts
inline constexpr int LF_FACESIZE = 32, LF_FULLFACESIZE = 64;
inline constexpr int FW_DONTCARE = 0, FW_THIN = 100, FW_LIGHT = 300, FW_NORMAL = 400, FW_MEDIUM = 500,
                     FW_SEMIBOLD = 600, FW_BOLD = 700, FW_EXTRABOLD = 800, FW_HEAVY = 900;
inline constexpr BYTE ANSI_CHARSET = 0, DEFAULT_CHARSET = 1, SYMBOL_CHARSET = 2, MAC_CHARSET = 77,
                      SHIFTJIS_CHARSET = 128, HANGUL_CHARSET = 129, GB2312_CHARSET = 134, CHINESEBIG5_CHARSET = 136,
                      GREEK_CHARSET = 161, TURKISH_CHARSET = 162, HEBREW_CHARSET = 177, ARABIC_CHARSET = 178,
                      BALTIC_CHARSET = 186, RUSSIAN_CHARSET = 204, THAI_CHARSET = 222, EASTEUROPE_CHARSET = 238,
                      OEM_CHARSET = 255;
inline constexpr BYTE OUT_DEFAULT_PRECIS = 0, OUT_TT_PRECIS = 4, CLIP_DEFAULT_PRECIS = 0;
inline constexpr BYTE DEFAULT_QUALITY = 0, DRAFT_QUALITY = 1, PROOF_QUALITY = 2, NONANTIALIASED_QUALITY = 3,
                      ANTIALIASED_QUALITY = 4, CLEARTYPE_QUALITY = 5;
inline constexpr BYTE DEFAULT_PITCH = 0, FIXED_PITCH = 1, VARIABLE_PITCH = 2;
// The family takes the upper four bits of the byte and the pitch the lowest two: FF_MODERN |
// FIXED_PITCH is 0x31. The families are numbers, not bits: 0x30 contains both 0x10 and 0x20, so
// mask with 0xF0 and compare.
inline constexpr BYTE FF_DONTCARE = 0, FF_ROMAN = 0x10, FF_SWISS = 0x20, FF_MODERN = 0x30, FF_SCRIPT = 0x40,
                      FF_DECORATIVE = 0x50;
/// Set for fonts of varying width: the platform's bit has the opposite meaning of its name.
inline constexpr BYTE TMPF_FIXED_PITCH = 1, TMPF_VECTOR = 2, TMPF_TRUETYPE = 4;
inline constexpr DWORD RASTER_FONTTYPE = 1, DEVICE_FONTTYPE = 2, TRUETYPE_FONTTYPE = 4;

struct LOGFONT {
    // Positive for the height of the whole cell, negative for the height of the characters without
    // the internal leading, 0 for a default. So -16 gives larger letters than 16 in a font that
    // has such leading.
    LONG lfHeight;
    // 0 lets the width follow from the height.
    LONG lfWidth;
    // In tenths of a degree, counterclockwise: 900 is text that runs straight up.
    LONG lfEscapement;
    LONG lfOrientation;
    LONG lfWeight;
    BYTE lfItalic;
    BYTE lfUnderline;
    BYTE lfStrikeOut;
    BYTE lfCharSet;
    BYTE lfOutPrecision;
    BYTE lfClipPrecision;
    BYTE lfQuality;
    BYTE lfPitchAndFamily;
    // The closing null character counts, which leaves 31 characters for the name.
    WCHAR lfFaceName[LF_FACESIZE];
};

// The LOGFONT must stay the first member: a FONTENUMPROC gets a pointer to LOGFONT, and callbacks
// cast it to this record to reach the longer names.
struct ENUMLOGFONTEX {
    LOGFONT elfLogFont;
    WCHAR elfFullName[LF_FULLFACESIZE];
    WCHAR elfStyle[LF_FACESIZE];
    WCHAR elfScript[LF_FACESIZE];
};

// Ascent and descent add up to the height: 13 above the baseline and 3 below it make 16. The
// internal leading is part of that height, while the external leading is extra space between lines
// that the caller adds.
struct TEXTMETRIC {
    LONG tmHeight;
    LONG tmAscent;
    LONG tmDescent;
    LONG tmInternalLeading;
    LONG tmExternalLeading;
    LONG tmAveCharWidth;
    LONG tmMaxCharWidth;
    LONG tmWeight;
    LONG tmOverhang;
    LONG tmDigitizedAspectX;
    LONG tmDigitizedAspectY;
    WCHAR tmFirstChar;
    WCHAR tmLastChar;
    WCHAR tmDefaultChar;
    WCHAR tmBreakChar;
    BYTE tmItalic;
    BYTE tmUnderlined;
    BYTE tmStruckOut;
    BYTE tmPitchAndFamily;
    BYTE tmCharSet;
};

using FONTENUMPROC = int (*)(const LOGFONT* font, const TEXTMETRIC* metric, DWORD type, LPARAM parameter);

// Text
inline constexpr UINT DT_TOP = 0, DT_LEFT = 0, DT_CENTER = 1, DT_RIGHT = 2, DT_VCENTER = 4, DT_BOTTOM = 8,
                      DT_WORDBREAK = 0x10, DT_SINGLELINE = 0x20, DT_EXPANDTABS = 0x40, DT_TABSTOP = 0x80,
                      DT_NOCLIP = 0x100, DT_EXTERNALLEADING = 0x200, DT_CALCRECT = 0x400, DT_NOPREFIX = 0x800,
                      DT_INTERNAL = 0x1000, DT_EDITCONTROL = 0x2000, DT_PATH_ELLIPSIS = 0x4000,
                      DT_END_ELLIPSIS = 0x8000, DT_MODIFYSTRING = 0x10000, DT_RTLREADING = 0x20000,
                      DT_WORD_ELLIPSIS = 0x40000, DT_NOFULLWIDTHCHARBREAK = 0x80000, DT_HIDEPREFIX = 0x100000,
                      DT_PREFIXONLY = 0x200000;
inline constexpr UINT ETO_OPAQUE = 2, ETO_CLIPPED = 4, ETO_RTLREADING = 0x80;
// These are not all single bits. TA_CENTER (6) contains TA_RIGHT (2), and TA_BASELINE (24)
// contains TA_BOTTOM (8), so a test must mask with the larger number and compare: (align &
// TA_CENTER) == TA_RIGHT.
inline constexpr UINT TA_NOUPDATECP = 0, TA_UPDATECP = 1, TA_LEFT = 0, TA_RIGHT = 2, TA_CENTER = 6, TA_TOP = 0,
                      TA_BOTTOM = 8, TA_BASELINE = 24, TA_RTLREADING = 256;

struct DRAWTEXTPARAMS {
    // The caller sets this to the size of the record before the call.
    UINT cbSize;
    int iTabLength;
    int iLeftMargin;
    int iRightMargin;
    // Goes the other way than the fields above: the drawing function reports here how many
    // characters it handled.
    UINT uiLengthDrawn;
};

// Edges and frame controls
inline constexpr UINT BDR_RAISEDOUTER = 1, BDR_SUNKENOUTER = 2, BDR_RAISEDINNER = 4, BDR_SUNKENINNER = 8, BDR_OUTER = 3,
                      BDR_INNER = 12, EDGE_RAISED = 5, EDGE_SUNKEN = 10, EDGE_ETCHED = 6, EDGE_BUMP = 9;
// Corners and the full frame are sums of the sides: BF_TOPLEFT is 1 | 2 = 3, and BF_RECT is 1 | 2
// | 4 | 8 = 15. Testing one with a plain & is therefore true as soon as one of its sides is set.
inline constexpr UINT BF_LEFT = 1, BF_TOP = 2, BF_RIGHT = 4, BF_BOTTOM = 8, BF_TOPLEFT = 3, BF_TOPRIGHT = 6,
                      BF_BOTTOMLEFT = 9, BF_BOTTOMRIGHT = 12, BF_RECT = 15, BF_DIAGONAL = 0x10, BF_MIDDLE = 0x800,
                      BF_SOFT = 0x1000, BF_ADJUST = 0x2000, BF_FLAT = 0x4000, BF_MONO = 0x8000;
inline constexpr UINT DFC_CAPTION = 1, DFC_MENU = 2, DFC_SCROLL = 3, DFC_BUTTON = 4, DFC_POPUPMENU = 5;
// Shapes have a meaning only together with their DFC_ kind: 1 is the minimize button for
// DFC_CAPTION, a check mark for DFC_MENU and the down arrow for DFC_SCROLL.
inline constexpr UINT DFCS_CAPTIONCLOSE = 0, DFCS_CAPTIONMIN = 1, DFCS_CAPTIONMAX = 2, DFCS_CAPTIONRESTORE = 3,
                      DFCS_CAPTIONHELP = 4;
inline constexpr UINT DFCS_MENUARROW = 0, DFCS_MENUCHECK = 1, DFCS_MENUBULLET = 2, DFCS_MENUARROWRIGHT = 4;
inline constexpr UINT DFCS_SCROLLUP = 0, DFCS_SCROLLDOWN = 1, DFCS_SCROLLLEFT = 2, DFCS_SCROLLRIGHT = 3,
                      DFCS_SCROLLCOMBOBOX = 5, DFCS_SCROLLSIZEGRIP = 8, DFCS_SCROLLSIZEGRIPRIGHT = 0x10;
inline constexpr UINT DFCS_BUTTONCHECK = 0, DFCS_BUTTONRADIO = 4, DFCS_BUTTON3STATE = 8, DFCS_BUTTONPUSH = 0x10;
// States start at 0x100, above the shapes of each kind, so that both fit in one number:
// DFCS_BUTTONPUSH | DFCS_PUSHED is 0x210.
inline constexpr UINT DFCS_INACTIVE = 0x100, DFCS_PUSHED = 0x200, DFCS_CHECKED = 0x400, DFCS_TRANSPARENT = 0x800,
                      DFCS_HOT = 0x1000, DFCS_ADJUSTRECT = 0x2000, DFCS_FLAT = 0x4000, DFCS_MONO = 0x8000;
// The DST_ kind is a number in the lowest four bits, and the DSS_ flags lie above it: DST_ICON |
// DSS_DISABLED is 0x23. Mask the kind out before comparing, since DST_ICON (3) also contains the
// bits of DST_TEXT and DST_PREFIXTEXT.
inline constexpr UINT DST_COMPLEX = 0, DST_TEXT = 1, DST_PREFIXTEXT = 2, DST_ICON = 3, DST_BITMAP = 4, DSS_NORMAL = 0,
                      DSS_UNION = 0x10, DSS_DISABLED = 0x20, DSS_MONO = 0x80, DSS_HIDEPREFIX = 0x200,
                      DSS_PREFIXONLY = 0x400, DSS_RIGHT = 0x8000;
using DRAWSTATEPROC = BOOL (*)(HDC context, LPARAM data, WPARAM more, int width, int height);

// Palettes. The display has true colours, so a palette is only a list of them.
struct PALETTEENTRY {
    BYTE peRed;
    BYTE peGreen;
    BYTE peBlue;
    BYTE peFlags;
};
// The record has room for one entry, so a longer palette needs a larger block: 16 entries take 8 +
// 15 * 4 = 68 bytes.
struct LOGPALETTE {
    WORD palVersion;
    WORD palNumEntries;
    PALETTEENTRY palPalEntry[1];  ///< as many as the count says
};
// The 2 in the high byte marks a colour to be matched in the palette. Red gives 0x020000FF, which
// is not equal to RGB(255, 0, 0) until the high byte is masked off.
constexpr COLORREF PALETTERGB(int red, int green, int blue) {
    return 0x02000000 | RGB(red, green, blue);
}

// Printing
struct DOCINFO {
    int cbSize;
    LPCTSTR lpszDocName;
    LPCTSTR lpszOutput;  ///< a PDF file to write in the place of a job for the printer, or null
};

// Bitmaps
struct BITMAP {
    LONG bmType;
    LONG bmWidth;
    LONG bmHeight;
    // The distance from one row to the next with its padding. In a DIB, rows end on four bytes: 5
    // pixels of 24 bits are 15 bytes, but the next row starts after 16.
    LONG bmWidthBytes;
    WORD bmPlanes;
    WORD bmBitsPixel;
    LPVOID bmBits;
};

struct BITMAPINFOHEADER {
    DWORD biSize;
    LONG biWidth;
    LONG biHeight;  ///< negative: the first row is the top one
    WORD biPlanes;
    WORD biBitCount;
    DWORD biCompression;
    // May be 0 for BI_RGB, where the size follows from width, height and depth.
    DWORD biSizeImage;
    LONG biXPelsPerMeter;
    LONG biYPelsPerMeter;
    // 0 stands for the full table of the depth, so 256 colours at 8 bits, and not for a picture
    // without colours.
    DWORD biClrUsed;
    DWORD biClrImportant;
};

// Blue comes first in memory, while a COLORREF has red in its lowest byte. The two cannot be
// copied into each other without swapping red and blue.
struct RGBQUAD {
    BYTE rgbBlue;
    BYTE rgbGreen;
    BYTE rgbRed;
    BYTE rgbReserved;
};

// The one colour is just the start of the table, and the caller allocates the rest behind it: 40 +
// 256 * 4 = 1064 bytes for 8 bits per pixel. With BI_BITFIELDS three colour masks stand in that
// place.
struct BITMAPINFO {
    BITMAPINFOHEADER bmiHeader;
    RGBQUAD bmiColors[1];
};

struct DIBSECTION {
    BITMAP dsBm;
    BITMAPINFOHEADER dsBmih;
    DWORD dsBitfields[3];
    HANDLE dshSection;
    DWORD dsOffset;
};

inline constexpr DWORD BI_RGB = 0, BI_BITFIELDS = 3;
inline constexpr UINT DIB_RGB_COLORS = 0;
inline constexpr DWORD CBM_INIT = 4;

// The constant alpha applies to the whole source, and 255 leaves it as it is. With AC_SRC_ALPHA
// each pixel's own alpha counts too, and its colours must already be multiplied by that alpha.
struct BLENDFUNCTION {
    BYTE BlendOp;
    BYTE BlendFlags;
    BYTE SourceConstantAlpha;
    BYTE AlphaFormat;
};
inline constexpr BYTE AC_SRC_OVER = 0, AC_SRC_ALPHA = 1;

struct TRIVERTEX {
    LONG x;
    LONG y;
    // Channels have 16 bits, so a value of 8 bits belongs in the upper byte: 0x80 becomes 0x8000.
    // Stored unshifted it would be almost black.
    USHORT Red;
    USHORT Green;
    USHORT Blue;
    USHORT Alpha;
};
// Both fields are indexes into the array of TRIVERTEX that goes with the call, not coordinates.
// The same holds for the triangle.
struct GRADIENT_RECT {
    ULONG UpperLeft;
    ULONG LowerRight;
};
struct GRADIENT_TRIANGLE {
    ULONG Vertex1;
    ULONG Vertex2;
    ULONG Vertex3;
};
inline constexpr ULONG GRADIENT_FILL_RECT_H = 0, GRADIENT_FILL_RECT_V = 1, GRADIENT_FILL_TRIANGLE = 2;
inline constexpr UINT FLOODFILLBORDER = 0, FLOODFILLSURFACE = 1;

// Icons, cursors and pictures from resources
struct ICONINFO {
    // TRUE for an icon, FALSE for a cursor; the hotspot matters for the latter.
    BOOL fIcon;
    DWORD xHotspot;
    DWORD yHotspot;
    // Needed in both directions. If hbmColor is null, this bitmap has twice the height of the
    // icon, with the mask in the upper half and the picture in the lower one.
    HBITMAP hbmMask;
    HBITMAP hbmColor;
};
inline constexpr UINT DI_MASK = 1, DI_IMAGE = 2, DI_NORMAL = 3, DI_COMPAT = 4, DI_DEFAULTSIZE = 8, DI_NOMIRROR = 0x10;
inline constexpr UINT IMAGE_BITMAP = 0, IMAGE_ICON = 1, IMAGE_CURSOR = 2;
inline constexpr UINT LR_DEFAULTCOLOR = 0, LR_DEFAULTSIZE = 0x40, LR_LOADMAP3DCOLORS = 0x1000,
                      LR_CREATEDIBSECTION = 0x2000, LR_SHARED = 0x8000;
// Numbers dressed as pointers: they must go through IS_INTRESOURCE before anything reads them as
// text. MakeSystemPicture accepts cursors from 32512 to 32651, the first and last number here, so
// one outside that range needs a change there too.
inline const LPCTSTR IDC_ARROW = MAKEINTRESOURCE(32512), IDC_IBEAM = MAKEINTRESOURCE(32513),
                     IDC_WAIT = MAKEINTRESOURCE(32514), IDC_CROSS = MAKEINTRESOURCE(32515),
                     IDC_UPARROW = MAKEINTRESOURCE(32516), IDC_SIZENWSE = MAKEINTRESOURCE(32642),
                     IDC_SIZENESW = MAKEINTRESOURCE(32643), IDC_SIZEWE = MAKEINTRESOURCE(32644),
                     IDC_SIZENS = MAKEINTRESOURCE(32645), IDC_SIZEALL = MAKEINTRESOURCE(32646),
                     IDC_NO = MAKEINTRESOURCE(32648), IDC_HAND = MAKEINTRESOURCE(32649),
                     IDC_APPSTARTING = MAKEINTRESOURCE(32650), IDC_HELP = MAKEINTRESOURCE(32651);
// These overlap with the cursors: 32512 is both IDI_APPLICATION and IDC_ARROW. A lookup by number
// therefore has to know which kind is wanted.
inline const LPCTSTR IDI_APPLICATION = MAKEINTRESOURCE(32512), IDI_HAND = MAKEINTRESOURCE(32513),
                     IDI_QUESTION = MAKEINTRESOURCE(32514), IDI_EXCLAMATION = MAKEINTRESOURCE(32515),
                     IDI_ASTERISK = MAKEINTRESOURCE(32516), IDI_ERROR = IDI_HAND, IDI_WARNING = IDI_EXCLAMATION,
                     IDI_INFORMATION = IDI_ASTERISK;

// System colours
inline constexpr int COLOR_SCROLLBAR = 0, COLOR_BACKGROUND = 1, COLOR_DESKTOP = 1, COLOR_ACTIVECAPTION = 2,
                     COLOR_INACTIVECAPTION = 3, COLOR_MENU = 4, COLOR_WINDOW = 5, COLOR_WINDOWFRAME = 6,
                     COLOR_MENUTEXT = 7, COLOR_WINDOWTEXT = 8, COLOR_CAPTIONTEXT = 9, COLOR_ACTIVEBORDER = 10,
                     COLOR_INACTIVEBORDER = 11, COLOR_APPWORKSPACE = 12, COLOR_HIGHLIGHT = 13, COLOR_HIGHLIGHTTEXT = 14,
                     COLOR_BTNFACE = 15, COLOR_3DFACE = 15, COLOR_BTNSHADOW = 16, COLOR_3DSHADOW = 16,
                     COLOR_GRAYTEXT = 17, COLOR_BTNTEXT = 18, COLOR_INACTIVECAPTIONTEXT = 19, COLOR_BTNHIGHLIGHT = 20,
                     COLOR_3DHIGHLIGHT = 20, COLOR_3DHILIGHT = 20, COLOR_BTNHILIGHT = 20, COLOR_3DDKSHADOW = 21,
                     COLOR_3DLIGHT = 22, COLOR_INFOTEXT = 23, COLOR_INFOBK = 24, COLOR_HOTLIGHT = 26,
                     COLOR_GRADIENTACTIVECAPTION = 27, COLOR_GRADIENTINACTIVECAPTION = 28, COLOR_MENUHILIGHT = 29,
                     COLOR_MENUBAR = 30;

// Image lists
inline constexpr UINT ILC_MASK = 1, ILC_COLOR = 0, ILC_COLOR4 = 4, ILC_COLOR8 = 8, ILC_COLOR16 = 0x10,
                      ILC_COLOR24 = 0x18, ILC_COLOR32 = 0x20, ILC_COLORDDB = 0xFE, ILC_MIRROR = 0x2000;
inline constexpr UINT ILD_NORMAL = 0, ILD_TRANSPARENT = 1, ILD_BLEND25 = 2, ILD_FOCUS = 2, ILD_BLEND50 = 4,
                      ILD_SELECTED = 4, ILD_BLEND = 4, ILD_MASK = 0x10, ILD_IMAGE = 0x20, ILD_ROP = 0x40,
                      ILD_OVERLAYMASK = 0xF00, ILD_SCALE = 0x2000;
// The index must stay within 15 to fit ILD_OVERLAYMASK: 2 gives 0x200, but 32 would give 0x2000,
// which is ILD_SCALE.
constexpr UINT INDEXTOOVERLAYMASK(UINT index) {
    return index << 8;
}
inline constexpr DWORD ILS_NORMAL = 0, ILS_SATURATE = 4, ILS_ALPHA = 8;
// Both have a high byte that RGB does not produce, so they cannot be mistaken for a real colour,
// not even for white (0x00FFFFFF).
inline constexpr COLORREF CLR_NONE = 0xFFFFFFFF, CLR_DEFAULT = 0xFF000000;

struct IMAGEINFO {
    HBITMAP hbmImage;
    HBITMAP hbmMask;
    int Unused1;
    int Unused2;
    // Where the one image lies within hbmImage, which can hold many of them.
    RECT rcImage;
};

struct IMAGELISTDRAWPARAMS {
    DWORD cbSize;
    HIMAGELIST himl;
    int i;
    HDC hdcDst;
    int x;
    int y;
    int cx;
    int cy;
    int xBitmap;
    int yBitmap;
    COLORREF rgbBk;
    COLORREF rgbFg;
    UINT fStyle;
    // Counts only if fStyle contains ILD_ROP.
    DWORD dwRop;
    DWORD fState;
    // With ILS_ALPHA in fState this is the alpha for the whole image.
    DWORD Frame;
    COLORREF crEffect;
};
