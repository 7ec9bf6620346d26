# Programs that make the content which the game reads, and what they make.
set(baked ${CMAKE_BINARY_DIR}/content)

# The configuration tables, out of the sheets in content/tables.
file(GLOB table_sources CONFIGURE_DEPENDS tools/tables/*.cpp)
list(REMOVE_ITEM table_sources ${CMAKE_SOURCE_DIR}/tools/tables/main.cpp)
add_library(workbook ${PARTS} ${table_sources})
target_compile_options(workbook PRIVATE -Wall -Wextra ${WERROR})
target_link_libraries(workbook PUBLIC protocol)
add_executable(make_tables tools/tables/main.cpp)
target_link_libraries(make_tables workbook)
file(GLOB sheets CONFIGURE_DEPENDS content/tables/*.tsv content/tables/*/*.tsv content/JsonCfg/track*.json)
add_custom_command(
  OUTPUT ${baked}/tables.made
  COMMAND make_tables ${CMAKE_SOURCE_DIR}/content ${baked}/Config
  COMMAND ${CMAKE_COMMAND} -E touch ${baked}/tables.made
  DEPENDS make_tables workbook ${sheets} ${baked}/pictures.list content/models/dragons.json
          content/models/skins.json content/templates/battle/weapons.json VERBATIM)
add_custom_target(tables ALL DEPENDS ${baked}/tables.made)

# Says how a month goes with them: build/fast/balance build/fast/content/Config
sources(model_sources tools/balance)
list(REMOVE_ITEM model_sources ${CMAKE_SOURCE_DIR}/tools/balance/main.cpp)
add_library(model_player ${PARTS} ${model_sources})
add_executable(balance tools/balance/main.cpp)
foreach(target model_player balance)
  strict(${target})
  target_precompile_headers(${target} REUSE_FROM server)
endforeach()
target_link_libraries(model_player PUBLIC server)
target_link_libraries(balance model_player)
add_dependencies(balance tables)

# The dragons' models and the pictures of their heads.
file(GLOB dragon_sources CONFIGURE_DEPENDS tools/dragons/*.cpp)
add_executable(make_dragons ${dragon_sources} engine/scene/mesh.cpp engine/objects/json.cpp)
target_compile_options(make_dragons PRIVATE -O2 -fno-sanitize=all -Wall -Wextra -Wshadow ${WERROR})
target_link_options(make_dragons PRIVATE -fno-sanitize=all)
target_link_libraries(make_dragons PkgConfig::SDL Threads::Threads)
add_custom_command(
  OUTPUT ${baked}/dragons.made
  COMMAND make_dragons ${CMAKE_SOURCE_DIR}/content/models ${baked}
  COMMAND ${CMAKE_COMMAND} -E touch ${baked}/dragons.made
  DEPENDS make_dragons content/models/dragons.json content/models/skins.json VERBATIM)
add_custom_target(dragons ALL DEPENDS ${baked}/dragons.made)

# Sounds and music, played from their notes.
file(GLOB sound_sources CONFIGURE_DEPENDS tools/sounds/*.cpp)
add_executable(make_sounds ${sound_sources} engine/objects/json.cpp)
target_compile_options(make_sounds PRIVATE -O2 -fno-sanitize=all -Wall -Wextra -Wshadow ${WERROR})
target_link_options(make_sounds PRIVATE -fno-sanitize=all)
target_link_libraries(make_sounds Threads::Threads)
file(GLOB scores CONFIGURE_DEPENDS content/sounds/*.json)
add_custom_command(
  OUTPUT ${baked}/sounds.made
  COMMAND make_sounds ${CMAKE_SOURCE_DIR}/content/sounds ${baked}/sounds
  COMMAND ${CMAKE_COMMAND} -E touch ${baked}/sounds.made
  DEPENDS make_sounds ${scores} VERBATIM)
add_custom_target(sounds ALL DEPENDS ${baked}/sounds.made)

# The pictures, packed into one file, and the fonts' figures.
file(GLOB_RECURSE pictures RELATIVE ${CMAKE_SOURCE_DIR}/content/pictures CONFIGURE_DEPENDS
     content/pictures/*.svg content/pictures/*.png)
list(SORT pictures)

# The text font, and the one for what it lacks: face 2 has the simplified Chinese forms.
find_file(ROUND_FONT Dosis-ExtraBold.otf PATHS /usr/share/fonts/opentype/dosis REQUIRED)
find_file(CHINESE_FONT NotoSansCJK-Bold.ttc PATHS /usr/share/fonts/opentype/noto REQUIRED)
file(MAKE_DIRECTORY ${baked}/fonts)
file(CREATE_LINK ${ROUND_FONT} ${baked}/fonts/round.otf SYMBOLIC)
file(CREATE_LINK ${CHINESE_FONT} ${baked}/fonts/chinese.ttc SYMBOLIC)

add_executable(make_pictures tools/pictures/main.cpp engine/objects/json.cpp)
target_compile_options(make_pictures PRIVATE -O2 -fno-sanitize=all -Wall -Wextra -Wshadow ${WERROR})
target_link_options(make_pictures PRIVATE -fno-sanitize=all)
target_link_libraries(make_pictures PkgConfig::SDL PkgConfig::ZSTD Threads::Threads)

list(JOIN pictures "\n" lines)
file(CONFIGURE OUTPUT ${baked}/pictures.list CONTENT "${CMAKE_SOURCE_DIR}/content/pictures\n${lines}\n")
list(TRANSFORM pictures PREPEND ${CMAKE_SOURCE_DIR}/content/pictures/)
set(borders ${CMAKE_SOURCE_DIR}/content/pictures/borders.json)
add_custom_command(
  OUTPUT ${baked}/pictures.txt ${baked}/pictures.bin
  COMMAND make_pictures pack ${baked}/pictures.list ${baked}/pictures ${borders} ${baked}
  DEPENDS make_pictures ${baked}/dragons.made ${baked}/pictures.list ${borders} ${pictures} VERBATIM)
add_custom_command(
  OUTPUT ${baked}/advances.txt
  COMMAND make_pictures advances ${baked}/advances.txt ${ROUND_FONT} ${CHINESE_FONT}:2
  DEPENDS make_pictures VERBATIM)
add_custom_target(pictures ALL DEPENDS ${baked}/pictures.txt ${baked}/advances.txt)
