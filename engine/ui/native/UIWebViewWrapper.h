// One native web view above the picture, with four callbacks: a filter, two notices about loading, and one for the
// addresses by which a page calls the game. No widget and no script uses it, and on this device every load that the
// filter lets through fails (kit/webview.h).
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/foundation/base/Ref.h"
#include "kit/webview.h"

namespace engine::ui {

class UIWebViewWrapper : public Ref, private kit::WebView::Delegate {
 public:
  static UIWebViewWrapper* webViewWrapper();

  // ---- Callbacks: each gets the URL, and may release the wrapper ----
  std::function<bool(const std::string&)> shouldStartLoading;
  std::function<void(const std::string&)> didFinishLoading, didFailLoading;
  std::function<void(const std::string&)> onJsCallback;  // for URLs of the scheme, which never load
  void setJavascriptInterfaceScheme(const std::string& scheme) { jsScheme = scheme; }
  const std::string& getJavascriptInterfaceScheme() const { return jsScheme; }

  // ---- These make the web view ----
  void setupWebView();
  void setFrame(float x, float y, float width, float height);  // in the screen's points
  void loadUrl(const std::string& url);
  void loadFile(const std::string& path);  // as it is: no search path counts
  void evaluateJS(const std::string& script);

  // ---- These do nothing before it is there ----
  kit::WebView* getWebView() const { return webView.get(); }
  void setVisible(bool visible);
  void loadData(const std::string& data, const std::string& type, const std::string& encoding,
                const std::string& baseURL);
  void loadHTMLString(const std::string& html, const std::string& baseURL);
  void stopLoading();
  void reload();
  bool canGoBack() const { return webView && webView->canGo(-1); }
  bool canGoForward() const { return webView && webView->canGo(1); }
  void goBack();
  void goForward();
  void setScalesPageToFit(bool scales);

 private:
  bool shouldStartLoad(const std::string& url) override;
  void didFinishLoad(const std::string& url) override { tell(didFinishLoading, url); }
  void didFailLoad(const std::string& url) override { tell(didFailLoading, url); }
  void tell(std::function<void(const std::string&)> callback, const std::string& url);
  kit::WebView& madeWebView();

  std::unique_ptr<kit::WebView> webView;
  std::string jsScheme;
};

}  // namespace engine::ui
