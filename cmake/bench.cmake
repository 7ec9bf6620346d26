# The program behind ./bench, out of the figures in benches/. Some take the scripted player to every dialog.
file(GLOB bench_sources CONFIGURE_DEPENDS benches/*.cpp tests/play/*_samples.cpp)
add_executable(bench EXCLUDE_FROM_ALL ${bench_sources})
target_compile_options(bench PRIVATE -Wall -Wextra ${WERROR})
target_precompile_headers(bench REUSE_FROM support)
target_link_libraries(bench support client draw engine benchmark::benchmark)
add_dependencies(bench tables game)
