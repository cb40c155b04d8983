#pragma once

#include "engine/BackupFile.h"
#include "tools/bakdump/JsonWriter.h"

void writeSet(JsonWriter& json, const engine::BackupSet& set);
