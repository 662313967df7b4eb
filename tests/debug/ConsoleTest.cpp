/*
 * Drives the debug console over real loopback sockets. The fixture opens a listening socket, hands
 * it to the director's console and connects a client; tests send command lines with ask() and
 * compare the bytes that come back with the expected answer. receive() runs frames while it waits,
 * so the console gets its turns on the test's own thread. Answers end with the prompt "> ", which
 * is why most reads stop there; "<closed>" stands for the end of a connection.
 */
#include "engine/debug/Console.h"

#include <netinet/in.h>
#include <poll.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <map>
#include <utility>

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/foundation/base/log.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/EngineTest.h"

using namespace engine;
using namespace std::string_literals;

namespace {

class ConsoleTest : public EngineTest {
 protected:
  ConsoleTest() {
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    int listening = socket(AF_INET, SOCK_STREAM, 0);
    socklen_t size = sizeof address;
    bind(listening, reinterpret_cast<sockaddr*>(&address), size);  // any free port
    listen(listening, 5);
    // Port 0 let the system choose, so the real port has to be read back into `address`, which
    // connectClient() uses.
    getsockname(listening, reinterpret_cast<sockaddr*>(&address), &size);
    EXPECT_TRUE(console->listenOnFileDescriptor(listening));
    client = connectClient();
  }
  ~ConsoleTest() override { close(client); }

  int connectClient() {
    int descriptor = socket(AF_INET, SOCK_STREAM, 0);
    EXPECT_EQ(0, connect(descriptor, reinterpret_cast<sockaddr*>(&address), sizeof address));
    // Takes the greeting prompt off the socket; left there, it would pass for the answer to the
    // first command.
    EXPECT_EQ("> ", receive(descriptor, "> "));
    return descriptor;
  }
  // All bytes up to `end`, or what came within five seconds. The frames go on meanwhile.
  std::string receive(int descriptor, const std::string& end) {
    std::string text;
    // Each try runs one frame and polls for at most 10 ms, so 500 tries make up the five seconds.
    // Reading byte by byte leaves whatever follows `end` in the socket for the next call.
    for (int tries = 0; tries < 500 && !text.ends_with(end); ++tries) {
      frame();
      pollfd waiting{descriptor, POLLIN, 0};
      char byte;
      while (poll(&waiting, 1, 10) > 0 && !text.ends_with(end)) {
        // Zero is an orderly end and a negative result an error such as a reset; both become
        // "<closed>". Passing that as `end` therefore reads until the connection is gone.
        if (recv(descriptor, &byte, 1, 0) <= 0) return text + "<closed>";
        text += byte;
      }
    }
    return text;
  }
  std::string ask(const std::string& text, const std::string& end = "> ") {
    // Without MSG_NOSIGNAL, writing to a connection the console has closed would kill the test
    // program with SIGPIPE instead of failing this expectation.
    EXPECT_EQ(ssize_t(text.size()), ::send(client, text.data(), text.size(), MSG_NOSIGNAL));
    return receive(client, end);
  }

  sockaddr_in address{};
  Console* console = director->getConsole();
  int client;
};

}  // namespace

TEST_F(ConsoleTest, AnswersByteForByte) {
  // The suffix s keeps the zero byte, which is part of the answer, and the prompt behind it; a
  // plain C string would end there.
  const std::string unknown = "Unknown command. Type 'help' for options\n\0> "s;
  struct Case {
    std::string line, answer;
  };
  // The rows share one connection, so their order counts: "uploads" has no line end and is
  // answered at once, and the row after it ends that line. An empty "\n" is an unknown command,
  // but "\r\n" brings just a prompt, which later tests use to pass time.
  for (const Case& row : {
           Case{"nonsense\n", unknown},
           Case{"\n", unknown},
           Case{"\r\n", "> "},
           Case{"projection\r\n", "Current projection: 3d\n> "},
           Case{"projection 4d\n", "Unsupported argument: '4d'. Supported arguments: '2d' or '3d'\n> "},
           Case{"debugmsg\n", "Debug message is: off\n> "},
           Case{"fps  on\n", "FPS is: off\n> "},  // two blanks make another argument
           Case{"texture x\n", "Unsupported argument: 'x'. Supported arguments: 'flush' or nothing> "},
           Case{"touch tap 1 2 3\n", "touch: invalid arguments.\n> "},
           Case{"uploads", "upload: invalid args! Type 'help' for options\n\0> "s},
           Case{"\n", unknown},  // the rest of that line
           Case{"resolution 1 2\n", "resolution: invalid arguments.\n> "},
       })
    EXPECT_EQ(row.answer, ask(row.line)) << row.line;

  std::string help = ask("help\n");
  EXPECT_TRUE(help.starts_with("\nAvailable commands:\n\0\tconfig\t\t\tPrint the Configuration object\n"s)) << help;
  EXPECT_NE(std::string::npos, help.find("\tresolution\t\tChange"));
}

