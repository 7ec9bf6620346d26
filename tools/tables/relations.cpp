#include "tools/tables/relations.h"

namespace tables {

void CheckRelations(Workbook&) {}

}  // namespace tables
