/*
 * Passes calls on to one web view, which is made when first needed, and passes the view's
 * questions and notices back to the game's callbacks. Setting a frame, loading an address or
 * running a script makes the view; the other controls are dropped without one. Before a load the
 * view asks shouldStartLoad, which takes out the page's calls to the game and leaves the rest to
 * the filter.
 */
#include "engine/ui/native/UIWebViewWrapper.h"

#include <filesystem>

#include "engine/foundation/base/make.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/platform/EAGLView.h"

namespace engine::ui {

namespace {

std::string fileURL(const std::string& path) {
  std::error_code error;
  std::string url = "file://";
  for (const unsigned char byte : std::filesystem::absolute(path, error).string()) {
    const bool plain = byte < 128 && (std::isalnum(byte) || std::string_view("/-._~").find(char(byte)) != url.npos);
    url += plain ? std::string(1, char(byte)) : StringUtils::format("%%%02X", byte);
  }
  return url;
}

}  // namespace

UIWebViewWrapper* UIWebViewWrapper::webViewWrapper() { return autoreleased(new UIWebViewWrapper); }

// ---- These make the web view ----

void UIWebViewWrapper::setupWebView() {
  // The base is private, so the conversion has to happen here; make_unique could not do it.
  kit::WebView::Delegate& delegate = *this;
  if (!webView) webView = std::make_unique<kit::WebView>(delegate);
  // Calling again is harmless: the view is kept, and added only if it has no parent yet.
  if (EAGLView* surface = EAGLView::current(); surface && !webView->superview()) surface->addSubview(webView.get());
}

kit::WebView& UIWebViewWrapper::madeWebView() {
  if (!webView) setupWebView();
  return *webView;
}

void UIWebViewWrapper::setFrame(float x, float y, float width, float height) {
  madeWebView().setFrame({x, y, width, height});
}

void UIWebViewWrapper::loadUrl(const std::string& url) { madeWebView().load({url}); }
void UIWebViewWrapper::loadFile(const std::string& path) { loadUrl(fileURL(path)); }
void UIWebViewWrapper::evaluateJS(const std::string& script) { madeWebView().evaluate(script); }

// ---- These do nothing before it is there ----

void UIWebViewWrapper::setVisible(bool visible) {
  if (webView) webView->setHidden(!visible);
}

void UIWebViewWrapper::loadData(const std::string& data, const std::string& type, const std::string& encoding,
                                const std::string& baseURL) {
  // Unlike loadUrl this makes no view, so setupWebView or another call that does has to come
  // before it.
  if (webView) webView->load({baseURL, data, type, encoding});
}

void UIWebViewWrapper::loadHTMLString(const std::string& html, const std::string& baseURL) {
  loadData(html, "text/html", "utf-8", baseURL);
}

void UIWebViewWrapper::stopLoading() {
  if (webView) webView->stopLoading();
}

void UIWebViewWrapper::reload() {
  if (webView) webView->reload();
}

void UIWebViewWrapper::goBack() {
  if (webView) webView->go(-1);
}

void UIWebViewWrapper::goForward() {
  if (webView) webView->go(1);
}

void UIWebViewWrapper::setScalesPageToFit(bool scales) {
  if (webView) webView->scalesPageToFit = scales;
}

// ---- What the web view asks and tells ----

bool UIWebViewWrapper::shouldStartLoad(const std::string& url) {
  // The colon is part of the test: with the scheme "game", "game:go" is a call but "gamer:go" is
  // not. An empty scheme turns this off.
  if (!jsScheme.empty() && url.starts_with(jsScheme + ":")) {
    tell(onJsCallback, url);
    return false;
  }
  const RefPtr<Ref> self = this;
  // A copy, because the filter may replace itself or release the wrapper while it runs.
  const auto filter = shouldStartLoading;
  return !filter || filter(url);
}

// The callback comes by value for the same reason: it outlives a change to the member it was
// copied from.
void UIWebViewWrapper::tell(std::function<void(const std::string&)> callback, const std::string& url) {
  const RefPtr<Ref> self = this;
  if (callback) callback(url);
}

}  // namespace engine::ui
