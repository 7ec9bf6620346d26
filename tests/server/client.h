// A plain client of the game server: sends messages and waits for frames on a blocking socket.
#pragma once

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

#include "server/game_server.h"

class Client {
 public:
  explicit Client(const server::GameServer& server) : Client(server.Port()) {}
  explicit Client(int port) : socket_(socket(AF_INET, SOCK_STREAM, 0)) {
    const timeval limit{5, 0};
    setsockopt(socket_, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(uint16_t(port));
    EXPECT_EQ(0, connect(socket_, reinterpret_cast<sockaddr*>(&address), sizeof address));
  }
  ~Client() { close(socket_); }
  Client(const Client&) = delete;

  void Send(const google::protobuf::Message& message) { SendBytes(server::Frame(message)); }
  void SendBytes(const std::string& bytes) {
    EXPECT_EQ(ssize_t(bytes.size()), send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL));
  }

  // Up to `count` bytes; fewer when the connection ended.
  std::string Read(size_t count) {
    std::string bytes(count, '\0');
    const ssize_t got = recv(socket_, bytes.data(), count, MSG_WAITALL);
    bytes.resize(got > 0 ? size_t(got) : 0);
    return bytes;
  }

  // Waits for the next frame, which must hold a message of this kind.
  template <class Message>
  Message Receive() {
    Message message;
    const std::string head = Read(6);
    if (head.size() < 6) {
      ADD_FAILURE() << "no " << message.GetTypeName() << " came";
      return message;
    }
    EXPECT_EQ(message.GetDescriptor()->index(), uint8_t(head[4]) | uint8_t(head[5]) << 8);
    const size_t length = uint8_t(head[0]) | uint8_t(head[1]) << 8 | uint8_t(head[2]) << 16;
    EXPECT_TRUE(message.ParseFromString(length > 2 ? Read(length - 2) : ""));
    return message;
  }
  template <class Reply>
  Reply Ask(const google::protobuf::Message& request) {
    Send(request);
    return Receive<Reply>();
  }

  // Waits until all one-way messages sent so far have been handled.
  void Settle() { Ask<Msg::TestRequestResponse>(Msg::TestRequest()); }

 private:
  int socket_;
};
