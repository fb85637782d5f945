# client_tables(OUT_VARIABLE schema...): the tables' row classes and column lists. They are made while configuring,
# and a changed description configures anew, so whoever includes a row class finds the one that holds.
function(client_tables out)
  set(maker ${CMAKE_SOURCE_DIR}/dev/generate_tables.py)
  set(folder ${CMAKE_BINARY_DIR}/generated/config)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${maker} ${ARGN})
  execute_process(COMMAND python3 ${maker} --code ${folder} ${ARGN} COMMAND_ERROR_IS_FATAL ANY)
  set(${out} ${folder}/config/tables/table_columns.cpp PARENT_SCOPE)
endfunction()

# client_row_names(LIST): constants for the rows that code names, and a script with the same for scripts. That lies
# beside the others, for whoever reads data/ as it stands.
function(client_row_names list)
  set(maker ${CMAKE_SOURCE_DIR}/dev/generate_row_names.py)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${maker} ${list})
  execute_process(COMMAND python3 ${maker} ${list} ${CMAKE_BINARY_DIR}/generated/config
    ${CMAKE_SOURCE_DIR}/data/Lua/Battle/Rows.lua COMMAND_ERROR_IS_FATAL ANY)
endfunction()
