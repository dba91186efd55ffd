# Texts, icons and colours are called by name. Their numbers stand in tables in resources/, and the names are made of those.
include_directories(${CMAKE_BINARY_DIR}/names)

# make_names(tarvik/widgets/icon_names.h [Enum=]resources/tarvik/icons.txt...): the header, to be included by that path.
function(make_names header)
  execute_process(COMMAND ${CMAKE_SOURCE_DIR}/tools/make_names ${CMAKE_BINARY_DIR}/names/${header} ${ARGN}
    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} COMMAND_ERROR_IS_FATAL ANY)
  list(TRANSFORM ARGN REPLACE "^(.*=)?(.+)$" "${CMAKE_SOURCE_DIR}/\\2" OUTPUT_VARIABLE tables)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${tables} ${CMAKE_SOURCE_DIR}/tools/make_names)
endfunction()
