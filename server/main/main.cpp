// The local game server as a program. It runs until it is interrupted.
#include <csignal>
#include <cstdlib>
#include <exception>
#include <iostream>
#include <string>

#include "server/game_server.h"

static int Usage() {
  std::cerr << "usage: game_server [--port N] [--data FILE] [--tables FOLDER] [--speed X]\n"
               "  --port    port to listen on; 0, the default: any free one\n"
               "  --data    file that keeps the player's account; without it nothing is kept\n"
               "  --tables  folder of the built configuration tables\n"
               "  --speed   how fast the server's time runs; 1 is real time\n";
  return 2;
}

int main(int count, char** arguments) {
  server::GameServer::Options options;
  options.listsReceived = false;
  try {
    for (int i = 1; i < count; i += 2) {
      const std::string name = arguments[i];
      // Options come in pairs, so a last name without a value, such as a lone --port, prints the
      // usage.
      if (i + 1 == count) return Usage();
      const std::string value = arguments[i + 1];
      if (name == "--port") {
        // std::stoi throws invalid_argument or out_of_range, both of them logic errors, which
        // leads to the usage below.
        options.port = std::stoi(value);
        if (options.port < 0 || options.port > 65535) return Usage();
      } else if (name == "--data") {
        options.data = value;
      } else if (name == "--tables") {
        options.tables = value;
      } else if (name == "--speed") {
        options.clock = server::FastClock(std::stod(value));
      } else {
        return Usage();
      }
    }
  } catch (const std::logic_error&) {  // no number
    return Usage();
  }

  // The signals are awaited here, so the server's thread must not receive them.
  sigset_t ends;
  sigemptyset(&ends);
  for (int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&ends, signal);
  // New threads inherit this mask, so it must be set before the server is made.
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);
  try {
    server::GameServer server(std::move(options));
    // The server is asked for its ports, since with --port 0 the number isn't known beforehand.
    // std::endl flushes, so a program that reads through a pipe sees them at once.
    std::cout << "listening on 127.0.0.1:" << server.Port() << "\ngrants on " << server.GrantPort()
              << std::endl;
    int received;
    // Waits for one of the blocked signals. The server is then destroyed at the end of the block,
    // and the program returns 0.
    sigwait(&ends, &received);
  } catch (const std::exception& error) {
    std::cerr << "game server: " << error.what() << "\n";
    return 1;
  }
}
