# The interpreter of the scripts. Debian has it for the machine that builds; for ARM it is fetched apart. Where it is
# built from its source, it needs -ffp-contract=off: battle scripts must compute alike on every machine.
add_library(lua INTERFACE)
if(CMAKE_CROSSCOMPILING)
  set(lua_root ${CMAKE_BINARY_DIR}/lua/root/usr)
  execute_process(COMMAND ${CMAKE_SOURCE_DIR}/dev/fetch_arm_lua ${CMAKE_BINARY_DIR}/lua COMMAND_ERROR_IS_FATAL ANY)
  target_include_directories(lua SYSTEM INTERFACE ${lua_root}/include ${lua_root}/include/arm-linux-gnueabihf)
  target_link_directories(lua INTERFACE ${lua_root}/lib/arm-linux-gnueabihf)
endif()
target_link_libraries(lua INTERFACE -l:liblua5.1.a m dl)
