// A small web server on this machine.
#pragma once
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <mutex>
#include <string>
#include <thread>

// Answers each connection with the request's body, or with what the test wants.
class EchoServer {
 public:
  // Port 0 lets the system pick a free port, and getsockname reads back which one it was.
  // Listening starts before the thread does, so a client can connect as soon as the constructor
  // returns.
  EchoServer() : socket_(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{
        .sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof address;
    EXPECT_EQ(bind(socket_, reinterpret_cast<sockaddr*>(&address), size), 0);
    getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
    listen(socket_, 8);
    port_ = ntohs(address.sin_port);
    thread_ = std::thread([this] { Serve(); });
  }
  // The shutdown wakes the waiting accept, which then fails and ends Serve. Closing comes after
  // the join, while no thread uses the socket any more.
  ~EchoServer() {
    shutdown(socket_, SHUT_RDWR);
    thread_.join();
    close(socket_);
  }
  // The last request as it came, once its answer has arrived.
  std::string Heard() {
    std::lock_guard guard(lock_);
    return heard_;
  }
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(port_) + "/"; }

 private:
  void Serve() {
    for (int guest; (guest = accept(socket_, nullptr, nullptr)) >= 0; close(guest)) {
      std::string request;
      size_t head = 0, length = 0;
      // A request may come in pieces. head stays 0 until the blank line is found; with a head of
      // 100 bytes and a Content-Length of 5, reading goes on up to 105. Without that header it
      // ends with the head.
      for (char part[4096]; !head || request.size() < head + length;) {
        const ssize_t got = recv(guest, part, sizeof part, 0);
        if (got <= 0) break;
        request.append(part, got);
        if (head || request.find("\r\n\r\n") == request.npos) continue;
        head = request.find("\r\n\r\n") + 4;
        if (const size_t at = request.find("Content-Length: "); at != request.npos)
          length = std::stoul(request.substr(at + 16));
      }
      {
        // Stored before the reply is sent, so whoever has the answer finds its request in Heard().
        std::lock_guard guard(lock_);
        heard_ = request;
      }
      const bool missing = request.find("/missing") != request.npos;
      const std::string body = request.substr(head);
      const std::string reply =
          std::string(missing ? "HTTP/1.1 404 No" : "HTTP/1.1 200 OK") +
          "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
          body;
      // A client that has already hung up would otherwise raise SIGPIPE and end the whole test
      // process.
      send(guest, reply.data(), reply.size(), MSG_NOSIGNAL);
    }
  }

  int socket_, port_ = 0;
  std::mutex lock_;
  std::string heard_;
  std::thread thread_;
};
