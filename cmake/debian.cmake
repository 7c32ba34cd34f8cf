# `cpack` runs this file before it packs the Debian package. The program moves to Debian's folder for games, a manual
# page and a changelog are added, and the user whom git knows becomes the package's maintainer.
if(NOT CPACK_GENERATOR STREQUAL DEB)
    return()
endif()
set(usr ${CPACK_TEMPORARY_DIRECTORY}/usr)
file(RENAME ${usr}/bin ${usr}/games)
function(add_packed path text)
    file(WRITE ${usr}/share/${path} "${text}")
    execute_process(COMMAND gzip -9n ${usr}/share/${path} COMMAND_ERROR_IS_FATAL ANY)
endfunction()

execute_process(COMMAND git var GIT_AUTHOR_IDENT OUTPUT_VARIABLE maker ERROR_QUIET)   # "Ann <ann@example.org> 1798850000 +0000"
if(maker MATCHES "^.*>")
    set(CPACK_PACKAGE_CONTACT ${CMAKE_MATCH_0})
endif()

# The changelog has the release notes' first paragraph, and their date.
file(READ ${CMAKE_CURRENT_LIST_DIR}/../src/ui/frame/whats_new.h notes)
string(REGEX MATCH "\n *\"([^\"[]+)\\\\n\\\\n\"" found "${notes}")
set(change ${CMAKE_MATCH_1})
string(REGEX MATCH "WHATS_NEW_ID = \"([0-9]+-[0-9]+-[0-9]+)" found "${notes}")
execute_process(COMMAND date -uRd ${CMAKE_MATCH_1} OUTPUT_VARIABLE date COMMAND_ERROR_IS_FATAL ANY)
add_packed(doc/zelvarin/changelog
    "zelvarin (${CPACK_PACKAGE_VERSION}) stable; urgency=medium\n\n  * ${change}\n\n -- ${CPACK_PACKAGE_CONTACT}  ${date}")

execute_process(COMMAND ${usr}/games/zelvarin --help OUTPUT_VARIABLE switches COMMAND_ERROR_IS_FATAL ANY)
string(REPLACE "-" "\\-" switches "${switches}")
file(READ ${CMAKE_CURRENT_LIST_DIR}/zelvarin.6 manual)
string(REPLACE "SWITCHES\n" "${switches}" manual "${manual}")
add_packed(man/man6/zelvarin.6 "${manual}")
