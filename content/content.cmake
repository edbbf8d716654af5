# The folder "content" beside the program: an archive for each folder below archives/ that holds files, and the colours.
set(content ${CMAKE_BINARY_DIR}/content)
file(GLOB_RECURSE assets CONFIGURE_DEPENDS content/archives/*)
foreach(asset ${assets})
    cmake_path(GET asset PARENT_PATH folder)
    list(APPEND folders ${folder})
    list(APPEND files_${folder} ${asset})
endforeach()
list(REMOVE_DUPLICATES folders)
foreach(folder ${folders})
    cmake_path(RELATIVE_PATH folder BASE_DIRECTORY ${CMAKE_SOURCE_DIR}/content/archives OUTPUT_VARIABLE name)
    add_custom_command(OUTPUT ${content}/stamps/${name}
        COMMAND tools/archive ${folder} ${content}/archives/${name}.ab
        COMMAND ${CMAKE_COMMAND} -E make_directory ${content}/stamps/${name}/..
        COMMAND ${CMAKE_COMMAND} -E touch ${content}/stamps/${name}
        DEPENDS ${files_${folder}} tools/archive tools/atlas
        WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} VERBATIM)
    list(APPEND packed ${content}/stamps/${name})
endforeach()
configure_file(content/theme.json ${content}/theme.json COPYONLY)

add_custom_target(content ALL DEPENDS ${packed})
foreach(program lexaro lexaro-tests lexaro-bench)
    if(TARGET ${program})
        add_dependencies(${program} content)
    endif()
endforeach()
