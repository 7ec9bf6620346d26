# Programs that make the content which the game reads, and what they make.
set(baked ${CMAKE_BINARY_DIR}/content)

# The configuration tables, out of the sheets in content/tables.
file(GLOB table_sources CONFIGURE_DEPENDS tools/tables/*.cpp)
list(REMOVE_ITEM table_sources ${CMAKE_SOURCE_DIR}/tools/tables/main.cpp)
add_library(workbook STATIC ${table_sources})
target_compile_options(workbook PRIVATE -Wall -Wextra -Werror)
target_link_libraries(workbook PUBLIC protocol)
add_executable(make_tables tools/tables/main.cpp)
target_link_libraries(make_tables workbook)
file(GLOB sheets CONFIGURE_DEPENDS content/tables/*.tsv)
add_custom_command(
  OUTPUT ${baked}/tables.made
  COMMAND make_tables ${CMAKE_SOURCE_DIR}/content/tables ${baked}/Config
  COMMAND ${CMAKE_COMMAND} -E touch ${baked}/tables.made
  DEPENDS make_tables ${sheets})
add_custom_target(tables ALL DEPENDS ${baked}/tables.made)
