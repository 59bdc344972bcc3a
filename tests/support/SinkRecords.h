#pragma once

#include "base/Json.h"

#include <nlohmann/json.hpp>

#include <fstream>

namespace support {

// The data of the lines that a stand-in service has written for that call, the oldest first.
inline std::vector<base::Json> SinkRecords(const std::filesystem::path& writableFolder, const std::string& service,
                                           const std::string& call) {
    std::vector<base::Json> records;
    std::ifstream file(writableFolder / "analytics" / (service + ".jsonl"));
    for (std::string line; std::getline(file, line);) {
        const auto record = base::Json::parse(line);
        if (record["call"] == call) records.push_back(record["data"]);
    }
    return records;
}

// One text of each record that has it: TextsAt(records, "/properties/item").
inline std::vector<std::string> TextsAt(const std::vector<base::Json>& records, const std::string& path) {
    const base::Json::json_pointer place(path);
    std::vector<std::string> texts;
    for (const auto& record : records) {
        if (record.contains(place)) texts.push_back(record[place].get<std::string>());
    }
    return texts;
}

}  // namespace support
