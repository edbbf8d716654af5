# Makes the word lists of the game from Debian's dictionaries. With sanitizers this takes minutes. So a list
# is only made again if its sources or the code that reads them have changed, not whenever the tool is linked
# again, and all presets share the results (tools/make_once).
#
# Tests have their own lists, with the corrections in test_words. So editing the corrections in content/words
# doesn't break them.
function(word_list name language)
    set(file ${CMAKE_BINARY_DIR}/content/words/dawg_${name}.bin)
    set(frozen ${CMAKE_SOURCE_DIR}/src/rules/words/test_words/${language}.txt)
    set(corrections ${CMAKE_SOURCE_DIR}/content/words/${language}.txt)
    list(TRANSFORM ARGN PREPEND ${CMAKE_SOURCE_DIR}/content/words/ REGEX "^(familiar|common|stems)/")
    list(TRANSFORM ARGN PREPEND /usr/share/ REGEX ^[^/])
    set(endings ${ARGN})  # the .aff files beside spelling dictionaries
    list(FILTER endings INCLUDE REGEX "\\.dic$")
    list(TRANSFORM endings REPLACE "dic$" "aff")
    # A shorter list may only contain words of the full one, so it needs that one.
    if(name MATCHES "(.+)-(common|familiar)$")
        set(full dawg_${CMAKE_MATCH_1}.bin)
    endif()
    # Some languages have a grammar. Lists of other languages don't depend on it.
    file(GLOB tool RELATIVE ${CMAKE_SOURCE_DIR} CONFIGURE_DEPENDS
        tools/wordgraph.cpp tools/wordgraph/*.h tools/wordgraph/*.cpp tools/wordgraph/languages/${language}.cpp)
    set(makers ${tool} src/rules/words/dawg_writer.cpp src/rules/board/character_mappings.cpp ${endings})
    list(JOIN makers "," sources)
    list(TRANSFORM full PREPEND ${CMAKE_BINARY_DIR}/content/words/ OUTPUT_VARIABLE lists)
    list(APPEND lists ${ARGN})
    add_custom_command(OUTPUT ${file}
        COMMAND tools/make_once ${file} ${sources} $<TARGET_FILE:wordgraph> ${name} ${corrections} ${lists}
        DEPENDS ${corrections} ${lists} ${makers} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} VERBATIM)
    set_property(GLOBAL APPEND PROPERTY word_lists ${file})
    if(TARGET lexaro-tests)
        set(own ${CMAKE_BINARY_DIR}/content/test_words/dawg_${name}.bin)
        list(TRANSFORM lists REPLACE /content/words/dawg /content/test_words/dawg)
        add_custom_command(OUTPUT ${own}
            COMMAND tools/make_once ${own} ${sources} $<TARGET_FILE:wordgraph> ${name} ${frozen} ${lists}
            DEPENDS ${file} ${frozen} ${lists} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} VERBATIM)
        set_property(GLOBAL APPEND PROPERTY word_lists ${own})
    endif()
endfunction()

file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/content/words)
if(TARGET lexaro-tests)
    file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/content/test_words)
endif()
word_list(en-us english dict/american-english-huge)
word_list(en-gb english dict/british-english-huge)
word_list(en-norvex english dict/american-english-huge dict/british-english-huge)
# SCOWL sorts words by how well people know them. Its lists of variants are left out, because many of them look
# like mistakes, such as "bowlder". The others are in common/english.txt.
function(short_english_lists name)
    set(familiar familiar/english.txt)
    set(common common/english.txt)
    foreach(country english ${ARGN})
        list(APPEND familiar dict/scowl/${country}-words.10 dict/scowl/${country}-words.20)
        list(APPEND common dict/scowl/${country}-words.35 dict/scowl/${country}-words.40)
    endforeach()
    word_list(${name}-common english ${familiar} ${common})
    word_list(${name}-familiar english ${familiar})
endfunction()
short_english_lists(en-us american)
short_english_lists(en-gb british)
short_english_lists(en-norvex american british)
word_list(fr-fr french dict/french hunspell/fr.dic)
word_list(fr-fr-common french familiar/french.txt common/french.txt)
word_list(fr-fr-familiar french familiar/french.txt)
word_list(it-it italian dict/italian hunspell/it_IT.dic)
word_list(it-it-common italian familiar/italian.txt common/italian.txt)
word_list(it-it-familiar italian familiar/italian.txt)
word_list(it-dazu italian dict/italian hunspell/it_IT.dic)
word_list(it-dazu-common italian familiar/italian.txt common/italian.txt)
word_list(it-dazu-familiar italian familiar/italian.txt)
# The English list tells German names from other nouns, which are capitalised, too.
word_list(de-de german dict/ngerman dict/american-english-huge trans/de-en mythes/th_de_DE_v2.idx)
word_list(de-de-common german familiar/german.txt common/german.txt)
word_list(de-de-familiar german familiar/german.txt)
word_list(pt-br portuguese hunspell/pt_BR.dic)
word_list(pt-br-common portuguese familiar/portuguese.txt common/portuguese.txt)
word_list(pt-br-familiar portuguese familiar/portuguese.txt)
word_list(es-es spanish dict/spanish hunspell/es_ES.dic)
word_list(es-es-common spanish familiar/spanish.txt common/spanish.txt)
word_list(es-es-familiar spanish familiar/spanish.txt)
word_list(tr-tr turkish stems/turkish.txt hunspell/tr_TR.dic)
word_list(tr-tr-common turkish familiar/turkish.txt common/turkish.txt)
word_list(tr-tr-familiar turkish familiar/turkish.txt)

get_property(word_lists GLOBAL PROPERTY word_lists)
add_custom_target(words ALL DEPENDS ${word_lists})
foreach(program lexaro-tests selfplay lexaro-bench)
    if(TARGET ${program})
        add_dependencies(${program} words)
    endif()
endforeach()
