#pragma once

#include "platform/base/objects/Map.h"
#include "uilib/planner/model/AppointmentProperty.h"

/// Values by their numbers: how appointments and rules hand their data on. The list owns its properties.
class CZavuAppointmentPropertyList : public CObject {
    DECLARE_SERIAL(CZavuAppointmentPropertyList)

public:
    CZavuAppointmentPropertyList() = default;
    ~CZavuAppointmentPropertyList() override { RemoveAll(); }

    /// FALSE when the number is taken; the property then stays the caller's.
    BOOL Add(DWORD id, CZavuAppointmentBaseProperty* property);
    /// Replaces what is there.
    void Set(DWORD id, std::unique_ptr<CZavuAppointmentBaseProperty> property);
    template <class Value>
    void SetValue(DWORD id, const Value& value) {
        Set(id, std::make_unique<CZavuAppointmentProperty>(value));
    }
    /// The slot of the number, made empty when there is none. What is put there becomes the list's.
    CZavuAppointmentBaseProperty*& operator[](DWORD id) { return m_Properties[id]; }
    void CopyFrom(const CZavuAppointmentPropertyList& other);
    void RemoveAll();

    CZavuAppointmentBaseProperty* Get(DWORD id) const;
    /// Null also when the property is of another kind.
    const CZavuAppointmentProperty* GetValue(DWORD id) const {
        return dynamic_cast<const CZavuAppointmentProperty*>(Get(id));
    }
    BOOL PropertyExists(DWORD id) const { return Get(id) != nullptr; }
    int GetCount() const { return static_cast<int>(m_Properties.GetCount()); }
    POSITION GetStartPosition() const { return m_Properties.GetStartPosition(); }
    void GetNextProperty(POSITION& position, DWORD& id, CZavuAppointmentBaseProperty*& property) const {
        m_Properties.GetNextAssoc(position, id, property);
    }
    /// Calls `visit(id, property)`, but not for empty slots.
    template <class Visitor>
    void ForEach(Visitor visit) const {
        for (const auto* pair = m_Properties.PGetFirstAssoc(); pair; pair = m_Properties.PGetNextAssoc(pair)) {
            if (pair->value) {
                visit(pair->key, static_cast<const CZavuAppointmentBaseProperty&>(*pair->value));
            }
        }
    }

    virtual bool operator==(const CZavuAppointmentPropertyList& other) const;
    virtual bool operator!=(const CZavuAppointmentPropertyList& other) const { return !operator==(other); }
    /// Reading throws at a property that is missing, or whose number comes twice.
    void Serialize(CArchive& archive) override;

private:
    CMap<DWORD, DWORD, CZavuAppointmentBaseProperty*, CZavuAppointmentBaseProperty*> m_Properties;
};
