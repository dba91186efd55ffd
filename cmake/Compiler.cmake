# Flags that hold for every target of the suite.
set(CMAKE_CXX_STANDARD 17)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_AUTOMOC ON)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

option(SUITE_SANITIZE "Check addresses and undefined behaviour at run time" OFF)
option(SUITE_SANITIZE_THREADS "Check threads at run time, which can't be had together with the other checks" OFF)
set(SUITE_PROGRAM_DIR ${CMAKE_BINARY_DIR}/bin CACHE PATH "Where the programs and the folders beside them go")

add_compile_options(-Wall -Wextra -Wpedantic -Wnon-virtual-dtor -Woverloaded-virtual)
# GCC takes the data of a QByteArray, which lies behind its header, for an overflow of the header.
add_compile_options(-Wno-stringop-overflow)
# Some packages ask for _REENTRANT; with it everywhere, all can share the precompiled headers.
add_compile_definitions(_REENTRANT QT_NO_CAST_TO_ASCII QT_DEPRECATED_WARNINGS QT_NO_FOREACH)

set(CMAKE_CXX_FLAGS_DEBUG "-g -O0")
if(SUITE_SANITIZE OR SUITE_SANITIZE_THREADS)
  # Line numbers are enough for stack traces, and keep objects small.
  set(CMAKE_CXX_FLAGS_DEBUG "-g1 -O0")
endif()
if(SUITE_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
endif()
if(SUITE_SANITIZE_THREADS)
  add_compile_options(-fsanitize=thread)
  add_link_options(-fsanitize=thread)
endif()

# Checkouts beside each other share one cache: paths are stored relative to the checkout.
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_INODECACHE=1
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
  add_compile_options(-fpch-preprocess)
endif()

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# A sanitized test program takes about a gigabyte to link: a few at a time.
# Its sources take up to as much to compile: no more at once than the memory holds.
cmake_host_system_information(RESULT megabytes QUERY TOTAL_PHYSICAL_MEMORY)
math(EXPR compilers "${megabytes} / 1000")
set_property(GLOBAL PROPERTY JOB_POOLS link=4 compile=${compilers})
set(CMAKE_JOB_POOL_LINK link)
if(SUITE_SANITIZE)
  set(CMAKE_JOB_POOL_COMPILE compile)
endif()

if(SUITE_SANITIZE)
  add_library(sanitizer OBJECT ${CMAKE_SOURCE_DIR}/tests/sanitizer.cpp)
elseif(SUITE_SANITIZE_THREADS)
  add_library(sanitizer OBJECT ${CMAKE_SOURCE_DIR}/tests/thread_sanitizer.cpp)
  target_link_libraries(sanitizer PRIVATE Qt5::Core)
endif()
if(TARGET sanitizer)
  set_target_properties(sanitizer PROPERTIES AUTOMOC OFF)
  # Lets tests find the controls of the programs by what is written on them.
  add_library(probe OBJECT ${CMAKE_SOURCE_DIR}/tests/probe/probe.cpp
                           ${CMAKE_SOURCE_DIR}/tests/common/support/paint_recorder.cpp)
  target_include_directories(probe PRIVATE ${CMAKE_SOURCE_DIR})
  target_link_libraries(probe PRIVATE Qt5::Widgets Qt5::Network)
  set_target_properties(probe PROPERTIES AUTOMOC OFF)
endif()

# add_suite_executable(name file...): like add_executable, for all programs and tests of the suite.
function(add_suite_executable name)
  add_executable(${name} ${ARGN})
  if(TARGET sanitizer)
    target_link_libraries(${name} PRIVATE sanitizer)
  endif()
endfunction()
