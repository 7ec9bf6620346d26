/*
 * Reads a JSON text in one recursive pass and appends its values to a flat vector in document
 * order, a parent before its contents. The span of a node counts the nodes of its subtree, so
 * adding it to a position leads past the contents to the next sibling. Keys and values are views
 * into the document's own text or its unescaped strings, so they are good only while the document
 * lives. The first error throws JsonError with the document's name and the line.
 */
#include "engine/objects/json.h"

#include <charconv>

#include "engine/system/utf8.h"

namespace engine {

// Compares direct members only, as the iterator jumps over their contents. A node that is not a
// record gives null, just like a missing name.
const Json* Json::Find(std::string_view name) const {
  if (kind == record)
    for (auto& member : *this)
      if (member.key == name) return &member;
  return nullptr;
}

// Walks the children, since a node stores only its subtree's size: [1,[2,3]] has a span of 5 but a
// count of 2.
size_t Json::Count() const {
  size_t count = 0;
  if (kind == list || kind == record)
    for ([[maybe_unused]] auto& member : *this) ++count;
  return count;
}

class JsonParser {
 public:
  explicit JsonParser(Document& document)
      : document_(document), at_(document.text_.data()), end_(at_ + document.text_.size()) {
    document.nodes_.reserve(document.text_.size() / 12 + 1);
    ParseValue({}, 0);
    SkipSpace();
    if (at_ != end_) Fail("text after the end");
  }

 private:
  [[noreturn]] void Fail(const std::string& what) const {
    throw JsonError(document_.name_ + ":" + std::to_string(line_) + ": " + what);
  }
  char Peek() const { return at_ == end_ ? '\0' : *at_; }
  void SkipSpace() {
    for (; at_ != end_ && (*at_ == ' ' || *at_ == '\n' || *at_ == '\t' || *at_ == '\r'); ++at_)
      line_ += *at_ == '\n';
  }
  void Expect(char c) {
    SkipSpace();
    if (Peek() != c) Fail(std::string("expected '") + c + "'");
    ++at_;
  }

  void ParseValue(std::string_view key, int depth) {
    if (depth > 200) Fail("nested too deeply");
    SkipSpace();
    // An index, not a reference: parsing the members grows the vector and may move its nodes.
    const size_t me = document_.nodes_.size();
    document_.nodes_.push_back({Json::null, line_, 1, key, {}});
    const char c = Peek();
    if (c == '{' || c == '[') {
      ParseMembers(me, depth);
    } else if (c == '"') {
      const auto text = ParseText();
      document_.nodes_[me].kind = Json::text;
      document_.nodes_[me].value = text;
    } else {
      ParseWord(document_.nodes_[me]);
    }
  }

  void ParseMembers(size_t me, int depth) {
    const bool record = *at_++ == '{';
    const char close = record ? '}' : ']';
    document_.nodes_[me].kind = record ? Json::record : Json::list;
    SkipSpace();
    if (Peek() == close) {
      ++at_;
      return;
    }
    for (;;) {
      std::string_view name;
      if (record) {
        SkipSpace();
        name = ParseText();
        // Must come before ParseValue pushes the new member: until then the nodes behind the
        // record are just its finished members, and their spans lead from one to the next.
        RefuseRepeated(me, name);
        Expect(':');
      }
      ParseValue(name, depth + 1);
      SkipSpace();
      if (Peek() == close) break;
      Expect(',');
    }
    ++at_;
    // What was pushed since belongs to this subtree. An empty list or record has returned above
    // and keeps its span of 1.
    document_.nodes_[me].span = uint32_t(document_.nodes_.size() - me);
  }

  void RefuseRepeated(size_t record, std::string_view key) const {
    const auto& nodes = document_.nodes_;
    for (size_t i = record + 1; i < nodes.size(); i += nodes[i].span)
      if (nodes[i].key == key)
        Fail("'" + std::string(key) + "' stands in line " + std::to_string(nodes[i].line) + " already");
  }

  void ParseWord(Json& node) {
    const char* from = at_;
    while (at_ != end_ &&
           (isalnum(static_cast<unsigned char>(*at_)) || *at_ == '-' || *at_ == '+' || *at_ == '.'))
      ++at_;
    const std::string_view word(from, size_t(at_ - from));
    node.value = word;
    double number;
    // Only how far from_chars reads counts, not the number: 1.5x stops at the x and is refused,
    // while 1e999 is read to its end and stays a number.
    if (word == "true" || word == "false")
      node.kind = Json::truth;
    else if (!word.empty() && std::from_chars(from, at_, number).ptr == at_ &&
             word.find_first_of("nN") == word.npos)  // neither "nan" nor "-inf"
      node.kind = Json::number;
    else if (word != "null")
      Fail("unexpected '" + std::string(word.empty() && at_ != end_ ? std::string_view(at_, 1) : word) + "'");
  }

  std::string_view ParseText() {
    if (Peek() != '"') Fail("expected a text in quotes");
    const char* from = ++at_;
    while (at_ != end_ && *at_ != '"' && *at_ != '\\' && *at_ != '\n') ++at_;
    if (Peek() == '"') return {from, size_t(at_++ - from)};
    // A backslash forces a copy. It lives in a deque because appending there leaves earlier
    // strings in place, and nodes hold views of them.
    std::string& text = document_.unescaped_.emplace_back(from, at_);
    while (Peek() != '"') {
      if (at_ == end_ || *at_ == '\n') Fail("text without closing quote");
      if (*at_ != '\\') {
        text += *at_++;
        continue;
      }
      if (++at_ == end_) Fail("text without closing quote");
      const char escaped = *at_++;
      if (escaped == 'u')
        Utf8::Append(text, ParseCodePoint());
      else
        text += escaped == 'n'   ? '\n'
                : escaped == 't' ? '\t'
                : escaped == 'r' ? '\r'
                : escaped == 'b' ? '\b'
                : escaped == 'f' ? '\f'
                                 : escaped;
    }
    ++at_;
    return text;
  }

  unsigned ParseHex4() {
    unsigned value = 0;
    if (end_ - at_ < 4 || std::from_chars(at_, at_ + 4, value, 16).ptr != at_ + 4)
      Fail("expected four hex digits after \\u");
    at_ += 4;
    return value;
  }
  unsigned ParseCodePoint() {
    const unsigned first = ParseHex4();
    if (first < 0xD800 || first > 0xDBFF) return first;
    if (end_ - at_ < 2 || at_[0] != '\\' || at_[1] != 'u') Fail("half a surrogate pair");
    at_ += 2;
    // Each half carries ten bits: D83D gives 3D << 10 = F400, DE00 gives 200, and with 10000 the
    // sum is 1F600.
    return 0x10000 + ((first - 0xD800) << 10) + ((ParseHex4() - 0xDC00) & 0x3FF);
  }

  Document& document_;
  const char *at_, *end_;
  int line_ = 1;
};

Document::Document(std::string name, std::string content)
    : name_(std::move(name)), text_(std::move(content)) {
  JsonParser parse(*this);
}

}  // namespace engine
