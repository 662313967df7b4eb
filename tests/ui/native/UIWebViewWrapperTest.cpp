/*
 * Checks which callback a web view wrapper calls for an address, and when. The callbacks note what
 * they hear, and outcome() runs a frame before reading the notes, since the answers arrive with a
 * frame.
 */
#include "engine/ui/native/UIWebViewWrapper.h"

#include "tests/ui/ScreenTest.h"

using namespace engine;

namespace {

class UIWebViewWrapperTest : public ScreenTest {
 protected:
  UIWebViewWrapperTest() {
    web->setJavascriptInterfaceScheme("game");
    web->onJsCallback = [this](const std::string& url) { note("called " + url); };
    web->didFinishLoading = [this](const std::string& url) { note("loaded " + url); };
    web->didFailLoading = [this](const std::string& url) { note("failed " + url); };
  }
  std::string outcome() {
    frame();
    return takeEvents();
  }

  RefPtr<ui::UIWebViewWrapper> web = ui::UIWebViewWrapper::webViewWrapper();
};

// "game:" goes to the script callback without asking the filter. "games:" is a different scheme
// despite the common beginning; the filter lets it pass and the load fails, while the refused
// address reports nothing.
TEST_F(UIWebViewWrapperTest, TheSchemeComesFirstThenTheFilter) {
  web->shouldStartLoading = [](const std::string& url) { return url.starts_with("games:"); };
  const std::pair<const char*, const char*> cases[] = {
      {"game:score/3", "called game:score/3"}, {"games:list", "failed games:list"}, {"http://example.org", ""}};
  for (const auto& [url, events] : cases) {
    web->loadUrl(url);
    EXPECT_EQ(events, outcome());
  }
}

TEST_F(UIWebViewWrapperTest, ATextLoadsOnlyOnceThereIsAView) {
  web->loadHTMLString("<p>", "");
  EXPECT_EQ("", outcome());
  web->setFrame(0, 0, 100, 100);
  web->loadHTMLString("<p>", "");
  // The failure shows that a load was attempted, unlike before the frame was set.
  EXPECT_EQ("failed about:blank", outcome());
  web->loadFile("/help/first page.html");
  web->stopLoading();
  EXPECT_EQ("", outcome());
  // Stopping cancels the load silently but keeps the address, which reload then uses as a file URL
  // with the space escaped.
  web->reload();
  EXPECT_EQ("failed file:///help/first%20page.html", outcome());
}

TEST_F(UIWebViewWrapperTest, ItsFilterMayReleaseIt) {
  web->shouldStartLoading = [this](const std::string&) {
    // This drops the fixture's reference while the wrapper is still calling the filter. The
    // wrapper must survive the call and, despite the true, report nothing.
    web = nullptr;
    return true;
  };
  frame();
  web->loadUrl("http://example.org");
  EXPECT_EQ("", outcome());
}

}  // namespace
