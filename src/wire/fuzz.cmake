# The fuzzer for the binary format. It has its own copy of the codec, compiled so that the fuzzer can see
# which code runs. It is only built with sanitizers.
if(LEVEL MATCHES sanitize)
    get_target_property(codec wire SOURCES)
    add_executable(wire-fuzz ${CMAKE_SOURCE_DIR}/tools/fuzz/wire_fuzz.cpp ${codec})
    target_precompile_headers(wire-fuzz PRIVATE ${CMAKE_SOURCE_DIR}/src/std.h)
    target_compile_options(wire-fuzz PRIVATE -fsanitize-coverage=inline-8bit-counters,pc-table,trace-cmp)
    target_link_options(wire-fuzz PRIVATE -fsanitize=fuzzer)
    set(others ${server_modules})
    list(REMOVE_ITEM others wire)
    target_link_libraries(wire-fuzz ${others} ${server_libraries})
endif()
