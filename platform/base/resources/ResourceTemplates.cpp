/*
 * Loads dialogs and menus by finding a resource's bytes and letting a RecordReader fill the
 * matching structure through its `VisitFields`.
 */
#include "platform/base/resources/DialogTemplate.h"
#include "platform/base/resources/MenuTemplate.h"
#include "platform/base/resources/RecordStream.h"
#include "platform/base/resources/Resource.h"

namespace {

template <class Template>
std::optional<Template> Load(HMODULE module, LPCWSTR name, LPCWSTR kind) {
    const std::span<const std::byte> bytes = FindResourceData(module, name, kind);
    if (bytes.empty()) {
        return std::nullopt;
    }
    Template result;
    RecordReader reader(bytes);
    // Bytes that end too early throw std::runtime_error here instead of giving none.
    reader(result);
    return result;
}

}  // namespace

std::optional<DialogTemplate> LoadDialogTemplate(HMODULE module, LPCWSTR name) {
    return Load<DialogTemplate>(module, name, RT_DIALOG);
}

std::optional<MenuTemplate> LoadMenuTemplate(HMODULE module, LPCWSTR name) {
    return Load<MenuTemplate>(module, name, RT_MENU);
}
