// Other programs, by the shell's commands.
#pragma once
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdio>
#include <string>

struct Output {
  std::string text;  // without the last line break
  int status;
};
inline Output OutputOf(const std::string& command) {
  Output said;
  std::FILE* pipe = popen(command.c_str(), "r");
  for (int letter; (letter = std::fgetc(pipe)) != EOF;) said.text += static_cast<char>(letter);
  const int status = pclose(pipe);
  said.status = WIFEXITED(status) ? WEXITSTATUS(status) : -1;
  while (said.text.ends_with('\n')) said.text.pop_back();
  return said;
}

// Of one that has to succeed.
inline std::string Shell(const std::string& command) {
  const Output said = OutputOf(command);
  EXPECT_EQ(said.status, 0) << command;
  return said.text;
}
