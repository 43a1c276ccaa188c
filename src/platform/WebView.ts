export { WebView, type WebViewEvent, type WebViewSource } from 'phone-views'
