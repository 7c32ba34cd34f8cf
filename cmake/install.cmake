# Where `cmake --install` puts the game's files, and how `cpack` packs them into an archive and a Debian package.
include(GNUInstallDirs)
set(game_files ${CMAKE_INSTALL_DATADIR}/games/zelvarin/assets)
set(licences ${CMAKE_INSTALL_DOCDIR}/licences)

install(TARGETS zelvarin)
# Of two files with the same name, the one made by hand (in assets/) is installed.
install(DIRECTORY ${CMAKE_BINARY_DIR}/generated/assets/ assets/ DESTINATION ${game_files})
install(FILES cmake/zelvarin.desktop DESTINATION ${CMAKE_INSTALL_DATADIR}/applications)
install(FILES assets/images/icon.svg DESTINATION ${CMAKE_INSTALL_DATADIR}/icons/hicolor/scalable/apps RENAME zelvarin.svg)
install(FILES copyright DESTINATION ${CMAKE_INSTALL_DOCDIR} OPTIONAL)   # the game's licence, once its owner has chosen one

# Licences of others' work: the program contains code of nlohmann-json, and Flite's voices speak in the sounds. Fonts
# have their licences beside them. All other libraries are not packed: the system has them.
foreach(package nlohmann-json3-dev flite1-dev)
    install(FILES /usr/share/doc/${package}/copyright DESTINATION ${licences} RENAME ${package}.txt OPTIONAL)
endforeach()

set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS src/ui/frame/version_check.h setup/packages)
file(STRINGS src/ui/frame/version_check.h version REGEX "APP_VERSION = ")
string(REGEX REPLACE ".*\"v([0-9.]+).*" "\\1" CPACK_PACKAGE_VERSION "${version}")
set(CPACK_PACKAGE_NAME zelvarin)
set(CPACK_PACKAGE_CONTACT "The makers of Zelvarin")
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "Online falling-block battle game")
set(CPACK_PACKAGE_DESCRIPTION "Clear rows, bury your friends in garbage, fire special blocks at them:
up to six players a room. Alone there are a story campaign, fights, star
gods, daily puzzles and a dozen more ways to play.")
set(CPACK_GENERATOR TGZ)
set(CPACK_STRIP_FILES ON)
set(CPACK_PACKAGE_DIRECTORY ${CMAKE_BINARY_DIR})
set(CPACK_VERBATIM_VARIABLES ON)

# The Debian package is made only where Debian's tools are. They find the libraries that the program is linked with.
# What the program opens by name while it runs is listed here: the fonts, and OpenGL, which brings a driver along.
find_program(SHLIBDEPS dpkg-shlibdeps)
if(SHLIBDEPS)
    list(APPEND CPACK_GENERATOR DEB)
endif()
file(STRINGS setup/packages fonts REGEX "^fonts-")
list(JOIN fonts ", " fonts)
set(CPACK_DEBIAN_PACKAGE_DEPENDS "libgl1, libegl1, libgles2, ${fonts}")
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)
set(CPACK_DEBIAN_PACKAGE_SECTION games)
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_PRE_BUILD_SCRIPTS ${CMAKE_SOURCE_DIR}/cmake/debian.cmake)
include(CPack)
