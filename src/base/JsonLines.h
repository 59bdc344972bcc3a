#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace base {

// Where each value of a JSON text stands: "bomb.Price" → 12, as JsonReader names the place of a mistake.
class JsonLines {
public:
    explicit JsonLines(std::string_view json);

    // Of the value, or else of what would hold it.
    int Of(std::string place) const;

    struct Repeated {
        std::string place;
        int line;
    };
    const std::vector<Repeated>& Repetitions() const { return _repeated; }

private:
    void Value(const std::string& place);
    char Next();  // the next sign that counts: no space, no comment
    std::string Text();

    std::string_view _json;
    size_t _at = 0;
    int _line = 1;
    std::map<std::string, int> _lines;
    std::vector<Repeated> _repeated;
};

}  // namespace base
