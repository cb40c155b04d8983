#include "uilib/docking/manager/LayoutReading.h"

#include "platform/base/objects/Archive.h"
#include "uilib/docking/Places.h"

namespace {

CRect ReadStoredRect(CArchive& archive) {
    CRect rect;
    archive >> rect;
    CZavuLayoutReading::Require(IsSaneRect(rect));
    return rect;
}

}  // namespace

CZavuLayoutReading::CZavuLayoutReading() : m_pOuter(std::exchange(m_pCurrent, this)) {}

CZavuLayoutReading::~CZavuLayoutReading() {
    m_pCurrent = m_pOuter;
    for (CWnd* window : m_made) {
        window->DestroyWindow();
    }
}

void CZavuLayoutReading::ClaimPlace(int barId) {
    Require(!m_pCurrent || barId == -1 || m_pCurrent->m_claimed.insert(barId).second);
}

void CZavuLayoutReading::NoteMade(CWnd* window) {
    if (m_pCurrent) {
        m_pCurrent->m_made.AddTail(window);
    }
}

void CZavuLayoutReading::Require(bool isSound) {
    if (!isSound) {
        throw CArchiveException(CArchiveException::badIndex);
    }
}

int CZavuLayoutReading::ReadCount(CArchive& archive) {
    int count = 0;
    archive >> count;
    Require(count >= 0 && static_cast<ULONGLONG>(count) <= archive.GetFile()->GetLength() / sizeof(DWORD));
    return count;
}

CRect CZavuLayoutReading::ReadRect(CArchive& archive) {
    return m_scale.Convert(ReadStoredRect(archive));
}

CRect CZavuLayoutReading::ReadFloatingRect(CArchive& archive) {
    return m_scale.ConvertSize(ReadStoredRect(archive));
}
