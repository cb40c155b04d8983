#include "engine/pages/SetTimes.h"

namespace engine {

SetTimes::SetTimes(const BackupSet& set)
    : former(set.isCopyOnly || isDifferential(set.kind) ? LogPosition{} : set.baseCheckpoint),
      begin(set.firstCheckpoint),
      checkpoint(set.lateChanges.begin),
      // A mixture may have its end from another backup than its pages.
      end(set.isMixed ? LogPosition{} : set.lateChanges.end) {}

PageAge SetTimes::ageOf(LogPosition change) const {
    if (!end) {
        return begin && change > begin ? PageAge::Unsure : PageAge::Settled;
    }
    return change > end ? PageAge::Foreign : checkpoint && change > checkpoint ? PageAge::Late : PageAge::Settled;
}

}  // namespace engine
