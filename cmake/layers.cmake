# A layer is a folder of src/. It finds the headers of the layers it names under USES and of no others:
# every layer's headers lie alone below an include folder of their own, so an include that points up,
# directly or through another header, does not compile.

function(layer_includes target)
  foreach(layer IN LISTS ARGN)
    target_include_directories(${target} PRIVATE
      ${CMAKE_BINARY_DIR}/layers/${layer}
      ${CMAKE_BINARY_DIR}/generated/${layer})
  endforeach()
endfunction()

# Compiles a target's files as few: those of a folder of the layer together, some ten at a time, which reads the same
# headers once. So names private to a file may not stand twice in one folder.
function(compile_folders_as_one target root)
  set(folders)
  foreach(source IN LISTS ARGN)
    file(RELATIVE_PATH path ${root} ${source})
    string(REGEX MATCH "^[^/]+/" folder ${path})
    string(MAKE_C_IDENTIFIER "files_${folder}" folder)
    list(APPEND folders ${folder})
    list(APPEND ${folder} ${source})
  endforeach()
  list(REMOVE_DUPLICATES folders)
  foreach(folder IN LISTS folders)
    list(LENGTH ${folder} count)
    math(EXPR groups "(${count} + 9) / 10")
    set(index 0)
    foreach(source IN LISTS ${folder})
      math(EXPR group "${index} * ${groups} / ${count}")
      set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${folder}${group})
      math(EXPR index "${index} + 1")
    endforeach()
  endforeach()
  set_target_properties(${target} PROPERTIES UNITY_BUILD_MODE GROUP)
endfunction()

# client_layer(NAME [COMPONENTS] [USES layer...] [TESTS_USE layer...] [LIBS target...] [GENERATED file...])
# COMPONENTS: templates name its components, so programs keep all of its code, not only what their own code calls.
function(client_layer name)
  cmake_parse_arguments(ARG "COMPONENTS" "" "USES;TESTS_USE;LIBS;GENERATED" ${ARGN})
  set(target client_${name})
  file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/layers/${name} ${CMAKE_BINARY_DIR}/generated/${name}/${name})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${name} ${CMAKE_BINARY_DIR}/layers/${name}/${name} SYMBOLIC)

  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${SOURCE_PATTERN}/src/${name}/*.cpp)
  if(NOT sources) # a layer that only has headers yet
    file(WRITE ${CMAKE_BINARY_DIR}/generated/${name}/empty.cpp "")
    set(sources ${CMAKE_BINARY_DIR}/generated/${name}/empty.cpp)
  endif()
  add_library(${target} STATIC ${sources} ${ARG_GENERATED})
  compile_folders_as_one(${target} ${CMAKE_SOURCE_DIR}/src/${name} ${sources})
  layer_includes(${target} ${name} ${ARG_USES})
  set_target_properties(${target} PROPERTIES LAYER_USES "${name};${ARG_USES};${ARG_TESTS_USE}" LINKER_LANGUAGE CXX)
  foreach(layer IN LISTS ARG_USES)
    target_link_libraries(${target} PUBLIC client_${layer})
  endforeach()
  target_link_libraries(${target} PUBLIC ${ARG_LIBS})
  if(ARG_COMPONENTS)
    target_link_options(${target} INTERFACE
      "LINKER:--whole-archive,$<TARGET_FILE:${target}>,--no-whole-archive")
  endif()

  if(NOT CLIENT_BATTLE_ONLY)
    layer_programs(${name} ${target})
  endif()
endfunction()

set(longest_test 1200) # seconds. Only what hangs takes as long, also on a busy machine or in an emulator.

# tests/NAME/*.cpp and bench/NAME/*.cpp become one program each. Both see what the layer sees, tests/support, and
# dev, whose server lends its sockets to the tests' servers.
function(layer_programs name target)
  get_target_property(uses ${target} LAYER_USES)
  file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${SOURCE_PATTERN}/tests/${name}/*.cpp)
  if(tests)
    add_executable(${name}_tests ${tests})
    set_target_properties(${name}_tests PROPERTIES UNITY_BUILD OFF)
    layer_includes(${name}_tests ${uses})
    target_include_directories(${name}_tests PRIVATE ${CMAKE_SOURCE_DIR}/tests ${CMAKE_SOURCE_DIR}/dev)
    target_link_libraries(${name}_tests PRIVATE ${target} test_main)
    gtest_discover_tests(${name}_tests DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT ${longest_test}
      PROPERTIES TIMEOUT ${longest_test} LABELS ${name})
  endif()

  file(GLOB_RECURSE benches CONFIGURE_DEPENDS ${SOURCE_PATTERN}/bench/${name}/*.cpp)
  if(benches AND CLIENT_BENCH)
    file(GLOB shared CONFIGURE_DEPENDS ${SOURCE_PATTERN}/bench/support/*.cpp)
    add_executable(${name}_bench ${benches} ${shared})
    set_target_properties(${name}_bench PROPERTIES UNITY_BUILD OFF)
    layer_includes(${name}_bench ${uses})
    target_include_directories(${name}_bench PRIVATE ${CMAKE_SOURCE_DIR}/tests ${CMAKE_SOURCE_DIR}/bench
      ${CMAKE_SOURCE_DIR}/dev)
    target_link_libraries(${name}_bench PRIVATE ${target} benchmark::benchmark_main)
  endif()
endfunction()

# client_program(NAME SOURCES file... USES layer...): a program that stands on the layers, such as the build's tools.
function(client_program name)
  cmake_parse_arguments(ARG "" "" "SOURCES;USES" ${ARGN})
  add_executable(${name} ${ARG_SOURCES})
  layer_includes(${name} ${ARG_USES})
  foreach(layer IN LISTS ARG_USES)
    target_link_libraries(${name} PRIVATE client_${layer})
  endforeach()
endfunction()

# client_fuzz(NAME layer...): fuzz/NAME.cpp, which stands on those layers and defines LLVMFuzzerTestOneInput.
function(client_fuzz name)
  client_program(fuzz_${name} SOURCES ${name}.cpp USES ${ARGN})
  target_link_options(fuzz_${name} PRIVATE -fsanitize=fuzzer)
  add_dependencies(fuzz fuzz_${name})
endfunction()
