/*
 * Loads a JSON file into a tree of nodes that remember their file and line, so that a wrong value
 * can be reported where it stands. The parser pulls characters through an iterator that counts
 * lines, and its events reach a builder that hangs each value into the innermost open list or
 * object. Readers then ask for fields by name, which also marks them as known, and at the end have
 * the rest refused. Errors leave as exceptions from `Fail`, so no caller has to check a result.
 */
#include "content/sound/Node.h"

#include "base/Error.h"
#include "base/File.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <iterator>

namespace content {
namespace {

// One position is shared by the iterators, which move it, and the builder, which reads it whenever
// a value arrives.
struct Position {
    int line = 1;
    bool afterNewline = false;
};

// Walks the text and counts the lines as the parser takes its characters.
class CountingIterator {
public:
    using iterator_category = std::input_iterator_tag;
    using value_type = char;
    using difference_type = ptrdiff_t;
    using pointer = const char*;
    using reference = const char&;

    CountingIterator(const char* at, Position& position) : _at(at), _position(&position) {}
    reference operator*() const { return *_at; }
    CountingIterator& operator++() {
        // The line goes up once a newline has been passed, so it is that of the next character to
        // be read.
        _position->afterNewline = *_at++ == '\n';
        _position->line += _position->afterNewline;
        return *this;
    }
    bool operator==(const CountingIterator& other) const { return _at == other._at; }
    bool operator!=(const CountingIterator& other) const { return _at != other._at; }

private:
    const char* _at;
    // A pointer, so that copies of the iterator made by the parser go on with the same count.
    Position* _position;
};

const char* KindName(Node::Kind kind) {
    // Picked by the number of the kind, so the order must be that of `Node::Kind`.
    static const char* const names[] = {"nothing", "true or false", "a number", "a text", "a list", "fields in {}"};
    return names[int(kind)];
}

}  // namespace

// Receives the parser's events and puts the tree together.
class NodeBuilder : public nlohmann::json_sax<nlohmann::json> {
public:
    NodeBuilder(const std::filesystem::path& file, const Position& position)
        : _file(std::make_shared<std::string>(file.string())), _position(position) {}

    // Returning true tells the parser to go on, here and in the events below.
    bool null() override { return Add(Node::Kind::Null), true; }
    // A truth value is kept in `_number` as 0 or 1, and `AsBool` turns it back.
    bool boolean(bool value) override { return Add(Node::Kind::Bool)._number = value, true; }
    bool number_integer(number_integer_t value) override { return AddNumber(double(value)); }
    bool number_unsigned(number_unsigned_t value) override { return AddNumber(double(value)); }
    bool number_float(number_float_t value, const string_t&) override { return AddNumber(value); }
    bool string(string_t& value) override { return Add(Node::Kind::Text)._text = std::move(value), true; }
    bool binary(binary_t&) override { return false; }
    bool start_object(size_t) override { return Open(Node::Kind::Fields); }
    bool start_array(size_t) override { return Open(Node::Kind::List); }
    bool end_object() override { return _open.pop_back(), true; }
    bool end_array() override { return _open.pop_back(), true; }
    bool key(string_t& value) override {
        // The node added here only lends its file and line to the message. It makes the list grow
        // during the loop, which does no harm because `Fail` throws at once.
        for (const auto& field : _open.back()->_fields)
            if (field.first == value) Add(Node::Kind::Null).Fail(fmt::format("\"{}\" stands here twice", value));
        // One key is enough even for nested objects: its value is added before another key can
        // arrive.
        _key = std::move(value);
        return true;
    }
    bool parse_error(size_t, const std::string&, const nlohmann::json::exception& error) override {
        std::string text = error.what();
        // What the library puts in front of the first colon, such as its own error code and
        // position, is dropped, since `Fail` gives the line.
        const size_t reason = text.find(": ");
        Node here;
        here._file = _file;
        here._line = _position.line;
        here.Fail("this is no JSON" + (reason == std::string::npos ? "" : text.substr(reason)));
    }

    Node root;

private:
    // With nothing open the value is the root itself. In an object it goes under the key that came
    // last.
    Node& Add(Node::Kind kind) {
        Node* node = &root;
        if (!_open.empty()) {
            Node& parent = *_open.back();
            node = parent._kind == Node::Kind::List ? &parent._items.emplace_back()
                                                    : &parent._fields.emplace_back(_key, Node()).second;
        }
        node->_kind = kind;
        node->_line = _position.line;
        node->_file = _file;
        return *node;
    }

