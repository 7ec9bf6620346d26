/*
 * Delivers whole messages in order over datagrams that may be lost, repeated or swapped. Send cuts
 * a message into segments, and Flush numbers them, writes them out and repeats those not
 * acknowledged in time. Input takes in the other end's datagrams, and Receive joins the finished
 * messages. Input and Flush must be given the same millisecond clock, since round trips are
 * measured from the stamps that Flush sets.
 */
#include "client/net/kcp.h"

#include <algorithm>
#include <cstdlib>

namespace VelGame {

// The head is 4 + 1 + 1 + 2 bytes and four numbers of 4 bytes, together 24. Write and Input must
// agree on it.
static constexpr size_t headBytes = 24, mostDataBytes = Kcp::mostDatagramBytes - headBytes;
static constexpr uint32_t leastPatience = 100, mostPatience = 60'000, mostTries = 20;
static constexpr uint32_t firstProbeWait = 7'000, mostProbeWait = 120'000;

// Numbers and times wrap around.
static bool Before(uint32_t one, uint32_t other) { return int32_t(one - other) < 0; }

// Lowest byte first: 0x1234 in two bytes becomes 34 12. Take reads it back from the last byte, and
// its caller makes sure that enough bytes are left.
static void Put(std::string& to, size_t value, int bytes) {
  for (int i = 0; i < bytes; ++i) to += char(value >> 8 * i);
}
static uint32_t Take(std::string_view& from, size_t bytes) {
  uint32_t value = 0;
  for (size_t i = bytes; i-- > 0;) value = value << 8 | uint8_t(from[i]);
  from.remove_prefix(bytes);
  return value;
}

bool Kcp::Send(std::string_view message) {
  // Rounded up, and an empty message still takes one segment. Three fragments carry 2, 1 and 0 as
  // following; the 0 tells Receive where the message ends.
  const size_t fragments = std::max<size_t>(1, (message.size() + mostDataBytes - 1) / mostDataBytes);
  // A longer message could never lie complete in ordered_, which holds at most one window.
  if (fragments > window) return false;
  for (size_t i = 0; i < fragments; ++i)
    unsent_.push_back({.following = uint8_t(fragments - 1 - i),
                       .data = std::string(message.substr(i * mostDataBytes, mostDataBytes))});
  return true;
}

std::optional<std::string> Kcp::Receive() {
  const auto last = std::ranges::find(ordered_, 0, &Segment::following);
  if (last == ordered_.end()) return {};
  if (ordered_.size() == window) signals_.push_back({.command = Command::tellWindow});  // it opens again
  std::string message;
  for (auto fragment = ordered_.begin(); fragment <= last; ++fragment) message += fragment->data;
  ordered_.erase(ordered_.begin(), last + 1);
  Order();
  return message;
}

void Kcp::Input(std::string_view datagram, uint32_t now) {
  while (datagram.size() >= headBytes && Take(datagram, 4) == conversation_) {
    Segment segment;
    segment.command = Command(Take(datagram, 1));
    segment.following = uint8_t(Take(datagram, 1));
    const uint32_t freeWindow = Take(datagram, 2);
    segment.stamp = Take(datagram, 4);
    segment.number = Take(datagram, 4);
    const uint32_t lowestMissing = Take(datagram, 4), length = Take(datagram, 4);
    if (length > datagram.size() || segment.command < Command::data || segment.command > Command::tellWindow)
      return;
    segment.data = datagram.substr(0, length);
    datagram.remove_prefix(length);

    // Segments of every kind carry the free window and the lowest missing number. The latter
    // confirms everything before it, which makes up for lost acknowledgements.
    remoteWindow_ = std::min(freeWindow, window);
    while (!inFlight_.empty() && Before(inFlight_.front().segment.number, lowestMissing))
      inFlight_.pop_front();
    if (segment.command == Command::acknowledge)
      TakeAcknowledgement(segment, now);
    else if (segment.command == Command::askWindow)
      signals_.push_back({.command = Command::tellWindow});
    else if (segment.command == Command::data)
      TakeData(std::move(segment));
  }
}

void Kcp::TakeData(Segment segment) {
  // A segment beyond the window is dropped unacknowledged, so the other end will repeat it.
  if (!Before(segment.number, nextToReceive_ + window)) return;
  // A repeated one, too: the first acknowledgement may have been lost.
  signals_.push_back({.command = Command::acknowledge, .stamp = segment.stamp, .number = segment.number});
  // An old number wraps to a huge difference: 9 with 10 expected gives 4294967295. It was received
  // before and needs no more than the acknowledgement.
  if (segment.number - nextToReceive_ >= window) return;
  early_[segment.number % window] = std::move(segment);
  Order();
}

void Kcp::Order() {
  // Stops at the first gap or when ordered_ is full; Receive calls it again after making room.
  for (; ordered_.size() < window; ++nextToReceive_) {
    auto& next = early_[nextToReceive_ % window];
    if (!next) return;
    ordered_.push_back(std::move(*next));
    next.reset();
  }
}

void Kcp::TakeAcknowledgement(const Segment& segment, uint32_t now) {
  std::erase_if(inFlight_, [&](const InFlight& sent) { return sent.segment.number == segment.number; });
  if (now - segment.stamp > mostPatience) return;  // no stamp of ours
  const int32_t measured = std::max(1, int32_t(now - segment.stamp));
  // Uses the old round trip, so it must precede the next line. A first measurement of 100 gives a
  // jitter of 50 and a patience of 100 + 4 * 50 = 300.
  jitter_ = roundTrip_ ? (3 * jitter_ + std::abs(measured - roundTrip_)) / 4 : measured / 2;
  roundTrip_ = roundTrip_ ? (7 * roundTrip_ + measured) / 8 : measured;
  patience_ = std::clamp(uint32_t(roundTrip_ + 4 * jitter_), leastPatience, mostPatience);
}

// The word that the window is open again may be lost, and both ends would wait for ever.
void Kcp::ProbeClosedWindow(uint32_t now) {
  if (remoteWindow_ > 0) {
    probeWait_ = 0;
    return;
  }
  if (probeWait_ > 0) {
    if (Before(now, probeAt_)) return;
    signals_.push_back({.command = Command::askWindow});
  }
  // The first call with a closed window only sets the timer. The waits then grow by half: 7000,
  // 10500, 15750, up to 120000.
  probeWait_ = std::clamp(probeWait_ + probeWait_ / 2, firstProbeWait, mostProbeWait);
  probeAt_ = now + probeWait_;
}

std::vector<std::string> Kcp::Flush(uint32_t now) {
  std::vector<std::string> datagrams;
  ProbeClosedWindow(now);
  for (const auto& signal : signals_) Write(signal, datagrams);
  signals_.clear();

  const uint32_t oldest = inFlight_.empty() ? nextToSend_ : inFlight_.front().segment.number;
  // Counts from the oldest unacknowledged number: with 5 as the oldest and a remote window of 4,
  // numbers 5 to 8 may be under way.
  for (; !unsent_.empty() && nextToSend_ - oldest < remoteWindow_; unsent_.pop_front()) {
    unsent_.front().number = nextToSend_++;
    inFlight_.push_back({std::move(unsent_.front())});
  }
  for (auto& sent : inFlight_) {
    if (sent.tries > 0 && Before(now, sent.segment.stamp + sent.patience)) continue;
    if (sent.tries == mostTries) {
      dead_ = true;
      break;
    }
    // The first sending takes the measured patience, and each repetition adds half: 300, 450, 675.
    // When the wait after the twentieth sending runs out, the connection counts as dead.
    sent.patience = sent.tries++ ? std::min(sent.patience + sent.patience / 2, mostPatience) : patience_;
    sent.segment.stamp = now;
    Write(sent.segment, datagrams);
  }
  return datagrams;
}

void Kcp::Write(const Segment& segment, std::vector<std::string>& datagrams) const {
  // Segments share a datagram while they fit. One alone fits, since Send cuts the data to
  // mostDataBytes.
  if (datagrams.empty() || datagrams.back().size() + headBytes + segment.data.size() > mostDatagramBytes)
    datagrams.emplace_back();
  std::string& datagram = datagrams.back();
  Put(datagram, conversation_, 4);
  Put(datagram, size_t(segment.command), 1);
  Put(datagram, segment.following, 1);
  Put(datagram, window - ordered_.size(), 2);
  Put(datagram, segment.stamp, 4);
  Put(datagram, segment.number, 4);
  Put(datagram, nextToReceive_, 4);
  Put(datagram, segment.data.size(), 4);
  datagram += segment.data;
}

}  // namespace VelGame
