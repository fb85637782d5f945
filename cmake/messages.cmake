# client_messages(VARIABLE file.proto...): the sources that dev/generate_messages.py makes from the schema.
function(client_messages variable)
  set(folder ${CMAKE_BINARY_DIR}/generated/protocol/protocol)
  set(outputs ${folder}/known_types.cpp)
  foreach(path IN LISTS ARGN)
    cmake_path(GET path STEM stem)
    list(APPEND outputs ${folder}/${stem}_messages.cpp ${folder}/${stem}_messages.h)
  endforeach()
  file(MAKE_DIRECTORY ${folder})
  set(script ${CMAKE_SOURCE_DIR}/dev/generate_messages.py)
  add_custom_command(OUTPUT ${outputs} COMMAND python3 ${script} ${folder} ${ARGN} DEPENDS ${script} ${ARGN}
    COMMENT "Generating the messages" VERBATIM)
  set(${variable} ${outputs} PARENT_SCOPE)
endfunction()

# messages_peer(file.proto...): gives the codec's tests and benchmarks the ordinary protobuf library to hold it
# against. The tests read the schema itself, the benchmarks use what protoc makes from it.
function(messages_peer)
  if(TARGET protocol_tests)
    target_compile_definitions(protocol_tests PRIVATE PROTOCOL_SCHEMA="${CMAKE_SOURCE_DIR}/src/protocol/schema")
    target_link_libraries(protocol_tests PRIVATE protobuf)
  endif()
endfunction()
