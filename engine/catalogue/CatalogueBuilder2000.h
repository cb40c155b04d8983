#pragma once

#include "engine/catalogue/CatalogueBuilder.h"

namespace engine {

/// The system tables of 2000 and its predecessor: one table describes storage, keys and statistics together.
class CatalogueBuilder2000 : public CatalogueBuilder {
public:
    CatalogueBuilder2000(const SystemRecords& records, const BackupSet& set);

private:
    void readStorage() override;
    KeyIndexes readKeyIndexes() override;
    ReferencesByKey readReferenceParts() override;
    Unit usualUnit(ObjectId systemTable) const override;
};

}  // namespace engine
