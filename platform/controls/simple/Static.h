#pragma once

#include "platform/controls/common/Control.h"
#include "platform/controls/simple/StaticMessages.h"

namespace controls {

/// How a text of this style is drawn: DT_ flags.
UINT TextFormatOf(DWORD style);

/// "Static": texts, pictures, lines and frames.
class Static : public Control {
public:
    explicit Static(HWND window) : Control(window) {}

protected:
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context) override;

private:
    DWORD Kind() const { return Style() & SS_TYPEMASK; }
    bool IsPicture() const { return Kind() == SS_ICON || Kind() == SS_BITMAP; }
    void LoadPicture(LPCTSTR name, HINSTANCE module);
    LRESULT SetPicture(HANDLE picture);
    /// Controls of pictures take the picture's size, unless their style keeps their own.
    void FitToPicture();
    SIZE PictureSize() const;
    void PaintPicture(HDC context, const RECT& client);
    void PaintText(HDC context, RECT client);
    void PaintOwn(HDC context, const RECT& client);

    HANDLE picture_ = nullptr;  ///< the program's, but for one that the template named
};

}  // namespace controls
