#pragma once

#include "uilib/foundation/ToolBarImages.h"

/// Keeps a strip prepared for drawing in a size for as long as it lives. A null strip is nothing to prepare.
class CZavuImagePass {
public:
    CZavuImagePass(CZavuToolBarImages* images, CSize size, BOOL fadeInactive = FALSE) : m_pImages(images) {
        if (images) {
            images->PrepareDrawImage(size, fadeInactive);
        }
    }
    ~CZavuImagePass() {
        if (m_pImages) {
            m_pImages->EndDrawImage();
        }
    }
    CZavuImagePass(const CZavuImagePass&) = delete;
    CZavuImagePass& operator=(const CZavuImagePass&) = delete;

private:
    CZavuToolBarImages* m_pImages;
};
