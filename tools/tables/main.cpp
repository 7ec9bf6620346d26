// make_tables SHEETS TABLES: makes the tables that the game reads out of the sheets and curves. Faults are
// listed with their place; a single one is enough to write nothing.
#include <iostream>

#include "tools/tables/curves.h"
#include "tools/tables/relations.h"

int main(int count, char** arguments) try {
  if (count != 3) {
    std::cerr << "usage: make_tables CONTENT_FOLDER FOLDER_FOR_THE_TABLES\n";
    return 2;
  }
  tables::Workbook book;
  const std::string content = arguments[1];
  book.ReadSheets(content + "/tables");
  tables::AddCurves(book);
  tables::CheckRelations(book, content);
  for (const std::string& fault : book.Faults()) std::cerr << fault << "\n";
  if (!book.Faults().empty()) return 1;
  book.WriteTables(arguments[2]);
} catch (const std::exception& error) {
  std::cerr << "make_tables: " << error.what() << "\n";
  return 1;
}
