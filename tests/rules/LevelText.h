#pragma once

#include <map>
#include <string>
#include <vector>

// Builds level documents for tests. It starts as a plain level: five colours, creators along the top row,
// twenty moves, twenty red pieces to collect.
class LevelText {
public:
    explicit LevelText(int columns = 9, int rows = 9)
        : m_columns(columns)
        , m_rows(rows) {
        with("eVersion", "4").with("colorEnable", "[1,1,1,1,1,0,0]").with("mission", "[1,20]");
        with("missionLimit", "[0,20,1000,2000,3000]");
        for (int column = 0; column < columns; ++column)
            element(column, rows - 1, "1,1");
    }

    LevelText& with(const std::string& key, const std::string& json) {
        m_keys[key] = json;
        return *this;
    }
    LevelText& without(const std::string& key) {
        m_keys.erase(key);
        return *this;
    }
    // The records of one more element, or of several: "14,2" or "38,1,14,1".
    LevelText& element(int column, int row, const std::string& records) {
        std::string& cell = m_elements[{column, row}];
        cell += (cell.empty() ? "" : ",") + records;
        return *this;
    }
    // In place of what the cell has.
    LevelText& onlyElement(int column, int row, const std::string& records) {
        m_elements[{column, row}] = records;
        return *this;
    }
    // An element that takes the place of the drawn piece.
    LevelText& obstacle(int column, int row, const std::string& records) {
        m_pieces.erase({column, row});
        return element(column, row, records);
    }
    LevelText& piece(int column, int row, int kind, int effect = 0) {
        m_pieces[{column, row}] = std::to_string(kind) + "," + std::to_string(effect);
        return *this;
    }
    // Plain pieces drawn row by row, the top row first: R Y O B G P, anything else is left to chance.
    LevelText& board(const std::vector<std::string>& rows) {
        const std::string letters = "RYOBGP";
        for (size_t i = 0; i < rows.size(); ++i)
            for (size_t column = 0; column < rows[i].size(); ++column) {
                const size_t kind = letters.find(rows[i][column]);
                if (kind != std::string::npos)
                    piece(static_cast<int>(column), m_rows - 1 - static_cast<int>(i),
                          static_cast<int>(kind) + 1);
            }
        return *this;
    }

    std::string text() const {
        std::string out = "{\"column\":" + std::to_string(m_columns) + ",\"row\":" + std::to_string(m_rows);
        for (const auto& [key, json] : m_keys)
            out += ",\"" + key + "\":" + json;
        return out + ",\"element\":" + grid(m_elements, "[", "]", "") +
               ",\"color\":" + grid(m_pieces, "", "", "0,0") + "}";
    }

private:
    using Cells = std::map<std::pair<int, int>, std::string>;

    std::string grid(const Cells& cells, const char* open, const char* close, const char* empty) const {
        std::string out = "[";
        for (int row = 0; row < m_rows; ++row) {
            out += row ? ",[" : "[";
            for (int column = 0; column < m_columns; ++column) {
                const auto cell = cells.find({column, row});
                out += (column ? "," : "") + std::string(open) +
                       (cell == cells.end() ? empty : cell->second) + close;
            }
            out += "]";
        }
        return out + "]";
    }

    int m_columns;
    int m_rows;
    std::map<std::string, std::string> m_keys;
    Cells m_elements;
    Cells m_pieces;
};
