# Libraries that the battle's layers use. Debian has them for the machine that builds; for ARM they are fetched apart.
# The scripts' interpreter, where it is built from its source, needs -ffp-contract=off: battle scripts must compute
# alike on every machine.
add_library(lua INTERFACE)
if(CMAKE_CROSSCOMPILING)
  set(arm_root ${CMAKE_BINARY_DIR}/packages/root/usr)
  execute_process(
    COMMAND ${CMAKE_SOURCE_DIR}/dev/fetch_arm_packages ${CMAKE_BINARY_DIR}/packages liblua5.1-0-dev zlib1g-dev
    COMMAND_ERROR_IS_FATAL ANY)
  include_directories(SYSTEM ${arm_root}/include ${arm_root}/include/arm-linux-gnueabihf)
  link_directories(${arm_root}/lib/arm-linux-gnueabihf)
endif()
target_link_libraries(lua INTERFACE -l:liblua5.1.a m dl)
