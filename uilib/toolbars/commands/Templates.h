#pragma once

#include <vector>

class CFrameWnd;
class CMultiDocTemplate;

/// The program's templates for several documents.
std::vector<CMultiDocTemplate*> GetMultiDocTemplates();
/// Those of them that have a menu.
std::vector<CMultiDocTemplate*> GetTemplatesWithMenus();
/// The frames of all views of the template's documents.
std::vector<CFrameWnd*> GetFramesOf(const CMultiDocTemplate& documents);
