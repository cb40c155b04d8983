#pragma once

#include <optional>
#include <vector>

#include "platform/base/text/String.h"

/// A text, or the number of a resource in its place.
struct TextOrNumber {
    CString text;
    WORD number = 0;

    /// Serves wherever a resource name is asked for.
    LPCWSTR Get() const { return number ? MAKEINTRESOURCE(number) : text.GetString(); }
};

/// One control of a dialog. Places and sizes are in dialog units, from the dialog's client area.
struct DialogControl {
    CString className;
    DWORD id = 0;
    /// For a picture, the number or name of its resource.
    TextOrNumber text;
    DWORD style = 0;
    DWORD extendedStyle = 0;
    DWORD helpId = 0;
    SHORT x = 0, y = 0, width = 0, height = 0;
};

/// A dialog as its script describes it, controls in tab order.
struct DialogTemplate {
    CString title;
    CString className;  ///< empty: the dialogs' own window class
    TextOrNumber menu;
    DWORD style = 0;
    DWORD extendedStyle = 0;
    DWORD helpId = 0;
    SHORT x = 0, y = 0, width = 0, height = 0;
    CString fontName;  ///< empty: the system's font
    WORD fontPointSize = 0;
    WORD fontWeight = 0;  ///< 0: as the font comes
    bool fontItalic = false;
    /// In pixels, and not in the script: by how much the program enlarges the window before it shows it. The dialog is
    /// made to fit its screen with that.
    int addedWidth = 0, addedHeight = 0;
    std::vector<DialogControl> controls;
};

/// None if the module has no such dialog.
std::optional<DialogTemplate> LoadDialogTemplate(HMODULE module, LPCWSTR name);

template <class Stream>
void VisitFields(Stream& stream, TextOrNumber& name) {
    stream(name.text, name.number);
}

template <class Stream>
void VisitFields(Stream& stream, DialogControl& control) {
    stream(control.className, control.id, control.text, control.style, control.extendedStyle, control.helpId, control.x,
           control.y, control.width, control.height);
}

template <class Stream>
void VisitFields(Stream& stream, DialogTemplate& dialog) {
    stream(dialog.title, dialog.className, dialog.menu, dialog.style, dialog.extendedStyle, dialog.helpId, dialog.x,
           dialog.y, dialog.width, dialog.height, dialog.fontName, dialog.fontPointSize, dialog.fontWeight,
           dialog.fontItalic, dialog.controls);
}
