#pragma once

#include <memory>

#include "platform/base/objects/List.h"
#include "platform/base/variants/Variant.h"

/// Indexes into the planner's strip of images.
using CZavuImageIndexes = CList<int, int>;

/// One value in a CZavuAppointmentPropertyList.
class CZavuAppointmentBaseProperty : public CObject {
    DECLARE_SERIAL(CZavuAppointmentBaseProperty)

public:
    CZavuAppointmentBaseProperty() = default;

    virtual BOOL IsValid() const { return FALSE; }
    /// A property of another kind changes nothing.
    virtual CZavuAppointmentBaseProperty& operator=(const CZavuAppointmentBaseProperty&) { return *this; }
    virtual bool operator==(const CZavuAppointmentBaseProperty& other) const { return this == &other; }
    virtual bool operator!=(const CZavuAppointmentBaseProperty& other) const { return !operator==(other); }

    /// Of the same run-time class.
    std::unique_ptr<CZavuAppointmentBaseProperty> Clone() const;
};

/// A date, a number, a truth value or a text. Conversions that are impossible throw a _com_error.
class CZavuAppointmentProperty : public CZavuAppointmentBaseProperty {
    DECLARE_SERIAL(CZavuAppointmentProperty)

public:
    CZavuAppointmentProperty() = default;
    explicit CZavuAppointmentProperty(const COleDateTime& date);
    explicit CZavuAppointmentProperty(double number) : m_Value(number) {}
    explicit CZavuAppointmentProperty(BOOL flag) : m_Value(flag != FALSE) {}
    explicit CZavuAppointmentProperty(const CString& text) : m_Value(text) {}
    /// Kept in 32 bits.
    explicit CZavuAppointmentProperty(long number) : m_Value(static_cast<std::int32_t>(number)) {}

    VARTYPE GetVarType() const { return m_Value.vt; }
    COleDateTime ToDateTime() const { return ToNumber(); }
    COleDateTimeSpan ToDateTimeSpan() const { return ToNumber(); }
    BOOL ToBOOL() const { return static_cast<bool>(m_Value); }
    CString ToString() const { return static_cast<CString>(m_Value); }
    long ToLong() const { return static_cast<std::int32_t>(m_Value); }

    BOOL IsValid() const override { return m_Value.vt != VT_EMPTY; }
    CZavuAppointmentProperty& operator=(const CZavuAppointmentBaseProperty& other) override;
    bool operator==(const CZavuAppointmentBaseProperty& other) const override;
    void Serialize(CArchive& archive) override;

private:
    double ToNumber() const { return m_Value.vt == VT_DATE ? m_Value.date : static_cast<double>(m_Value); }

    COleVariant m_Value;
};

class CZavuAppointmentPropertyImages : public CZavuAppointmentBaseProperty {
    DECLARE_SERIAL(CZavuAppointmentPropertyImages)

public:
    CZavuAppointmentPropertyImages() = default;
    explicit CZavuAppointmentPropertyImages(const CZavuImageIndexes& images) { m_lstImages.AddTail(&images); }

    /// Replaces what the list holds.
    void GetImages(CZavuImageIndexes& images) const;

    BOOL IsValid() const override { return TRUE; }
    CZavuAppointmentPropertyImages& operator=(const CZavuAppointmentBaseProperty& other) override;
    CZavuAppointmentPropertyImages& operator=(const CZavuAppointmentPropertyImages& other) {
        return *this = static_cast<const CZavuAppointmentBaseProperty&>(other);
    }
    bool operator==(const CZavuAppointmentBaseProperty& other) const override;
    void Serialize(CArchive& archive) override;

private:
    CZavuImageIndexes m_lstImages;
};
