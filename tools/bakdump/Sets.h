#pragma once

#include "engine/container/BackupFile.h"
#include "tools/bakdump/JsonWriter.h"

void writeSet(JsonWriter& json, const engine::BackupSet& set);
