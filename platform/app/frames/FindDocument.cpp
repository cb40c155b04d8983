#include "platform/app/frames/FindDocument.h"

#include <filesystem>
#include <string>
#include <system_error>

#include "platform/app/core/WinApp.h"
#include "platform/app/frames/DocTemplate.h"
#include "platform/app/frames/Document.h"
#include "platform/base/files/Path.h"

namespace {

bool IsSameFile(const CString& open, const std::string& path) {
    const std::string former = ToHostPath(open.View());
    std::error_code error;
    return !former.empty() && (former == path || std::filesystem::equivalent(former, path, error));
}

}  // namespace

CDocument* FindDocument(const CDocTemplate& kind, LPCTSTR path) {
    const std::string wanted = ToHostPath(CString(path).View());
    for (POSITION next = kind.GetFirstDocPosition(); next;) {
        if (CDocument* const document = kind.GetNextDoc(next); IsSameFile(document->GetPathName(), wanted)) {
            return document;
        }
    }
    return nullptr;
}

CDocument* FindDocument(LPCTSTR path) {
    const CWinApp* const program = AfxGetApp();
    for (POSITION next = program ? program->GetFirstDocTemplatePosition() : nullptr; next;) {
        if (CDocument* const document = FindDocument(*program->GetNextDocTemplate(next), path)) {
            return document;
        }
    }
    return nullptr;
}
