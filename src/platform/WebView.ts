// Not through the package's index, which is part of the first screen's script.
export { openWebWindow, WebView, type WebViewEvent, type WebViewSource } from 'phone-views/WebView'
