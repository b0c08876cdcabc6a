# cpack runs this for each package, once its files are together: what differs from build to build.
set(project ${CMAKE_CURRENT_LIST_DIR}/..)
set(share ${CPACK_TEMPORARY_INSTALL_DIRECTORY}${CPACK_PACKAGING_INSTALL_PREFIX}/share)

# apt takes a release over any trial package of its version, and never a trial package over a release.
if(TRIAL)
  set(RELEASE "")
  set(trial "~trial")
elseif(NOT RELEASE)
  set(RELEASE release.json)
endif()
execute_process(COMMAND python3 packaging/settings.py ${share}/box-squad/content ${RELEASE} WORKING_DIRECTORY ${project}
                OUTPUT_VARIABLE version OUTPUT_STRIP_TRAILING_WHITESPACE RESULT_VARIABLE failed)
if(failed)
  message(FATAL_ERROR "docs/release.md tells how a release is made. -D TRIAL=1 makes a trial package, not for players.")
endif()

# The time counts up with or without git, and for changes that nobody has committed yet.
string(TIMESTAMP built "%Y%m%d.%H%M%S" UTC)
string(TIMESTAMP date "%a, %d %b %Y %H:%M:%S +0000" UTC)
set(CPACK_DEBIAN_PACKAGE_VERSION ${version}${trial}+${built})

set(changes "  * Built from a copy without its history.\n")
if(EXISTS ${project}/.git)
  execute_process(COMMAND git -c safe.directory=* log -30 "--format=%w(78,2,4)* %s" WORKING_DIRECTORY ${project}
                  OUTPUT_VARIABLE log RESULT_VARIABLE failed)
  if(log AND NOT failed)
    set(changes "${log}")
  endif()
endif()
file(WRITE ${share}/doc/box-squad/changelog
     "box-squad (${CPACK_DEBIAN_PACKAGE_VERSION}) stable; urgency=medium\n\n${changes}\n -- ${CPACK_PACKAGE_CONTACT}  ${date}\n")

execute_process(COMMAND gzip -9nf ${share}/doc/box-squad/changelog ${share}/man/man6/box-squad.6
                COMMAND_ERROR_IS_FATAL ANY)
execute_process(COMMAND python3 ${project}/packaging/fonts.py ${share}/box-squad/content/fonts
                COMMAND_ERROR_IS_FATAL ANY)

# Any user may play, however private the files of the one who builds it are.
execute_process(COMMAND chmod -R u=rwX,go=rX ${CPACK_TEMPORARY_INSTALL_DIRECTORY} COMMAND_ERROR_IS_FATAL ANY)
