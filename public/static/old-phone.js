// Tells the user of a web view older than Chromium 92 or Safari 15.4 to renew it; the app itself would leave a white page.
// Written in what such a web view understands.
if (![].at) {
  document.body.innerHTML = '<p style="margin: 35vh 24px; font: 17px/1.7 sans-serif; text-align: center">'
    + '系统或浏览器版本过低，无法运行本应用，请更新后再试。<br>安卓手机也可以只更新“Android System WebView”。</p>'
}
