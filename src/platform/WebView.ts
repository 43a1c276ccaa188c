export { openWebWindow, WebView, type WebViewEvent, type WebViewSource } from 'phone-views'
