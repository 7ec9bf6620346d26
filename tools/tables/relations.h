// What must hold within and between the tables. The game trusts them: a missing row stops whatever reads it.
#pragma once
#include "tools/tables/workbook.h"

namespace tables {

// Reports every breach to the workbook. The flight paths of the waves are looked up in the content folder.
void CheckRelations(Workbook& book, const std::string& content);

}  // namespace tables
