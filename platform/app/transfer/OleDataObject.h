#pragma once

#include "platform/base/files/File.h"
#include "platform/windows/transfer/DragDrop.h"

/// What a drop target is offered, or what is on the clipboard. It may come from another program: trust none of it.
class COleDataObject {
public:
    COleDataObject() = default;
    /// The data stays the caller's.
    explicit COleDataObject(IDataObject* data) : m_lpDataObject(data) {}

    void Attach(IDataObject* data);
    /// From now on it answers for what the clipboard holds when it is asked.
    BOOL AttachClipboard();
    void Release() { Attach(nullptr); }

    BOOL IsDataAvailable(CLIPFORMAT format) const;
    /// A new block that the caller frees; null for a format that is not there, and for CF_BITMAP, which only
    /// GetClipboardData gives.
    HGLOBAL GetGlobalData(CLIPFORMAT format) const;
    /// The same as a file that the caller deletes.
    CFile* GetFileData(CLIPFORMAT format) const;

    IDataObject* m_lpDataObject = nullptr;

private:
    bool isClipboard_ = false;
};
