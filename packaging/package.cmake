# The Debian package: what lies where on the player's machine, and what it says of itself.
include(GNUInstallDirs)
set(CMAKE_SKIP_INSTALL_ALL_DEPENDENCY ON)
install(TARGETS box-squad DESTINATION games)
# Each release of Debian has another libfmt. It comes along, so that one package serves them all.
find_package(fmt REQUIRED)
install(IMPORTED_RUNTIME_ARTIFACTS fmt::fmt DESTINATION lib/games/box-squad)
set_target_properties(box-squad PROPERTIES INSTALL_RPATH $ORIGIN/../lib/games/box-squad)
install(DIRECTORY content DESTINATION ${CMAKE_INSTALL_DATADIR}/box-squad PATTERN Gallery EXCLUDE PATTERN README.md EXCLUDE)
install(FILES packaging/box-squad.desktop DESTINATION ${CMAKE_INSTALL_DATADIR}/applications)
install(FILES packaging/com.boxsquad.game.metainfo.xml DESTINATION ${CMAKE_INSTALL_DATADIR}/metainfo)
install(FILES content/icon.png DESTINATION ${CMAKE_INSTALL_DATADIR}/icons/hicolor/256x256/apps RENAME box-squad.png)
install(FILES packaging/box-squad.6 DESTINATION ${CMAKE_INSTALL_MANDIR}/man6)
install(FILES packaging/copyright DESTINATION ${CMAKE_INSTALL_DATADIR}/doc/box-squad)

set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGE_NAME box-squad)
set(CPACK_PACKAGE_CONTACT "Box Squad <studio@example.com>")
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "squad of toy heroes against tin zombies")
set(CPACK_DEBIAN_PACKAGE_DESCRIPTION
"The toy box has woken up: tin zombies come by the hundred. You lead a squad of
toy heroes through the streets of a child's room, with one thumb. They aim,
shoot and use their skills by themselves; you decide where they go and whom
they pick up on the way.

There are 28 chapters, bosses, a tower to defend, and heroes, weapons and gear
to make stronger. It needs no graphics card and no network.")
set(CPACK_PACKAGING_INSTALL_PREFIX /usr)
set(CPACK_STRIP_FILES ON)
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_DEBIAN_COMPRESSION_TYPE xz)
set(CPACK_DEBIAN_PACKAGE_SECTION games)
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)
# What the program loads by itself; the libraries that it is linked with are found in it.
set(CPACK_DEBIAN_PACKAGE_DEPENDS "ca-certificates, fonts-materialdesignicons-webfont, libgl1, libegl1, libgles2")
set(CPACK_PROJECT_CONFIG_FILE ${CMAKE_SOURCE_DIR}/packaging/build.cmake)
set(CPACK_PRE_BUILD_SCRIPTS ${CMAKE_SOURCE_DIR}/packaging/finish.cmake)
include(CPack)
