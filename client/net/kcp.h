// The KCP protocol: reliable, ordered messages over datagrams that may be lost, repeated or reordered.
#pragma once
#include <array>
#include <cstdint>
#include <deque>
#include <optional>
#include <string>
#include <vector>

namespace VelGame {

// One end of a conversation. It knows no socket, thread or clock: its owner brings the datagrams and the
// time, in milliseconds, and carries away what Flush returns. It trusts nothing that arrives.
class Kcp {
 public:
  static constexpr size_t mostDatagramBytes = 1400;

  explicit Kcp(uint32_t conversation) : conversation_(conversation) {}

  bool Send(std::string_view message);   // false: it is too long for the other end's window
  std::optional<std::string> Receive();  // the next whole message
  void Input(std::string_view datagram, uint32_t now);
  std::vector<std::string> Flush(uint32_t now);  // the datagrams that are due
  bool IsDead() const { return dead_; }          // a segment was never acknowledged

 private:
  static constexpr uint32_t window = 32;  // segments, both ways
  enum class Command : uint8_t { data = 81, acknowledge, askWindow, tellWindow };
  struct Segment {
    Command command = Command::data;
    uint8_t following = 0;  // fragments of the same message
    uint32_t stamp = 0, number = 0;
    std::string data = {};
  };
  struct InFlight {
    Segment segment;
    uint32_t tries = 0, patience = 0;  // it is sent again `patience` after its stamp
  };

  void TakeData(Segment segment);
  void TakeAcknowledgement(const Segment& segment, uint32_t now);
  void Order();
  void ProbeClosedWindow(uint32_t now);
  void Write(const Segment& segment, std::vector<std::string>& datagrams) const;

  uint32_t conversation_;
  bool dead_ = false;

  std::deque<Segment> unsent_;
  std::deque<InFlight> inFlight_;  // by number
  std::vector<Segment> signals_;   // acknowledgements and words on the window, for the next flush
  uint32_t nextToSend_ = 0, remoteWindow_ = window;
  int32_t roundTrip_ = 0, jitter_ = 0;  // smoothed; 0: not measured yet
  uint32_t patience_ = 200;
  uint32_t probeAt_ = 0, probeWait_ = 0;  // 0: the window is open

  std::array<std::optional<Segment>, window> early_;  // by number modulo the window
  std::deque<Segment> ordered_;
  uint32_t nextToReceive_ = 0;
};

}  // namespace VelGame
