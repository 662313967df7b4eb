/*
 * Downloads single files and batches from a local server and checks what is reported and what is
 * left on disk. The callbacks append to outcomes under the id of the item, so a second report
 * would show as "donedone" rather than pass unseen. A batch reports its own end under the id
 * "batch", which runBatch() waits for and removes, leaving just the units. Data goes to a file
 * with ".temp" added to its name and gets its final name when the transfer has succeeded, which is
 * why tests place files or links under that name beforehand.
 */
#include "engine/network/update/Downloader.h"

#include <filesystem>

#include "engine/network/update/storage.h"
#include "tests/network/NetworkTest.h"

using namespace engine::extension;
using support::Peer;
using support::Request;

namespace {

class NetworkDownloader : public NetworkTest {
 protected:
  NetworkDownloader() {
    downloader->setErrorCallback([this](const Downloader::Error& error) {
      // The text holds the downloader's own code, then curl's code, which is 0 where curl did not
      // fail.
      outcomes[error.customId] += "error " + std::to_string(int(error.code)) + "/" + std::to_string(error.curleCode);
      message = error.message;
    });
    downloader->setProgressCallback([this](double total, double bytes, auto&, auto& id) {
      progress[id] = {total, bytes};
    });
    // The file must have its final name by the time success is told. An empty path is accepted
    // because the end of a batch has no file of its own.
    downloader->setSuccessCallback([this](auto&, const std::string& path, const std::string& id) {
      outcomes[id] += path.empty() || sizeOfFile(path) >= 0 ? "done" : "told too early";
    });
  }
  void add(const std::string& name, bool resume = false, const std::string& md5 = "") {
    units[name] = {server.url("/" + name), folder + name, name, resume, md5};
  }
  void runBatch() {
    downloader->batchDownloadAsync(units, "batch");
    // erase() returns 1 once the batch has ended, so this waits for the entry and takes it out in
    // one step.
    ASSERT_TRUE(until([&] { return outcomes.erase("batch"); }));
  }

