#include "tools/tables/curves.h"

namespace tables {

void AddCurves(Workbook&) {}

}  // namespace tables
