#pragma once

#include <concepts>
#include <type_traits>

#include "platform/base/objects/Archive.h"

/// How the containers store their elements. A program may specialise it for types of its own.
///
/// Numbers and records go as their bytes, texts and objects in their archive forms; a type with an archive operator
/// uses that. Pointers to anything but objects mean nothing in another run and are refused.
template <class Type>
void SerializeElements(CArchive& archive, Type* elements, INT_PTR count) {
    using Pointed = std::remove_pointer_t<Type>;
    if constexpr (std::is_pointer_v<Type> && std::derived_from<Pointed, CObject>) {
        for (Type* element = elements; element != elements + count; ++element) {
            if (archive.IsStoring()) {
                archive.WriteObject(*element);
                continue;
            }
            CObject* object = archive.ReadObject(Pointed::GetThisClass());
            *element = dynamic_cast<Type>(object);
            if (object && !*element) {
                throw CArchiveException(CArchiveException::badClass);
            }
        }
    } else if constexpr (std::is_pointer_v<Type>) {
        throw CNotSupportedException();
    } else if constexpr (std::derived_from<Type, CObject>) {
        for (Type* element = elements; element != elements + count; ++element) {
            element->Serialize(archive);
        }
    } else if constexpr (requires(Type & element) { archive >> element; }) {
        for (Type* element = elements; element != elements + count; ++element) {
            if (archive.IsStoring()) {
                archive << *element;
            } else {
                archive >> *element;
            }
        }
    } else {
        static_assert(std::is_trivially_copyable_v<Type>, "Give this type archive operators");
        const auto size = static_cast<UINT>(static_cast<std::size_t>(count) * sizeof(Type));
        if (archive.IsStoring()) {
            archive.Write(elements, size);
        } else {
            archive.ReadExactly(elements, size);
        }
    }
}
