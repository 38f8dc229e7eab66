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

add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -Werror)
if(SANITIZE)
  add_compile_options(-fsanitize=${SANITIZE} -fno-sanitize-recover=all)
  add_link_options(-fsanitize=${SANITIZE})
endif()

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CCACHE})
endif()
find_program(LLD NAMES ld.lld)
if(LLD)
  add_link_options(-fuse-ld=lld)
endif()

# room_library(NAME room...): a static library from all sources below src/ROOM; a room can also be
# one file. A source belongs to the first library that names it.
function(room_library name)
  get_property(taken GLOBAL PROPERTY ROOM_SOURCES)
  set(sources "")
  foreach(room ${ARGN})
    if(room MATCHES "\\.cpp$")
      file(GLOB found CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${room})
    else()
      file(GLOB_RECURSE found CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${room}/*.cpp)
    endif()
    list(APPEND sources ${found})
  endforeach()
  if(taken)
    list(REMOVE_ITEM sources ${taken})
  endif()
  set_property(GLOBAL APPEND PROPERTY ROOM_SOURCES ${sources})
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
endfunction()

# room_programs(FOLDER): each FOLDER/NAME/ is a program NAME, linked with the libraries that its file
# "libraries" lists, a name a line.
function(room_programs folder)
  file(GLOB programs CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*/libraries)
  foreach(list ${programs})
    get_filename_component(path ${list} DIRECTORY)
    get_filename_component(name ${path} NAME)
    file(STRINGS ${list} libraries)
    file(GLOB sources CONFIGURE_DEPENDS ${path}/*.cpp)
    add_executable(${name} ${sources})
    target_link_libraries(${name} PRIVATE ${libraries})
  endforeach()
endfunction()

# room_tests(NAME LIBRARY folder...): one test binary; ctest runs each case in a process of its own.
include(GoogleTest)
function(room_tests name library)
  set(sources "")
  foreach(folder ${ARGN})
    file(GLOB_RECURSE found CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
    list(APPEND sources ${found})
  endforeach()
  add_executable(${name} ${sources})
  target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR})
  target_compile_definitions(${name} PRIVATE PROJECT_ROOT="${CMAKE_SOURCE_DIR}" BUILD_ROOT="${CMAKE_BINARY_DIR}")
  target_link_libraries(${name} PRIVATE $<LINK_LIBRARY:WHOLE_ARCHIVE,${library}> GTest::gtest GTest::gmock GTest::gtest_main)
  # The software renderer would start a thread per core in each of the processes that run side by side.
  gtest_discover_tests(${name} DISCOVERY_TIMEOUT 60
    PROPERTIES TIMEOUT 300 LABELS ${name} ENVIRONMENT LP_NUM_THREADS=1)
endfunction()

# The JDK whose javac is on the PATH: its headers, and the machine that the tests run.
function(find_jdk result)
  find_program(JAVAC javac REQUIRED)
  file(REAL_PATH ${JAVAC} javac)
  get_filename_component(bin ${javac} DIRECTORY)
  get_filename_component(home ${bin} DIRECTORY)
  set(${result} ${home} PARENT_SCOPE)
endfunction()
