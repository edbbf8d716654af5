# Puts the files that the server reads beside the program.
set(content ${CMAKE_BINARY_DIR}/content)
file(MAKE_DIRECTORY ${content}/pictures)
foreach(folder server rules)
    file(CREATE_LINK ${CMAKE_SOURCE_DIR}/content/${folder} ${content}/${folder} SYMBOLIC)
endforeach()
file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/server/test_prices.json ${content}/test_prices.json SYMBOLIC)

file(GLOB_RECURSE portraits CONFIGURE_DEPENDS content/server/pictures/[^.]*.svg)
# The drawing program may only have linked a photo. Unless the photo is beside the drawing, it is missing then.
set(embedded [[/<image\b[^>]*?\bhref="(?!data:|#)([^"]*)/ && !-e dirname($ARGV) . "/" . $1 =~ s/%(..)/chr hex $1/ger && die "$ARGV: a picture isn't in this file\n"]])
foreach(portrait ${portraits})
    cmake_path(GET portrait STEM name)
    # Faces and the signs of rooms are drawn with this size, however large the file's own is. It may be a photo.
    set(size --width 256 --height 256 --keep-aspect-ratio)
    if(portrait MATCHES "/server/pictures/(collections/|glossary-)")
        set(size)
    endif()
    if(${content}/pictures/${name}.png IN_LIST drawn)
        message(FATAL_ERROR "content/server/pictures and its folders have two files called ${name}.svg. Rename one of them")
    endif()
    add_custom_command(OUTPUT ${content}/pictures/${name}.png
        COMMAND perl -MFile::Basename -0777 -ne ${embedded} ${portrait}
        COMMAND rsvg-convert --unlimited ${size} ${portrait} -o ${content}/pictures/${name}.png
        DEPENDS ${portrait} VERBATIM)
    list(APPEND drawn ${content}/pictures/${name}.png)
endforeach()
add_custom_target(portraits DEPENDS ${drawn})

# After an edit, a new player starts all modes. This only happens if the check in content.cmake has found no
# fault. The hash of all names lets ninja notice deleted files.
add_custom_target(checked-content DEPENDS ${content}/checked)
string(MD5 names "${unpacked}")
add_custom_command(OUTPUT ${content}/tried
    COMMAND lexaro-server --try-content ${names}
    COMMAND ${CMAKE_COMMAND} -E touch ${content}/tried
    DEPENDS ${unpacked} ${word_lists} checked-content VERBATIM)
add_custom_target(tried-content DEPENDS ${content}/tried)

add_dependencies(content words portraits tried-content)
foreach(program lexaro lexaro-tests thread-tests lexaro-bench)
    if(TARGET ${program})
        add_dependencies(${program} lexaro-server)
    endif()
endforeach()
