# The game, the outside services it asks, the local game server, and their programs.
sources(client_sources client/core client/ui client/net client/startup client/config client/data client/board
        client/battle client/stages client/team client/arena client/tutorial client/services client/shop client/devtools platform)
if(client_sources)
  add_library(client ${WHOLE} ${client_sources})
  batched(client)
  target_precompile_headers(client REUSE_FROM engine)
  target_link_libraries(client PUBLIC engine protocol PkgConfig::SODIUM)
endif()

# Tells what is wrong with the content files.
add_executable(check_content tools/content/main.cpp)
target_precompile_headers(check_content REUSE_FROM engine)
target_link_libraries(check_content engine protocol)
if(TARGET client)
  target_link_libraries(check_content client)
endif()

sources(server_sources server)
if(server_sources)
  add_library(server ${PARTS} ${server_sources})
  batched(server)
  target_link_libraries(server PUBLIC protocol)

  add_executable(game_server server/main/main.cpp)
  target_link_libraries(game_server server)
endif()

add_executable(game client/main/main.cpp)
target_compile_options(game PRIVATE -Wall -Wextra -Wshadow -Werror)
target_precompile_headers(game REUSE_FROM engine)
target_link_libraries(game client draw engine protocol)
add_dependencies(game tables pictures sounds dragons)
