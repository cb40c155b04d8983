/*
 * Fills one table of class records by name from registration objects, looks classes up in it, and
 * answers kinship by walking a record's chain of bases.
 */
#include "platform/base/objects/Object.h"

#include <string_view>
#include <unordered_map>

#include "platform/base/text/HostText.h"

namespace {

using ClassesByName = std::unordered_map<std::string_view, CRuntimeClass*>;

ClassesByName& GetClasses() {
    // Made at first use, so registrations in other files may run in any order and still find it
    // ready.
    static ClassesByName classes;
    return classes;
}

}  // namespace

constinit CRuntimeClass CObject::classCObject = {"CObject", sizeof(CObject), kNoSchema, nullptr, nullptr};

CObject* CRuntimeClass::CreateObject() const {
    return m_pfnCreateObject ? m_pfnCreateObject() : nullptr;
}

BOOL CRuntimeClass::IsDerivedFrom(const CRuntimeClass* base) const {
    for (const CRuntimeClass* current = this; current; current = current->m_pBaseClass) {
        if (current == base) {
            return TRUE;
        }
    }
    return FALSE;
}

CRuntimeClass* CRuntimeClass::FromName(const char* name) {
    const auto found = GetClasses().find(name);
    return found == GetClasses().end() ? nullptr : found->second;
}

CRuntimeClass* CRuntimeClass::FromName(LPCWSTR name) {
    return FromName(ToUtf8(std::u16string_view(name)).c_str());
}

ClassRegistration::ClassRegistration(CRuntimeClass* runtimeClass) {
    // The first record under a name stays. The table keeps only a view of the name, whose
    // characters must outlive it.
    GetClasses().emplace(runtimeClass->m_lpszClassName, runtimeClass);
}
