#pragma once

// Drag and drop: between windows of the program, and with other programs.

#include <vector>

#include "platform/base/Types.h"
#include "platform/base/system/GlobalMemory.h"
#include "platform/base/variants/Result.h"

using CLIPFORMAT = WORD;
using DROPEFFECT = DWORD;
inline constexpr DROPEFFECT DROPEFFECT_NONE = 0;
inline constexpr DROPEFFECT DROPEFFECT_COPY = 1;
inline constexpr DROPEFFECT DROPEFFECT_MOVE = 2;
inline constexpr DROPEFFECT DROPEFFECT_LINK = 4;
/// Set by a target that is scrolling.
inline constexpr DROPEFFECT DROPEFFECT_SCROLL = 0x80000000;

inline constexpr HRESULT DRAGDROP_S_DROP = 0x00040100;
inline constexpr HRESULT DRAGDROP_S_CANCEL = 0x00040101;
inline constexpr HRESULT DRAGDROP_S_USEDEFAULTCURSORS = 0x00040102;
inline constexpr HRESULT DRAGDROP_E_NOTREGISTERED = static_cast<HRESULT>(0x80040100);
inline constexpr HRESULT DRAGDROP_E_ALREADYREGISTERED = static_cast<HRESULT>(0x80040101);
inline constexpr HRESULT DRAGDROP_E_INVALIDHWND = static_cast<HRESULT>(0x80040102);

/// One thing in several clipboard formats.
class IDataObject {
public:
    virtual ~IDataObject() = default;

    /// The best one first.
    virtual std::vector<CLIPFORMAT> Formats() = 0;
    /// A new block that the caller frees; null for a format that is not offered.
    virtual HGLOBAL GetData(CLIPFORMAT format) = 0;
};

class IDropSource {
public:
    virtual ~IDropSource() = default;

    /// Asked for each change of keys and buttons. S_OK goes on; the DRAGDROP_S_ codes drop or cancel.
    virtual HRESULT QueryContinueDrag(BOOL escapePressed, DWORD keyState) = 0;
    /// DRAGDROP_S_USEDEFAULTCURSORS when it sets no cursor of its own.
    virtual HRESULT GiveFeedback(DROPEFFECT effect) = 0;
};

/// `effect` comes in as what the source allows and goes out as what the target would do, or did. Points are on the
/// screen, `keyState` has the MK_ bits.
class IDropTarget {
public:
    virtual ~IDropTarget() = default;

    virtual HRESULT DragEnter(IDataObject* data, DWORD keyState, POINT point, DROPEFFECT* effect) = 0;
    virtual HRESULT DragOver(DWORD keyState, POINT point, DROPEFFECT* effect) = 0;
    virtual HRESULT DragLeave() = 0;
    virtual HRESULT Drop(IDataObject* data, DWORD keyState, POINT point, DROPEFFECT* effect) = 0;
};

/// The target must live until it is revoked or its window is destroyed.
HRESULT RegisterDragDrop(HWND window, IDropTarget* target);
HRESULT RevokeDragDrop(HWND window);
/// Called from the handler of a press; runs until the button is released or the drag cancelled. Windows, source and
/// target may disappear meanwhile. `effect` is what the target did with the data, 0 when it refused.
HRESULT DoDragDrop(IDataObject* data, IDropSource* source, DROPEFFECT allowed, DROPEFFECT* effect);
