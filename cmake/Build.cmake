# Compiler, linker and the three shapes of target that this project has: a library of rooms, the
# small programs of apps/, and one test binary for each library.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -DNDEBUG")
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU") # GCC 12 sees overlaps in std::string that are none when it optimises
  string(APPEND CMAKE_CXX_FLAGS_RELEASE " -Wno-restrict")
endif()
set(CMAKE_CXX_FLAGS_CHECK "-O1 -g1 -fno-omit-frame-pointer")

option(BOARD_CHECK "Test the whole board at every rest" OFF)
set(SANITIZE "" CACHE STRING "Sanitizers, as -fsanitize takes them")

# In CI, which sets the variable, warnings are errors. Elsewhere a newer compiler or library may bring warnings of
# its own, and builds the game all the same.
set(WARNINGS_ARE_ERRORS "$ENV{WARNINGS_ARE_ERRORS}" CACHE BOOL "No warning passes")
set(CMAKE_COMPILE_WARNING_AS_ERROR ${WARNINGS_ARE_ERRORS})
# A class that make<T>() sets up with arguments hides its base's plain init() on purpose.
add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -Wno-overloaded-virtual)
if(CMAKE_CXX_COMPILER_ID MATCHES "Clang") # RapidJSON 1.1 has an operator that can't be compiled, and nobody uses
  add_compile_options(-fdelayed-template-parsing -Wno-delayed-template-parsing-in-cxx20)
endif()
if(SANITIZE)
  add_compile_options(-fsanitize=${SANITIZE} -fno-sanitize-recover=all)
  add_link_options(-fsanitize=${SANITIZE})
endif()

# The cache's keys don't hold the project's folder, so that a new checkout takes what another one compiled.
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER
    ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
endif()
find_program(LLD NAMES ld.lld)
if(LLD)
  add_link_options(-fuse-ld=lld)
endif()
# Thin archives: a library only names its object files, and is written in no time.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcT <TARGET> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_APPEND "<CMAKE_AR> qT <TARGET> <OBJECTS>")

# sources_of(RESULT WHICH folder...): the sources below the folders. What lies in a folder named screens/
# draws: WHICH is PLAIN to leave that out, SCREENS for that alone, ALL for both.
function(sources_of result which)
  list(TRANSFORM ARGN APPEND /*.cpp OUTPUT_VARIABLE patterns)
  file(GLOB_RECURSE found CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} ${patterns})
  if(which STREQUAL PLAIN)
    list(FILTER found EXCLUDE REGEX /screens/)
  elseif(which STREQUAL SCREENS)
    list(FILTER found INCLUDE REGEX /screens/)
  endif()
  set(${result} ${found} ${${result}} PARENT_SCOPE)
endfunction()

# room_library(NAME WHICH folder...): a static library from the sources below the folders.
function(room_library name which)
  set(sources cmake/library.cpp)
  sources_of(sources ${which} ${ARGN})
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC src)
endfunction()

# proof_library(NAME WHICH folder...): the same for what tests and tools share. It knows the project's folders.
function(proof_library name which)
  room_library(${name} ${which} ${ARGN})
  target_link_libraries(${name} PUBLIC folders)
endfunction()

# build_settings(SOURCE setting...): one source file gets the settings as macros of the same names, in quotes.
function(build_settings source)
  foreach(setting ${ARGN})
    set_property(SOURCE ${source} APPEND PROPERTY COMPILE_DEFINITIONS "${setting}=\"${${setting}}\"")
  endforeach()
endfunction()

# Built for speed and without sanitizers, whatever the preset says.
function(always_fast)
  foreach(target ${ARGN})
    target_compile_options(${target} PRIVATE -O2 -fno-sanitize=all $<$<CXX_COMPILER_ID:GNU>:-Wno-restrict>)
    target_link_options(${target} PRIVATE -fno-sanitize=all)
  endforeach()
endfunction()

# room_programs(FOLDER): each FOLDER/NAME/ is a program NAME, linked with the libraries that its file
# "libraries" lists, a name a line.
function(room_programs folder)
  file(GLOB programs CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*/libraries)
  foreach(list ${programs})
    get_filename_component(path ${list} DIRECTORY)
    get_filename_component(name ${path} NAME)
    file(STRINGS ${list} libraries)
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${list})
    file(GLOB sources CONFIGURE_DEPENDS ${path}/*.cpp)
    add_executable(${name} ${sources})
    target_link_libraries(${name} PRIVATE ${libraries})
  endforeach()
endfunction()

# room_tests(NAME LIBRARY source...): one test binary; ctest runs each case in a process of its own.
include(GoogleTest)
function(room_tests name library)
  add_executable(${name} ${ARGN} $<TARGET_OBJECTS:${library}>)
  target_link_libraries(${name} PRIVATE ${library} folders GTest::gtest GTest::gmock GTest::gtest_main)
  # The software renderer would start a thread per core in each of the processes that run side by side.
  gtest_discover_tests(${name} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60
    PROPERTIES TIMEOUT 900 LABELS ${name} ENVIRONMENT LP_NUM_THREADS=1)
endfunction()

# The JDK whose javac is on the PATH: its headers, and the machine that the tests run.
function(find_jdk result)
  find_program(JAVAC javac REQUIRED)
  file(REAL_PATH ${JAVAC} javac)
  get_filename_component(bin ${javac} DIRECTORY)
  get_filename_component(home ${bin} DIRECTORY)
  set(${result} ${home} PARENT_SCOPE)
endfunction()
