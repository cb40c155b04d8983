/*
 * Prints windows as indented text and copies what a window shows on screen into a PNG. The listing
 * walks the window tree recursively and writes a line for a window before those of its children,
 * so depth alone gives the indentation. The picture goes from the window's device context through
 * a 32-bit memory bitmap to the encoder, and saving writes the resulting bytes to a file. An empty
 * byte vector stands for "no picture" along that path, and saving turns it into false.
 */
#include "tools/inspect/WindowReport.h"

#include <fstream>
#include <iomanip>
#include <sstream>

#include "platform/base/Geometry.h"
#include "platform/base/text/HostText.h"
#include "platform/desktop/PictureFile.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/WindowPlatform.h"

namespace inspect {

namespace {

struct StyleName {
    DWORD bits;
    const char* name;
};

constexpr StyleName kStyles[] = {
    {WS_POPUP, "popup"},
    {WS_CHILD, "child"},
    {WS_VISIBLE, "visible"},
    {WS_DISABLED, "disabled"},
    {WS_CAPTION, "caption"},
    {WS_BORDER, "border"},
    {WS_SYSMENU, "sysmenu"},
    {WS_THICKFRAME, "thickframe"},
    {WS_HSCROLL, "hscroll"},
    {WS_VSCROLL, "vscroll"},
    {WS_MINIMIZE, "minimized"},
    {WS_MAXIMIZE, "maximized"},
    {WS_CLIPCHILDREN, "clipchildren"},
};

std::string TextOf(HWND window) {
    CString text;
    const int length = GetWindowTextLength(window);
    // The buffer has one place more than the text length, for the terminating null that
    // GetWindowText writes.
    GetWindowText(window, text.GetBuffer(length + 1), length + 1);
    text.ReleaseBuffer();
    // Line breaks in a window's text are replaced, as they would break the rule of one line per
    // window.
    text.Replace(u"\r", u"\\r");
    text.Replace(u"\n", u"\\n");
    return ToUtf8(text);
}

std::string ClassOf(HWND window) {
    constexpr int longest = 256;
    WCHAR name[longest];
    // GetClassName returns the number of characters it copied, so the view needs no terminator; on
    // failure that is 0 and the result is an empty string.
    return ToUtf8(std::u16string_view(name, static_cast<std::size_t>(GetClassName(window, name, longest))));
}

void Describe(std::ostream& out, HWND window, int depth) {
    const auto style = static_cast<DWORD>(GetWindowLong(window, GWL_STYLE));
    CRect place;
    GetWindowRect(window, &place);
    out << std::string(static_cast<std::size_t>(depth) * 2, ' ') << "0x" << std::hex
        << reinterpret_cast<UINT_PTR>(window) << std::dec << ' ' << ClassOf(window);
    // Only a child window has a control id; for other windows the same slot holds a menu.
    if (style & WS_CHILD) {
        out << " id=" << GetDlgCtrlID(window);
    }
    out << ' ' << std::quoted(TextOf(window)) << " [";
    const char* separator = "";
    for (const StyleName& known : kStyles) {
        // A name may stand for several bits, and all of them must be set. WS_CAPTION includes
        // WS_BORDER, so a window with just the border bit prints "border", while one with a
        // caption prints "caption border".
        if ((style & known.bits) == known.bits) {
            out << separator << known.name;
            separator = " ";
        }
    }
    out << "] " << place.left << ',' << place.top << ' ' << place.Width() << 'x' << place.Height() << '\n';
    for (HWND child = GetWindow(window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        Describe(out, child, depth + 1);
    }
}

}  // namespace

std::string DescribeWindows(HWND root) {
    std::ostringstream out;
    if (root) {
        Describe(out, root, 0);
        return out.str();
    }
    // Top-level windows are the children of the desktop window, which itself gets no line, so they
    // start at depth 0.
    for (HWND window = GetWindow(GetDesktopWindow(), GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT)) {
        Describe(out, window, 0);
    }
    return out.str();
}

std::vector<BYTE> PictureOf(HWND window) {
    if (!IsWindowVisible(window)) {
        return {};
    }
    // Paints what is still pending, children included, before the pixels are copied; otherwise the
    // picture could show an outdated state.
    RedrawWindow(window, nullptr, nullptr, RDW_UPDATENOW | RDW_ALLCHILDREN);
    const HDC source = GetWindowDC(window);
    // Without the frame that the desktop draws around it.
    CRect seen;
    GetClipBox(source, &seen);
    std::vector<BYTE> file;
    // A window with nothing visible yields an empty vector, and no bitmap of size zero is
    // requested.
    if (!seen.IsRectEmpty()) {
        BITMAPINFO format{};
        // The negative height makes the top row come first in memory. At 32 bits a pixel the rows
        // have no padding, so the width also serves as the row length passed to the encoder.
        format.bmiHeader = {sizeof(BITMAPINFOHEADER), seen.Width(), -seen.Height(), 1, 32, BI_RGB, 0, 0, 0, 0, 0};
        void* bits = nullptr;
        const HBITMAP bitmap = CreateDIBSection(nullptr, &format, DIB_RGB_COLORS, &bits, nullptr, 0);
        const HDC target = CreateCompatibleDC(source);
        const HGDIOBJ before = SelectObject(target, bitmap);
        // What the window's shape cuts off is not seen either, and has remains of other pictures.
        const HRGN shape = CreateRectRgn(0, 0, 0, 0);
        if (GetWindowRgn(window, shape) != ERROR) {
            // The region counts from the window's corner, the bitmap from the corner of the
            // visible box. With a box starting at 8,8, a region point 10,10 moves to 2,2.
            OffsetRgn(shape, -seen.left, -seen.top);
            // Selecting turns it over with the window.
            SetLayout(target, GetLayout(source));
            // The device context keeps its own copy of the region, which is why the shape can be
            // deleted before the copying below.
            SelectClipRgn(target, shape);
            SetLayout(target, 0);
        }
        DeleteObject(shape);
        BitBlt(target, 0, 0, seen.Width(), seen.Height(), source, seen.left, seen.top, SRCCOPY);
        // The pixels belong to the bitmap, so encoding has to come before DeleteObject.
        file = desktop::EncodePng({static_cast<const DWORD*>(bits), seen.Width(), seen.Height(), seen.Width()}, false);
        // A bitmap can't be deleted properly while it is selected, so the former one goes back in
        // first.
        SelectObject(target, before);
        DeleteDC(target);
        DeleteObject(bitmap);
    }
    ReleaseDC(window, source);
    return file;
}

bool SavePicture(HWND window, const std::string& path) {
    const std::vector<BYTE> file = PictureOf(window);
    // The file is created or emptied even if there is no picture; the result then is false.
    std::ofstream out(path, std::ios::binary);
    out.write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
    return !file.empty() && out.good();
}

}  // namespace inspect
