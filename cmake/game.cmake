# The game, the outside services it asks, the local game server, and their programs.
file(GLOB_RECURSE client_sources CONFIGURE_DEPENDS client/*.cpp platform/*.cpp)
list(FILTER client_sources EXCLUDE REGEX "/client/(main|proto)/[^/]*$")
add_library(client ${WHOLE} ${client_sources})
strict(client)
target_precompile_headers(client PRIVATE ${CMAKE_SOURCE_DIR}/client/precompiled.h)
target_link_libraries(client PUBLIC engine protocol PkgConfig::SODIUM)

# Tells what is wrong with the content files.
add_executable(check_content tools/content/main.cpp tools/content/names.cpp)
strict(check_content)
target_precompile_headers(check_content REUSE_FROM client)
target_link_libraries(check_content client engine protocol workbook)

sources(server_sources server)
add_library(server ${PARTS} ${server_sources})
strict(server)
target_precompile_headers(server PRIVATE <client/config/config.pb.h> <client/proto/msg_type.pb.h> <server/account.pb.h>)
target_link_libraries(server PUBLIC protocol md)
add_executable(game_server server/main/main.cpp)
target_precompile_headers(game_server REUSE_FROM server)
target_link_libraries(game_server server)

add_executable(game client/main/main.cpp)
target_compile_options(game PRIVATE -Wall -Wextra -Wshadow ${WERROR})
target_precompile_headers(game REUSE_FROM client)
target_link_libraries(game client draw engine protocol)
add_dependencies(game tables pictures sounds dragons)