    bool AddNumber(double value) {
        Node& node = Add(Node::Kind::Number);
        node._number = value;
        // The end of a number shows only at the character behind it.
        node._line -= _position.afterNewline;
        return true;
    }

    bool Open(Node::Kind kind) {
        // A parent's list never grows while a child is open, so the pointers hold.
        _open.push_back(&Add(kind));
        return true;
    }

    // All nodes share one copy of the name, which lives on in them after the builder is gone.
    std::shared_ptr<const std::string> _file;
    const Position& _position;
    std::string _key;
    std::vector<Node*> _open;
};

Node Node::Load(const std::filesystem::path& file) {
    const std::optional<std::string> read = base::ReadFile(file);
    if (!read) throw base::BadData(file.string() + ": cannot be read");
    const std::string& text = *read;
    Position position;
    NodeBuilder builder(file, position);
    // The last two arguments refuse anything that follows the value and allow comments in the
    // file. The result can be ignored because a parse error throws.
    nlohmann::json::sax_parse(CountingIterator(text.data(), position),
                              CountingIterator(text.data() + text.size(), position), &builder,
                              nlohmann::json::input_format_t::json, true, true);
    return std::move(builder.root);
}

// Never returns, which is why callers use the value right after their check. A node that was not
// loaded has no file and shows an empty name.
void Node::Fail(const std::string& message) const {
    throw base::BadData(fmt::format("{}:{}: {}", _file ? *_file : "", _line, message));
}

double Node::AsNumber() const {
    if (_kind != Kind::Number) Fail(fmt::format("a number is needed here, not {}", KindName(_kind)));
    return _number;
}

bool Node::AsBool() const {
    if (_kind != Kind::Bool) Fail(fmt::format("true or false is needed here, not {}", KindName(_kind)));
    return _number != 0;
}

const std::string& Node::AsText() const {
    if (_kind != Kind::Text) Fail(fmt::format("a text is needed here, not {}", KindName(_kind)));
    return _text;
}

const std::vector<Node>& Node::Items() const {
    if (_kind != Kind::List) Fail(fmt::format("a list is needed here, not {}", KindName(_kind)));
    return _items;
}

const std::vector<std::pair<std::string, Node>>& Node::Fields() const {
    if (_kind != Kind::Fields) Fail(fmt::format("fields in {{}} are needed here, not {}", KindName(_kind)));
    return _fields;
}

// Marks the field as known even if its value later turns out to be of the wrong kind. The pointer
// leads into this node and holds only as long as the node does.
const Node* Node::Find(std::string_view field) const {
    for (const auto& [name, value] : Fields()) {
        if (name != field) continue;
        value._known = true;
        return &value;
    }
    return nullptr;
}

const Node& Node::Get(std::string_view field) const {
    const Node* found = Find(field);
    if (!found) Fail(fmt::format("\"{}\" is missing here", field));
    return *found;
}

double Node::Number(std::string_view field, double otherwise) const {
    const Node* found = Find(field);
    return found ? found->AsNumber() : otherwise;
}

bool Node::Bool(std::string_view field, bool otherwise) const {
    const Node* found = Find(field);
    return found ? found->AsBool() : otherwise;
}

std::string Node::Text(std::string_view field, std::string_view otherwise) const {
    const Node* found = Find(field);
    return found ? found->AsText() : std::string(otherwise);
}

// Given values replace the defaults from the front and the rest stay: with {0, 5, 0}, both 0.3 and
// [0.3] give {0.3, 5, 0}. A longer list makes the result longer, and an empty one leaves the
// defaults as they are.
std::vector<double> Node::Numbers(std::string_view field, std::vector<double> otherwise) const {
    const Node* found = Find(field);
    if (!found) return otherwise;
    if (found->_kind == Kind::Number) {
        if (otherwise.empty()) otherwise.resize(1);
        otherwise[0] = found->_number;
        return otherwise;
    }
    const std::vector<Node>& items = found->Items();
    if (items.size() > otherwise.size()) otherwise.resize(items.size());
    for (size_t i = 0; i < items.size(); ++i) otherwise[i] = items[i].AsNumber();
    return otherwise;
}

// Looks only at the direct fields of this node, so each nested object needs a call of its own,
// after all its fields have been asked for. The first unknown one is reported at its own line.
void Node::RefuseUnknown() const {
    for (const auto& [name, value] : _fields)
        if (!value._known) value.Fail(fmt::format("\"{}\" is no field that is known here", name));
}

}  // namespace content
