# One test program for each folder below tests/. All are checked by the compiler as they run, but for the road, the
# month and the balance: they play for hours, and are built to be fast.
file(GLOB subjects RELATIVE ${CMAKE_SOURCE_DIR}/tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/*)
list(REMOVE_ITEM subjects fuzz)
# What the tests share, and the headers that all of them read.
sources(support_sources tests/support)
list(REMOVE_ITEM subjects support)
add_library(support ${PARTS} ${support_sources})
strict(support)
target_precompile_headers(support PRIVATE ${CMAKE_SOURCE_DIR}/tests/precompiled.h)
target_link_libraries(support PUBLIC client draw engine protocol server GTest::gmock)

foreach(subject ${subjects})
  file(GLOB test_sources CONFIGURE_DEPENDS tests/${subject}/*.cpp)
  set(kind checked)
  if(subject MATCHES "^(road|month|balance)$")
    set(kind fast)
  endif()
  if(test_sources AND (KIND STREQUAL kind OR KIND STREQUAL "quick"))
    add_executable(test_${subject} ${test_sources})
    target_compile_options(test_${subject} PRIVATE -Wall -Wextra -Werror)
    target_precompile_headers(test_${subject} REUSE_FROM support)
    target_link_libraries(test_${subject} support client engine workbook)
    add_dependencies(test_${subject} tables pictures sounds dragons)
  endif()
endforeach()

if(TARGET test_balance)
  target_link_libraries(test_balance model_player)
endif()

if(TARGET test_content)
  target_sources(test_content PRIVATE tools/content/names.cpp)
endif()

# Those that open a window.
if(TARGET test_engine_draw)
  target_sources(test_engine_draw PRIVATE tools/gallery/gallery.cpp)
endif()
if(TARGET test_programs)
  pkg_check_modules(X11 REQUIRED IMPORTED_TARGET x11)
  target_link_libraries(test_programs PkgConfig::X11)
endif()

# It feeds random bytes to the reader of messages, led by which code they reach.
if(KIND STREQUAL "checked")
  target_compile_options(protocol PRIVATE -fsanitize=fuzzer-no-link)
  add_executable(test_fuzz tests/fuzz/messages.cpp)
  target_compile_options(test_fuzz PRIVATE -Wall -Wextra -Werror)
  target_link_options(test_fuzz PRIVATE -fsanitize=fuzzer)
  target_link_libraries(test_fuzz protocol)
endif()
