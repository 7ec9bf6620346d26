// JSON as one flat row of nodes, each with its line, so that an error can name its place. Numbers stay text
// until a field says which type it wants.
#pragma once
#include <cstdint>
#include <deque>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Json {
  enum Kind : uint8_t { null, truth, number, text, list, record };

  Kind kind = null;
  int line = 0;
  uint32_t span = 1;  // the nodes of this subtree, itself included
  std::string_view key, value;

  struct Iterator {
    const Json* at;
    const Json& operator*() const { return *at; }
    Iterator& operator++() {
      at += at->span;
      return *this;
    }
    bool operator==(const Iterator&) const = default;
  };
  Iterator begin() const { return {this + 1}; }
  Iterator end() const { return {this + span}; }

  const Json* Find(std::string_view name) const;
  size_t Count() const;
};

// A parsed text, which its nodes point into. The constructor throws JsonError for a text that is no JSON.
class Document {
 public:
  Document(std::string name, std::string content);
  Document(const Document&) = delete;
  Document& operator=(const Document&) = delete;

  const Json& Root() const { return nodes_[0]; }
  const std::string& Name() const { return name_; }

 private:
  std::string name_, text_;
  std::vector<Json> nodes_;
  std::deque<std::string> unescaped_;
  friend class JsonParser;
};

struct JsonError : std::runtime_error {
  using runtime_error::runtime_error;
};

}  // namespace engine
