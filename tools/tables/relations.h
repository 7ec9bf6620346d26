// What must hold within and between the tables. The game trusts them: a missing row stops what reads it.
#pragma once
#include "tools/tables/workbook.h"

namespace tables {

void CheckRelations(Workbook& book);

}  // namespace tables
