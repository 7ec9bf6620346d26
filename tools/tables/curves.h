// Rows that follow a curve, such as levels and tower floors: computed, not typed.
#pragma once
#include "tools/tables/workbook.h"

namespace tables {

// Appends the rows to their tables, for example book.Get<Config::player_lv_exp>().add_records(). The rows of
// all sheets are there already and may be read.
void AddCurves(Workbook& book);

}  // namespace tables