TEST_F(ConsoleTest, PrintsTheSceneGraph) {
  Node* child = Node::create();
  scene->addChild(child);
  child->addChild(Node::create());
  // This answer begins with a prompt, so waiting for "> " would stop before the graph. The first
  // read goes up to the node total, the second takes the number and the closing prompt.
  std::string answer = ask("scenegraph\n", "Total Nodes: ");
  answer += receive(client, "> ");
  EXPECT_TRUE(answer.starts_with("> \n " + scene->getDescription() + "\n")) << answer;
  EXPECT_NE(std::string::npos, answer.find("\n-- "));
}

TEST_F(ConsoleTest, WorksWhileTheDirectorStandsStill) {
  ask("director pause\n");
  EXPECT_TRUE(director->isPaused());
  // A paused director must still read the console, or nobody could send it this command.
  ask("director resume\n");
  EXPECT_FALSE(director->isPaused());
}

TEST_F(ConsoleTest, ForwardsTheLogToAllWhileThatIsOn) {
  int second = connectClient();
  // One connection turns forwarding on, yet the log line below arrives at both.
  ask("debugmsg on\n");
  engine::log("hello");
  EXPECT_EQ("hello\n", receive(client, "\n"));
  EXPECT_EQ("hello\n", receive(second, "\n"));
  close(second);
}

TEST_F(ConsoleTest, ALineMayComeInPiecesWhileOthersAreServed) {
  int second = connectClient();
  ::send(client, "ver", 3, 0);
  // ask() talks through `client`, so the swap sends the next command over the second connection
  // while "ver" waits unfinished on the first.
  std::swap(client, second);
  EXPECT_EQ("Debug message is: off\n> ", ask("debugmsg\n"));
  std::swap(client, second);
  // "ver" and "sion\n" join to "version"; its answer has text before the prompt, which sets the
  // two pieces apart from unknown commands only by their being joined per connection.
  EXPECT_NE(std::string::npos, ask("sion\n").find("\n> "));
  close(second);
  EXPECT_EQ("Debug message is: off\n> ", ask("debugmsg\n"));
  EXPECT_EQ("<closed>", ask("exit\n"));
}

TEST_F(ConsoleTest, NothingBehindExitIsRun) {
  // One prompt answers the first line; `exit` closes without another, and the line behind it is
  // dropped although it arrived in the same packet.
  EXPECT_EQ("> <closed>", ask("debugmsg on\nexit\ndirector pause\n", "<closed>"));
  frame();
  EXPECT_TRUE(console->isForwardingLog());
  EXPECT_FALSE(director->isPaused());
}

TEST_F(ConsoleTest, WhoSendsNothingMoreStillGetsTheAnswer) {
  ::send(client, "debugmsg\n", 9, 0);
  shutdown(client, SHUT_WR);  // as a shell pipe into a network tool does
  EXPECT_EQ("Debug message is: off\n> <closed>", receive(client, "<closed>"));
}

TEST_F(ConsoleTest, UploadsStayInTheWritableFolder) {
  auto* files = FileUtils::getInstance();
  const std::string path = files->getWritablePath() + "console-test.txt";
  // The newline ends the data: "aGVs" decodes to "hel", and "bG8" must not be added to the file.
  EXPECT_EQ("> ", ask("upload console-test.txt aGVs\nbG8"));
  EXPECT_EQ("hel", files->getStringFromFile(path));
  files->removeFile(path);
  ask("\n");  // "bG8" was a line of its own
  EXPECT_EQ("upload: invalid file name!\n\0> "s, ask("upload ../x aGVs").substr(0, 30));
  // The refused upload was sent without a line end; this ends it and takes the answer to the rest,
  // so that it cannot mix with the next one.
  ask("\n");
  EXPECT_EQ("can't create file!\n\0> "s, ask("upload .. aGVs").substr(0, 22));
}

