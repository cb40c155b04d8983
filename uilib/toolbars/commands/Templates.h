#pragma once

#include <vector>

#include "platform/base/Types.h"

class CFrameWnd;
class CMultiDocTemplate;

/// The program's templates for several documents.
std::vector<CMultiDocTemplate*> GetMultiDocTemplates();
/// Those of them that have a menu.
std::vector<CMultiDocTemplate*> GetTemplatesWithMenus();
/// The menu, and those that other templates have from the same resource: for the user they are one.
std::vector<HMENU> GetMenusLike(HMENU menu);
/// The frames of all views of the template's documents.
std::vector<CFrameWnd*> GetFramesOf(const CMultiDocTemplate& documents);
