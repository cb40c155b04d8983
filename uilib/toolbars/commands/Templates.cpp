#include "uilib/toolbars/commands/Templates.h"

#include <algorithm>

#include "platform/app/core/WinApp.h"
#include "platform/app/frames/Document.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/app/frames/MultiDocTemplate.h"
#include "platform/app/frames/View.h"

std::vector<CMultiDocTemplate*> GetMultiDocTemplates() {
    std::vector<CMultiDocTemplate*> found;
    CWinApp* const app = AfxGetApp();
    for (POSITION position = app ? app->GetFirstDocTemplatePosition() : nullptr; position;) {
        if (auto* const documents = dynamic_cast<CMultiDocTemplate*>(app->GetNextDocTemplate(position))) {
            found.push_back(documents);
        }
    }
    return found;
}

std::vector<CMultiDocTemplate*> GetTemplatesWithMenus() {
    auto found = GetMultiDocTemplates();
    std::erase_if(found, [](const CMultiDocTemplate* documents) { return !documents->m_hMenuShared; });
    return found;
}

std::vector<HMENU> GetMenusLike(HMENU menu) {
    const auto all = GetTemplatesWithMenus();
    const auto own = std::ranges::find(all, menu, &CMultiDocTemplate::m_hMenuShared);
    std::vector<HMENU> menus{menu};
    for (const CMultiDocTemplate* const documents : all) {
        if (own != all.end() && documents->m_hMenuShared != menu && documents->m_nIDResource == (*own)->m_nIDResource) {
            menus.push_back(documents->m_hMenuShared);
        }
    }
    return menus;
}

std::vector<CFrameWnd*> GetFramesOf(const CMultiDocTemplate& documents) {
    std::vector<CFrameWnd*> frames;
    for (POSITION position = documents.GetFirstDocPosition(); position;) {
        const CDocument* const document = documents.GetNextDoc(position);
        for (POSITION view = document->GetFirstViewPosition(); view;) {
            if (CFrameWnd* const frame = document->GetNextView(view)->GetParentFrame()) {
                frames.push_back(frame);
            }
        }
    }
    return frames;
}