TEST_F(ConsoleTest, AnUploadReplacesAFileWholeOrNotAtAll) {
  auto* files = FileUtils::getInstance();
  const std::string path = files->getWritablePath() + "whole.txt", outside = files->getWritablePath() + "../outside";
  std::ofstream(outside) << "old";
  std::filesystem::create_symlink(outside, path);
  EXPECT_EQ("> ", ask("upload whole.txt b2xk\n"));
  EXPECT_FALSE(std::filesystem::is_symlink(path)) << "a link is replaced, not followed";

  rlimit before;
  getrlimit(RLIMIT_FSIZE, &before);
  // Files may now grow to 4 bytes, so the six of "newnew" cannot be written whole. With SIGXFSZ
  // ignored the write fails with an error; otherwise the signal would end the program.
  const rlimit full = {4, before.rlim_max};
  const auto handler = std::signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &full);
  const std::string answer = ask("upload whole.txt bmV3bmV3\n");
  setrlimit(RLIMIT_FSIZE, &before);
  std::signal(SIGXFSZ, handler);
  EXPECT_EQ("can't write file!\n\0> "s, answer);
  EXPECT_EQ("old", files->getStringFromFile(path));

  const int second = connectClient();
  const std::string half = "upload whole.txt bmV3";
  ::send(second, half.data(), half.size(), 0);
  ask("\r\n");  // by now the server has that half
  // Lingering for zero seconds makes close() send a reset instead of an orderly end, so the half
  // upload counts as broken off and the old file stays.
  const linger reset = {1, 0};
  setsockopt(second, SOL_SOCKET, SO_LINGER, &reset, sizeof reset);
  close(second);
  for (int i = 0; i < 2; ++i) ask("\r\n");
  EXPECT_EQ("old", files->getStringFromFile(path));

  ::send(client, half.data(), half.size(), 0);
  shutdown(client, SHUT_WR);
  receive(client, "<closed>");
  EXPECT_EQ("new", files->getStringFromFile(path)) << "an orderly end of the connection ends the data";
  files->removeFile(path);
}

TEST_F(ConsoleTest, WhatAWebPageSendsIsNotRun) {
  for (const std::string& start : {"POST / HTTP/1.1"s, "GET /" + std::string(600, 'a'), "host: localhost"s}) {
    EXPECT_EQ("<closed>", ask(start + "\r\n\r\ndirector pause\nupload page.txt aGVs\n"));
    // One more frame gives a command that was wrongly kept the chance to run before the checks.
    frame();
    EXPECT_FALSE(director->isPaused());
    EXPECT_FALSE(FileUtils::getInstance()->isFileExist(FileUtils::getInstance()->getWritablePath() + "page.txt"));
    // The new connection is made first; exchange() then returns the old descriptor to be closed.
    close(std::exchange(client, connectClient()));
  }
}

TEST_F(ConsoleTest, AFloodOfLinesIsSpreadOverFramesAndNoneIsLost) {
  std::map<unsigned, int> linesByFrame;
  // The command sends nothing, so each line is answered by a bare prompt. At 64 lines a frame at
  // most, 1000 lines need 16 frames or more.
  console->addCommand({"x", "", [&](int, const std::string&) { ++linesByFrame[director->getTotalFrames()]; }});
  std::string flood, prompts;
  for (int i = 0; i < 1000; ++i) {
    flood += "x\n";
    prompts += "> ";
  }
  ::send(client, flood.data(), flood.size(), 0);
  shutdown(client, SHUT_WR);
  EXPECT_EQ(prompts + "<closed>", receive(client, "<closed>"));
  for (const auto& [frame, lines] : linesByFrame) EXPECT_LE(lines, 64);
}

TEST_F(ConsoleTest, ASwipeIsAStraightLine) {
  std::string way;
  auto* listener = EventListenerTouchOneByOne::create();
  auto note = [&](Touch* touch, Event*) {
    // Tenths of y are noted because y moves in halves: from 0,0 to 4,2 the five points have y 0,
    // 0.5, 1, 1.5 and 2, written as 0, 5, 10, 15 and 20.
    way += std::to_string(int(touch->getLocationInView().x)) + "," +
           std::to_string(int(touch->getLocationInView().y * 10)) + " ";
    // True claims the touch in onTouchBegan; otherwise the moves and the end would not reach this
    // listener.
    return true;
  };
  listener->onTouchBegan = note;
  listener->onTouchMoved = listener->onTouchEnded = note;
  director->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
  ask("touch swipe 0 0 4 2\n");
  EXPECT_EQ("0,0 1,5 2,10 3,15 4,20 ", way);
}

TEST_F(ConsoleTest, CommandsOfTheGameReplaceOthersAndRunOnTheMainThread) {
  auto thread = std::this_thread::get_id();
  console->addCommand({"version", "", [&](int from, const std::string& arguments) {
                         EXPECT_TRUE(thread == std::this_thread::get_id());
                         console->send(from, "[" + arguments + "]");
                       }});
  // The arguments arrive as one string without the command's name, and the console adds the prompt
  // itself.
  EXPECT_EQ("[a b]> ", ask("version a b\n"));
}

TEST_F(ConsoleTest, ListensOnceAtATimeAndOnlyForThisMachine) {
  // Refused because the fixture's socket is still being listened on; after stop() the same call
  // succeeds.
  EXPECT_FALSE(console->listenOnTCP(0));
  console->stop();
  EXPECT_EQ("<closed>", receive(client, "> "));
  // Ports end at 65535.
  EXPECT_FALSE(console->listenOnTCP(70000));
  ASSERT_TRUE(console->listenOnTCP(0));
  console->stop();
  EXPECT_FALSE(console->listenOnFileDescriptor(client)) << "no listening socket";
}
