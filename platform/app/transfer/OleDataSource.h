#pragma once

#include <utility>
#include <vector>

#include "platform/app/core/CmdTarget.h"
#include "platform/windows/transfer/DragDrop.h"

class COleDropSource;

/// One thing in several formats, to be dragged. It may live on the stack.
class COleDataSource : public CCmdTarget, public IDataObject {
    DECLARE_DYNAMIC(COleDataSource)

public:
    COleDataSource() = default;
    ~COleDataSource() override { Empty(); }

    /// Takes the block over, in the place of a former one of this format. The best format comes first.
    void CacheGlobalData(CLIPFORMAT format, HGLOBAL block);
    void Empty();

    /// From the handler of a press. Nothing is dragged until the pointer leaves `startRect` (on the screen; null: a few
    /// pixels around the press; empty: at once). Answers what the target did; DROPEFFECT_NONE for a mere click, a
    /// refusal and a cancelled drag.
    DROPEFFECT DoDragDrop(DWORD effects = DROPEFFECT_COPY | DROPEFFECT_MOVE | DROPEFFECT_LINK,
                          const RECT* startRect = nullptr, COleDropSource* source = nullptr);

    std::vector<CLIPFORMAT> Formats() override;
    HGLOBAL GetData(CLIPFORMAT format) override;

private:
    using Entry = std::pair<CLIPFORMAT, HGLOBAL>;
    std::vector<Entry> entries_;
};
