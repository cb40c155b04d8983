#pragma once

#include "platform/base/Types.h"

class CArchive;
class CObject;

/// What a class knows of itself at run time. Classes that can be created are also found by name, as long as their code
/// is in the program: the linker leaves out what nothing refers to.
struct CRuntimeClass {
    const char* m_lpszClassName;
    int m_nObjectSize;
    UINT m_wSchema;
    CObject* (*m_pfnCreateObject)();  ///< null if objects cannot be made from the record
    const CRuntimeClass* m_pBaseClass;

    /// The caller owns the object. Null if the class has no way to create one.
    CObject* CreateObject() const;
    /// True for the class itself too.
    BOOL IsDerivedFrom(const CRuntimeClass* base) const;

    static CRuntimeClass* FromName(const char* name);
    static CRuntimeClass* FromName(LPCWSTR name);
};

/// The schema of classes whose objects are never stored, and the bit of those that read every stored schema.
inline constexpr UINT kNoSchema = 0xFFFF;
inline constexpr UINT VERSIONABLE_SCHEMA = 0x80000000;

class CObject {
public:
    static CRuntimeClass classCObject;
    static CRuntimeClass* GetThisClass() { return &classCObject; }

    virtual ~CObject() = default;
    CObject(const CObject&) = delete;
    CObject& operator=(const CObject&) = delete;

    virtual CRuntimeClass* GetRuntimeClass() const { return &classCObject; }
    virtual void Serialize(CArchive&) {}

    BOOL IsKindOf(const CRuntimeClass* base) const { return GetRuntimeClass()->IsDerivedFrom(base); }
    BOOL IsSerializable() const { return GetRuntimeClass()->m_wSchema != kNoSchema; }

protected:
    CObject() = default;
};

/// Makes a class known by name from the program's start on.
class ClassRegistration {
public:
    explicit ClassRegistration(CRuntimeClass* runtimeClass);
};

#define RUNTIME_CLASS(name) (&name::class##name)

#define DECLARE_DYNAMIC(name)              \
public:                                    \
    static CRuntimeClass class##name;      \
    static CRuntimeClass* GetThisClass() { \
        return &class##name;               \
    }                                      \
    CRuntimeClass* GetRuntimeClass() const override;

#define DECLARE_DYNCREATE(name) \
    DECLARE_DYNAMIC(name)       \
    static CObject* CreateObject();

#define DECLARE_SERIAL(name) \
    DECLARE_DYNCREATE(name)  \
    friend CArchive& operator>>(CArchive& archive, name*& object);

#define ZEDADUVO_RUNTIME_CLASS(name, base, schema, create)                                                        \
    constinit CRuntimeClass name::class##name = {#name, sizeof(class name), schema, create, RUNTIME_CLASS(base)}; \
    CRuntimeClass* name::GetRuntimeClass() const {                                                                \
        return RUNTIME_CLASS(name);                                                                               \
    }

#define IMPLEMENT_DYNAMIC(name, base) ZEDADUVO_RUNTIME_CLASS(name, base, kNoSchema, nullptr)

#define IMPLEMENT_DYNCREATE(name, base)                               \
    CObject* name::CreateObject() {                                   \
        return new name;                                              \
    }                                                                 \
    ZEDADUVO_RUNTIME_CLASS(name, base, kNoSchema, name::CreateObject) \
    static const ClassRegistration registrationOf##name(RUNTIME_CLASS(name));

/// The file needs platform/base/objects/Archive.h.
#define IMPLEMENT_SERIAL(name, base, schema)                                  \
    CObject* name::CreateObject() {                                           \
        return new name;                                                      \
    }                                                                         \
    ZEDADUVO_RUNTIME_CLASS(name, base, schema, name::CreateObject)            \
    static const ClassRegistration registrationOf##name(RUNTIME_CLASS(name)); \
    [[maybe_unused]] CArchive& operator>>(CArchive& archive, name*& object) { \
        object = static_cast<name*>(archive.ReadObject(RUNTIME_CLASS(name))); \
        return archive;                                                       \
    }
