# client_tables(OUT_VARIABLE schema...): the tables' row classes and column lists. They are made while configuring,
# and a changed description configures anew, so whoever includes a row class finds the one that holds.
function(client_tables out)
  set(maker ${CMAKE_SOURCE_DIR}/dev/generate_tables.py)
  set(folder ${CMAKE_BINARY_DIR}/generated/config)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${maker} ${ARGN})
  execute_process(COMMAND python3 ${maker} --code ${folder} ${ARGN} COMMAND_ERROR_IS_FATAL ANY)
  set(${out} ${folder}/config/tables/table_columns.cpp PARENT_SCOPE)
endfunction()