  std::shared_ptr<Downloader> downloader = std::make_shared<Downloader>();
  Downloader::DownloadUnits units;
  std::map<std::string, std::string> outcomes;
  std::map<std::string, std::pair<double, double>> progress;
  std::string message;
};

// Each name meets another fate: curl's 18 is a transfer that ended early, 22 an HTTP status that
// counts as failure, 23 a failed write. For "taken" the transfer itself succeeds, but a folder
// with content stands where the file should go, so curl's code is 0.
TEST_F(NetworkDownloader, ASingleFileIsWholeOrNotThere) {
  server.serve("/file", "content");
  server.redirect("/moved", "/file");
  server.cut("/cut", "content", 3);
  server.on("/stale", [](Peer& peer, auto&) { peer.answer(300, "choose"); });
  server.serve("/full", "content");
  // Writing to /dev/full fails as on a full disk, and the link leads the temporary file there.
  std::filesystem::create_symlink("/dev/full", folder + "full.temp");
  server.serve("/taken", "content");
  write("taken/by", "a folder");
  for (const std::string name : {"moved", "cut", "stale", "none", "full", "taken"})
    downloader->downloadAsync(server.url("/" + name), folder + name, name);
  ASSERT_TRUE(untilWorkersEnd());
  EXPECT_EQ((Files{{"moved", "done"},
                   {"cut", "error 6/18"},
                   {"stale", "error 6/22"},
                   {"none", "error 6/22"},
                   {"full", "error 6/23"},
                   {"taken", "error 0/0"}}),
            outcomes);
  // No ".temp" file remains, unlike after a failed batch unit.
  EXPECT_EQ((Files{{"moved", "content"}, {"taken/by", "a folder"}}), filesIn());
  // Both numbers are the 7 bytes of "content"; the page of the redirect is not counted.
  EXPECT_EQ(std::pair(7.0, 7.0), progress["moved"]);
}

// Nothing is waited for here: the error callback runs inside downloadAsync(). The message is read
// right after the call because the next error overwrites it.
TEST_F(NetworkDownloader, AFileThatCannotBeCreatedIsReportedAtOnce) {
  downloader->downloadAsync("url", "name", "bare");
  EXPECT_EQ("Invalid url or filename not exist error: url", message);
  downloader->downloadAsync("url", "./name", "relative");
  downloader->downloadAsync("url", folder + "no/name", "lost");
  EXPECT_EQ("Can not create file " + folder + "no/name.temp: errno 2", message);
  EXPECT_EQ((Files{{"bare", "error 7/0"}, {"relative", "error 0/0"}, {"lost", "error 0/0"}}), outcomes);
}

TEST_F(NetworkDownloader, EachUnitOfABatchIsJudgedByItsTransfer) {
  Files expected, files;
  for (int i = 0; i < 45; ++i) {
    const std::string name = std::to_string(i);
    server.serve("/" + name, files[name] = std::string(i, 'x'));  // the first is empty
    // Odd units carry their real digest. Even ones carry text that is no digest and must not be
    // held against the file.
    add(name, false, i % 2 ? md5Of(files[name]) : "a label");
    expected[name] = "done";
  }
  // Chunked answers have no Content-Length, so their end has to be recognised by the closing empty
  // chunk. The chunks "ab" and "c" make "abc".
  server.on("/chunked", [](Peer& peer, auto&) {
    peer.write(
        "HTTP/1.1 200 OK\r\nConnection: close\r\nTransfer-Encoding: chunked\r\n\r\n2\r\nab\r\n1\r\nc\r\n0\r\n\r\n");
  });
  server.redirect("/moved", "/cut");
  // The 12 bytes that arrive, "longer than ", are as many as the redirect's page "it has moved"
  // has. Measured against the redirect's length instead of the final answer's, the cut file would
  // pass as whole.
  server.cut("/cut", "longer than the redirect's page", 12);
  server.serve("/forged", "other bytes");
  server.serve("/full", "content");
  std::filesystem::create_symlink("/dev/full", folder + "full.temp");
  for (const char* name : {"chunked", "moved", "none", "full"}) add(name);
  add("forged", false, md5Of("the bytes"));
  runBatch();
  expected.insert({{"chunked", "done"}, {"moved", "error 1/0"}, {"none", "error 1/0"}, {"forged", "error 1/0"}});
  expected["full"] = "error 1/0";
  // Failed transfers of a batch keep their ".temp" file, even an empty one. The forged file leaves
  // nothing, since resuming from wrong bytes could not mend it.
  files.insert({{"chunked", "abc"}, {"moved.temp", "longer than "}, {"none.temp", ""}});
  EXPECT_EQ(expected, outcomes);
  EXPECT_EQ(files, filesIn());
  EXPECT_FALSE(std::filesystem::is_symlink(folder + "full.temp"));  // or what did not fit would fill the disk
}

TEST_F(NetworkDownloader, ResumingAsksOnlyForTheRestAndStartsAnewWhereThatFails) {
  // The server's file has 10 bytes. "half" has 4 of them, "whole" has all, and "more" has 13,
  // which is past the end, so its beginning can't be continued.
  for (const auto& [name, begun] : Files{{"half", "0123"}, {"whole", "0123456789"}, {"more", "0123456789abc"}}) {
    write(name + ".temp", begun);
    server.serve("/" + name, "0123456789");
    add(name, true, md5Of("0123456789"));
  }
  write("fickle.temp", "xx");
  server.on("/fickle", [](Peer& peer, const Request& request) {  // passes the probe, and then knows no ranges
    const bool probe = request.header("Range") == "bytes=0-0";
    peer.answer(probe ? 206 : 200, probe ? "0" : "0123456789");
  });
  // The real request is answered with 200 and the full content. Appending that to the beginning
  // would give "xx0123456789", so the old bytes have to go.
  add("fickle", true);
  write("unasked.temp", "xx");
  server.serve("/unasked", "0123456789");
  // Without the resume flag a leftover beginning is dropped even though the server could continue
  // it.
  add("unasked", false);
  runBatch();
  for (const auto& [name, unit] : units) EXPECT_EQ("done 0123456789", outcomes[name] + " " + read(name)) << name;
  EXPECT_EQ("bytes=4-", server.requests("/half").back().header("Range"));
  // The last request still has its range, so the complete beginning was kept and not fetched
  // again.
  EXPECT_EQ("bytes=10-", server.requests("/whole").back().header("Range"));
  // Progress includes the 4 bytes that were there before, so it reaches the full size.
  EXPECT_EQ(std::pair(10.0, 10.0), progress["half"]);
}

TEST_F(NetworkDownloader, WithoutRangesOnTheServerEveryFileStartsAnew) {
  write("file.temp", "xx");
  server.on("/file", [](Peer& peer, auto&) { peer.answer(200, "ab"); });
  add("file", true);
  downloader->batchDownloadSync(units, "batch");
  EXPECT_EQ((Files{{"file", "ab"}}), filesIn());
  // The files are written when the synchronous call returns, but the callbacks wait for the next
  // frame.
  EXPECT_TRUE(outcomes.empty());
  frame();
  EXPECT_EQ((Files{{"file", "done"}, {"batch", "done"}}), outcomes);
}

TEST_F(NetworkDownloader, OnceItHasEndedNothingIsWrittenOrReported) {
  // The server's handler shares ownership of the flag, so it can go on reading it whatever becomes
  // of this function's locals.
  auto ended = std::make_shared<std::atomic<bool>>();
  server.on("/slow", [ended](Peer& peer, auto&) {
    peer.write("HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nab");
    if (untilWithoutFrames([&] { return ended->load(); })) peer.write("cd");
  });
  downloader->downloadAsync(server.url("/slow"), folder + "slow", "slow");
  // Waits without running frames, so no progress is delivered before the downloader is gone. The
  // server sends "cd" after that, and the file must stay at "ab".
  ASSERT_TRUE(untilWithoutFrames([&] { return read("slow.temp") == "ab"; }));
  downloader = nullptr;
  *ended = true;
  ASSERT_TRUE(untilWorkersEnd());
  EXPECT_EQ((Files{{"slow.temp", "ab"}}), filesIn());
  EXPECT_TRUE(outcomes.empty() && progress.empty());
}

}  // namespace
