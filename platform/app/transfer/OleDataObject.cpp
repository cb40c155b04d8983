/*
 * Reads dragged data and the clipboard in the same way, with `isClipboard_` choosing between them.
 * Nothing is kept between calls: each request goes to the source again, so two answers may differ
 * when the clipboard changes.
 */
#include "platform/app/transfer/OleDataObject.h"

#include <algorithm>

#include "platform/base/files/MemoryFile.h"
#include "platform/windows/transfer/Clipboard.h"

void COleDataObject::Attach(IDataObject* data) {
    m_lpDataObject = data;
    isClipboard_ = false;
}

BOOL COleDataObject::AttachClipboard() {
    m_lpDataObject = nullptr;
    isClipboard_ = true;
    return TRUE;
}

BOOL COleDataObject::IsDataAvailable(CLIPFORMAT format) const {
    if (isClipboard_) {
        return ::IsClipboardFormatAvailable(format);
    }
    return m_lpDataObject && std::ranges::count(m_lpDataObject->Formats(), format) != 0;
}

HGLOBAL COleDataObject::GetGlobalData(CLIPFORMAT format) const {
    // A bitmap is a GDI handle and no global memory block, so it can't be copied like one.
    if (format == CF_BITMAP) {
        return nullptr;
    }
    if (!isClipboard_) {
        return m_lpDataObject ? m_lpDataObject->GetData(format) : nullptr;
    }
    if (!::OpenClipboard(nullptr)) {
        return nullptr;
    }
    // The handle belongs to the clipboard and may be used only while that is open, so the copy
    // comes before closing.
    const HGLOBAL block = CopyGlobalBlock(::GetClipboardData(format));
    ::CloseClipboard();
    return block;
}

CFile* COleDataObject::GetFileData(CLIPFORMAT format) const {
    const HGLOBAL block = GetGlobalData(format);
    if (!block) {
        return nullptr;
    }
    auto* const file = new CSharedFile;
    file->SetHandle(block);
    return file;
}
