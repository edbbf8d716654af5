# Generates the protobuf code with which the benchmark compares our own.
set(generated ${CMAKE_BINARY_DIR}/bench)
file(MAKE_DIRECTORY ${generated})
add_custom_command(OUTPUT ${generated}/game.pb.cc ${generated}/game.pb.h
    COMMAND protoc --cpp_out=${generated} -I${CMAKE_CURRENT_LIST_DIR} game.proto
    DEPENDS ${CMAKE_CURRENT_LIST_DIR}/game.proto VERBATIM)
set_source_files_properties(${generated}/game.pb.cc PROPERTIES COMPILE_OPTIONS -w)
target_sources(lexaro-bench PRIVATE ${generated}/game.pb.cc)
target_include_directories(lexaro-bench SYSTEM PRIVATE ${generated})
target_link_libraries(lexaro-bench protobuf)
