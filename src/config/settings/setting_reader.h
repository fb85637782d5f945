#pragma once

#include "config/settings/setting_types.h"

#include <string_view>

// The way from a text of the settings store to a setting, one for each of SettingType's types. Absent keys
// read as false, 0, empty or white, but a list of numbers needs at least one. What is no number, or no truth
// value, throws FormatError or OverflowError and leaves the setting as it was; bad entries of maps are logged
// and dropped.
namespace client::SettingReader {

void GetConfigBoolValue(std::string_view section, std::string_view key, bool& value);
void GetConfigIntValue(std::string_view section, std::string_view key, int32_t& value);
void GetConfigHexIntValue(std::string_view section, std::string_view key, int32_t& value);
void GetConfigFloatValue(std::string_view section, std::string_view key, float& value);
void GetConfigStrValue(std::string_view section, std::string_view key, std::string& value);
void GetConfigColorStrValue(std::string_view section, std::string_view key, std::string& value);
void GetConfigMyFactorValue(std::string_view section, std::string_view key, MyFactor& value);
void GetConfigColorValue(std::string_view section, std::string_view key, Color& value);
void GetConfigIntArrValue(std::string_view section, std::string_view key, std::vector<int32_t>& value);
void GetConfigFloatArrValue(std::string_view section, std::string_view key, std::vector<float>& value);
void GetConfigIntListValue(std::string_view section, std::string_view key, std::vector<int32_t>& value);
void GetConfigStrListValue(std::string_view section, std::string_view key, std::vector<std::string>& value);
void GetConfigIntDicValue(std::string_view section, std::string_view key, SettingType::IntDic& value);
void GetConfigStrDicValue(std::string_view section, std::string_view key, SettingType::StrDic& value);
// "1001:1,2;1002:3". An absent key leaves the map as it was.
void GetConfigListIntDicValue(std::string_view section, std::string_view key, SettingType::ListIntDic& value);

} // namespace client::SettingReader
