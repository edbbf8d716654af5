# The word lists that games are played with, from Debian's dictionaries. Made anew when a list or what reads it changes, not
# whenever the tool is linked again. Tests have lists of their own, with the corrections in test_words: nothing fails when
# somebody edits the others. As long as both are the same, so are the lists.
function(word_list name corrections)
    set(file ${CMAKE_BINARY_DIR}/content/words/dawg_${name}.bin)
    set(frozen ${CMAKE_SOURCE_DIR}/src/rules/words/test_words/${corrections}.txt)
    set(corrections ${CMAKE_SOURCE_DIR}/content/words/${corrections}.txt)
    list(TRANSFORM ARGN PREPEND /usr/share/)
    set(makers tools/wordgraph.cpp src/rules/words/dawg_writer.cpp src/rules/board/character_mappings.cpp)
    set(names /usr/share/dict/american-english-huge)
    add_custom_command(OUTPUT ${file}
        COMMAND wordgraph ${file} ${name} ${corrections} ${names} ${ARGN} DEPENDS ${corrections} ${ARGN} ${makers})
    set_property(GLOBAL APPEND PROPERTY word_lists ${file})
    if(TARGET lexaro-tests)
        set(own ${CMAKE_BINARY_DIR}/content/test_words/dawg_${name}.bin)
        add_custom_command(OUTPUT ${own}
            COMMAND cmp -s ${corrections} ${frozen} && cp ${file} ${own} || $<TARGET_FILE:wordgraph> ${own} ${name} ${frozen} ${names} ${ARGN}
            DEPENDS ${file} ${frozen})
        set_property(GLOBAL APPEND PROPERTY word_lists ${own})
    endif()
endfunction()

file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/content/words ${CMAKE_BINARY_DIR}/content/test_words)
word_list(en-us english dict/american-english-huge)
word_list(en-us-common english dict/american-english-small)
word_list(en-gb english dict/british-english-huge)
word_list(en-gb-common english dict/british-english-small)
word_list(en-norvex english dict/american-english-huge dict/british-english-huge)
word_list(fr-fr french dict/french)
word_list(it-it italian dict/italian)
word_list(it-dazu italian dict/italian)
word_list(de-de german dict/ngerman)
word_list(pt-br portuguese dict/portuguese)
word_list(es-es spanish dict/spanish hunspell/es_ES.dic)
word_list(tr-tr turkish hunspell/tr_TR.dic)

get_property(word_lists GLOBAL PROPERTY word_lists)
add_custom_target(words ALL DEPENDS ${word_lists})
foreach(program lexaro-tests selfplay lexaro-bench)
    if(TARGET ${program})
        add_dependencies(${program} words)
    endif()
endforeach()
