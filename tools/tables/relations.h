// What must hold within and between the tables. The game trusts them: a missing row stops whatever reads it.
#pragma once
#include "tools/tables/workbook.h"

namespace tables {

// Reports every breach to the workbook. The content folder also holds what the tables name: pictures, scenes,
// the flight paths of the waves, and the models, skins and weapons of the dragons.
void CheckRelations(Workbook& book, const std::string& content);

}  // namespace tables
