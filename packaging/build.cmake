# cpack runs this first. The content is packed as it is now, and an older program may not understand it. Building also
# brings in what has changed in package.cmake, so it is read anew.
get_filename_component(build ${CPACK_OUTPUT_CONFIG_FILE} DIRECTORY)
execute_process(COMMAND ${CMAKE_COMMAND} --build ${build} --target box-squad COMMAND_ERROR_IS_FATAL ANY)
include(${CPACK_OUTPUT_CONFIG_FILE})
