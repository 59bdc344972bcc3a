#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace content {

// A JSON value that knows its file and line, so that whatever is wrong with a recipe is reported where it stands.
// Every field that is asked for counts as known; RefuseUnknown() then finds the misspelt ones.
class Node {
public:
    enum class Kind { Null, Bool, Number, Text, List, Fields };

    // Comments are allowed. Throws base::BadData "file:line: message".
    static Node Load(const std::filesystem::path& file);

    Kind GetKind() const { return _kind; }
    double AsNumber() const;
    bool AsBool() const;
    const std::string& AsText() const;
    const std::vector<Node>& Items() const;
    const std::vector<std::pair<std::string, Node>>& Fields() const;

    // The field, or null.
    const Node* Find(std::string_view field) const;
    const Node& Get(std::string_view field) const;
    double Number(std::string_view field, double otherwise) const;
    bool Bool(std::string_view field, bool otherwise) const;
    std::string Text(std::string_view field, std::string_view otherwise) const;
    // The numbers of a field that holds one number or a list; places that are not given keep those of `otherwise`.
    std::vector<double> Numbers(std::string_view field, std::vector<double> otherwise) const;

    void RefuseUnknown() const;
    [[noreturn]] void Fail(const std::string& message) const;

private:
    friend class NodeBuilder;

    Kind _kind = Kind::Null;
    int _line = 1;
    double _number = 0;
    std::string _text;
    std::vector<Node> _items;
    std::vector<std::pair<std::string, Node>> _fields;
    std::shared_ptr<const std::string> _file;
    mutable bool _known = false;
};

}  // namespace content
