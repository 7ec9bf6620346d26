# The engine layer. Objects, interface, contacts and the rest run without a window; only what shows or sounds
# something links engine/draw and engine/sound's device.
sources(engine_sources engine/objects engine/system engine/ui engine/contacts engine/sound engine/scene)
add_library(engine ${WHOLE} ${engine_sources})
strict(engine)
target_precompile_headers(engine PRIVATE ${CMAKE_SOURCE_DIR}/engine/precompiled.h)  # the programs below use it again
target_link_libraries(engine PUBLIC PkgConfig::BOX2D PkgConfig::MD Threads::Threads)
target_compile_definitions(engine PUBLIC CONTENT_FOLDER="${CMAKE_SOURCE_DIR}/content" BAKED_FOLDER="${CMAKE_BINARY_DIR}/content")

sources(draw_sources engine/draw engine/sound/device)
if(draw_sources)
  add_library(draw ${WHOLE} ${draw_sources})
  strict(draw)
  target_precompile_headers(draw REUSE_FROM engine)
  target_link_libraries(draw PUBLIC engine PkgConfig::SDL PkgConfig::MIXER PkgConfig::GLES PkgConfig::ZSTD)
  target_link_libraries(draw PRIVATE PkgConfig::STB)
endif()

# Shows any scene of the content, with the classes of the game.
add_executable(show tools/show/main.cpp)
target_precompile_headers(show REUSE_FROM engine)
target_link_libraries(show client draw engine protocol)
add_dependencies(show pictures)
add_executable(gallery tools/gallery/main.cpp tools/gallery/gallery.cpp)
target_precompile_headers(gallery REUSE_FROM engine)
target_link_libraries(gallery draw engine)
add_dependencies(gallery pictures)

# The tests spend most of their time in the engine, and it changes least: under the sanitizers it is optimised.
if(KIND STREQUAL "checked")
  foreach(target engine draw show gallery)
    target_compile_options(${target} PRIVATE -O1)
  endforeach()
endif()
