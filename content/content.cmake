# The folder "content" beside the program: an archive for each folder below archives/ that holds files, and the colours.
# All of it is tried once, as the game would: a broken file fails the build.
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
    add_custom_command(OUTPUT ${content}/archives/${name}.ab
        COMMAND tools/archive ${folder} ${content}/archives/${name}.ab
        DEPENDS ${files_${folder}} tools/archive tools/atlas
        WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} VERBATIM)
    list(APPEND packed ${content}/archives/${name}.ab)
endforeach()

# What people read: a table for each language, joined from the rooms' files in texts/LANGUAGE. English stands below all.
file(GLOB languages CONFIGURE_DEPENDS content/texts/*)
file(GLOB english CONFIGURE_DEPENDS content/texts/en_us/*.json)
foreach(folder ${languages})
    cmake_path(GET folder FILENAME language)
    file(GLOB texts CONFIGURE_DEPENDS ${folder}/*.json)
    set(folders content/texts/en_us content/texts/${language})
    list(REMOVE_DUPLICATES folders)
    set(archive ${content}/archives/localization/strings/${language}.ab)
    add_custom_command(OUTPUT ${archive}
        COMMAND texts ${content}/texts/${language}/strings.txt ${folders}
        COMMAND tools/archive ${content}/texts/${language} ${archive}
        DEPENDS texts ${english} ${texts} tools/archive
        WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} VERBATIM)
    list(APPEND packed ${archive})
endforeach()

# What people hear: an archive for each sound of sounds.json, synthesised.
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS content/sounds.json)
file(READ content/sounds.json sounds)
string(JSON count LENGTH "${sounds}")
foreach(i RANGE 1 ${count})
    math(EXPR i "${i} - 1")
    string(JSON sound MEMBER "${sounds}" ${i})
    set(archive ${content}/archives/sounds/${sound}.ab)
    add_custom_command(OUTPUT ${archive}
        COMMAND sounds content/sounds.json ${sound} ${content}/sounds/${sound}/sound.wav
        COMMAND tools/archive ${content}/sounds/${sound} ${archive}
        DEPENDS sounds content/sounds.json tools/archive
        WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} VERBATIM)
    list(APPEND packed ${archive})
endforeach()

# What is no more in the sources.
file(GLOB_RECURSE old ${content}/archives/*.ab)
foreach(archive ${old})
    if(NOT archive IN_LIST packed)
        file(REMOVE ${archive})
    endif()
endforeach()
configure_file(content/theme.json ${content}/theme.json COPYONLY)

add_executable(content-check content/check.cpp)
target_link_libraries(content-check ${rooms} ${client_libraries})
# What has changed is tried; all of it in a fresh folder, as CI's.
add_custom_command(OUTPUT ${content}/checked
    COMMAND content-check ${content}/checked
    COMMAND ${CMAKE_COMMAND} -E touch ${content}/checked
    DEPENDS ${packed} ${content}/theme.json VERBATIM)

add_custom_target(content ALL DEPENDS ${content}/checked)
