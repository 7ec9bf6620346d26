#pragma once
#include "client/core/lang_system.h"
#include "engine/ui/plain_text.h"

namespace VelGame {

// The server gives the reason of a refusal as a text key, and a key that the table lacks shows itself. This
// is the key to look up in its place: one that is harmless as a text, and whose text has no gap to fill.
inline std::string ReasonKey(const std::string& fromServer) {
  const std::string text = TableText(fromServer);
  if (text.empty() || text.find("{0}") != text.npos) return "TEXT_REFUSED";
  return engine::PlainLine(fromServer, 120);
}

}  // namespace VelGame
