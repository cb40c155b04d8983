#include "uilib/planner/model/AppointmentProperty.h"

#include <algorithm>

IMPLEMENT_SERIAL(CZavuAppointmentBaseProperty, CObject, VERSIONABLE_SCHEMA | 1)
IMPLEMENT_SERIAL(CZavuAppointmentProperty, CZavuAppointmentBaseProperty, VERSIONABLE_SCHEMA | 1)
IMPLEMENT_SERIAL(CZavuAppointmentPropertyImages, CZavuAppointmentBaseProperty, VERSIONABLE_SCHEMA | 1)

std::unique_ptr<CZavuAppointmentBaseProperty> CZavuAppointmentBaseProperty::Clone() const {
    std::unique_ptr<CZavuAppointmentBaseProperty> copy(
        static_cast<CZavuAppointmentBaseProperty*>(GetRuntimeClass()->CreateObject()));
    if (copy) {
        *copy = *this;
    }
    return copy;
}

// ---- a single value ----

CZavuAppointmentProperty::CZavuAppointmentProperty(const COleDateTime& date) {
    m_Value.vt = VT_DATE;
    m_Value.date = date.m_dt;
}

CZavuAppointmentProperty& CZavuAppointmentProperty::operator=(const CZavuAppointmentBaseProperty& other) {
    if (const auto* const same = dynamic_cast<const CZavuAppointmentProperty*>(&other)) {
        m_Value = same->m_Value;
    }
    return *this;
}

bool CZavuAppointmentProperty::operator==(const CZavuAppointmentBaseProperty& other) const {
    const auto* const same = dynamic_cast<const CZavuAppointmentProperty*>(&other);
    if (!same || same->m_Value.vt != m_Value.vt) {
        return false;
    }
    switch (m_Value.vt) {
        case VT_EMPTY:
        case VT_NULL:
            return true;
        case VT_R4:
        case VT_R8:
        case VT_DATE:
            return same == this || ToNumber() == same->ToNumber();
        default:
            return ToString() == same->ToString();  // whole numbers and decimals lose nothing as texts
    }
}

void CZavuAppointmentProperty::Serialize(CArchive& archive) {
    if (archive.IsStoring()) {
        archive << static_cast<const VARIANT&>(m_Value);
    } else {
        archive >> m_Value;
    }
}

// ---- images ----

void CZavuAppointmentPropertyImages::GetImages(CZavuImageIndexes& images) const {
    if (&images != &m_lstImages) {
        images.RemoveAll();
        images.AddTail(&m_lstImages);
    }
}

CZavuAppointmentPropertyImages& CZavuAppointmentPropertyImages::operator=(const CZavuAppointmentBaseProperty& other) {
    if (const auto* const same = dynamic_cast<const CZavuAppointmentPropertyImages*>(&other)) {
        same->GetImages(m_lstImages);
    }
    return *this;
}

bool CZavuAppointmentPropertyImages::operator==(const CZavuAppointmentBaseProperty& other) const {
    const auto* const same = dynamic_cast<const CZavuAppointmentPropertyImages*>(&other);
    return same && std::ranges::equal(m_lstImages, same->m_lstImages);
}

void CZavuAppointmentPropertyImages::Serialize(CArchive& archive) {
    auto count = static_cast<DWORD>(m_lstImages.GetCount());
    if (archive.IsStoring()) {
        archive << count;
        for (const int image : m_lstImages) {
            archive << image;
        }
        return;
    }
    for (archive >> count; count > 0; --count) {
        int image = 0;
        archive >> image;
        m_lstImages.AddTail(image);
    }
}
