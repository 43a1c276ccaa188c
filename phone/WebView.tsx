import { useEffect, useId, useRef } from 'react'

/** A page, given by its address or as HTML text. The `body` of a POST has the fields of a form, encoded like a query. */
export type WebViewSource = { uri: string; method?: 'GET' | 'POST'; body?: string } | { html: string }

/**
 * `url` is the page's address, if it belongs to the application's own site. The browser does not reveal any other, so
 * it is empty then. It is always empty if the first page in the frame was from our own site. Only when the frame begins
 * to load its `source`, `url` is that address in any case.
 */
export type WebViewEvent = { url: string }

type Props = {
  source: WebViewSource
  /** The name of the frame, for screen readers. */
  title: string
  /** The page may ask for the phone's position. */
  asksPosition?: boolean
  /**
   * Called when a page begins to load. If the page itself opens another one, this is called only when that one has
   * loaded, just before `onLoadEnd`.
   */
  onLoadStart?: (event: WebViewEvent) => void
  onLoadEnd?: (event: WebViewEvent) => void
  /** Called if the address is not an http or https address. If a page fails to load, `onLoadEnd` is called as usual. */
  onError?: () => void
}

/**
 * "allow-top-navigation" is missing on purpose: with it, the page could replace the whole application by another page.
 */
const SANDBOX = 'allow-scripts allow-forms allow-popups'
/** For pages of other sites. In a window that such a page opens, a bank needs all that it has in any window. */
const FOREIGN_SANDBOX = `${SANDBOX} allow-same-origin allow-popups-to-escape-sandbox`

function webAddress(text: string): URL | undefined {
  const address = URL.canParse(text) ? new URL(text) : undefined
  return address?.protocol === 'http:' || address?.protocol === 'https:' ? address : undefined
}

/**
 * Puts an HTML text into a `data:` address. The browser treats such a page as a foreign site, so it cannot read our
 * storage.
 */
const dataAddress = (html: string) =>
  `data:text/html;charset=utf-8,${encodeURIComponent(new TextDecoder().decode(new TextEncoder().encode(html)))}`

function postForm(action: string, body: string, target: string, { document }: Window = window) {
  const form = Object.assign(document.createElement('form'), { method: 'POST', action, target, hidden: true })
  for (const [name, value] of new URLSearchParams(body)) {
    form.append(Object.assign(document.createElement('input'), { type: 'hidden', name, value }))
  }
  document.body.append(form)
  // Not `form.submit()`, because a field named "submit" or "remove" would hide the form's function of that name.
  HTMLFormElement.prototype.submit.call(form)
  Element.prototype.remove.call(form)
}

function addressIn(view: Window | null | undefined): string {
  try {
    return view?.location.href ?? ''
  } catch {
    return ''
  }
}

function Frame({ source, title, asksPosition, ...handlers }: Props) {
  const name = useId()
  const latest = useRef(handlers)
  latest.current = handlers
  const isAnnounced = useRef(false)

  const isText = 'html' in source
  const address = isText ? undefined : webAddress(source.uri)
  const url = address?.href ?? ''
  const isRefused = !isText && !address
  const body = !isText && source.method === 'POST' ? (source.body ?? '') : undefined

  useEffect(() => {
    if (isRefused) return latest.current.onError?.()
    isAnnounced.current = true
    latest.current.onLoadStart?.({ url })
    if (body !== undefined) postForm(url, body, name)
  }, [isRefused, url, body, name])

  function onLoad(frame: HTMLIFrameElement) {
    const event = { url: addressIn(frame.contentWindow) }
    if (event.url === 'about:blank') return
    if (!isAnnounced.current) latest.current.onLoadStart?.(event)
    isAnnounced.current = false
    latest.current.onLoadEnd?.(event)
  }

  if (isRefused) return null
  return (
    <iframe
      name={name}
      title={title}
      src={isText ? dataAddress(source.html) : body === undefined ? url : undefined}
      // A foreign page that our own server delivers must not get the rights of our site. Neither may the pages to which
      // it leads.
      sandbox={address?.origin === location.origin ? SANDBOX : FOREIGN_SANDBOX}
      // With "*", because a frame that is loaded by a POST has no `src` for which the browser could allow it.
      allow={asksPosition ? 'geolocation *' : undefined}
      onLoad={event => onLoad(event.currentTarget)}
      style={{ flex: 1, width: '100%', minHeight: 0, border: 0, background: 'white' }}
    />
  )
}

/**
 * Shows a foreign page in the available space. With the key, each source gets a new frame, so the old page stops loading.
 */
export const WebView = (props: Props) => <Frame key={JSON.stringify(props.source)} {...props} />

/**
 * Shows an HTML text in a frame that fills a window. As the window's own page it would have the rights of our site. Its
 * forms and links open in the whole window.
 */
function frameText(html: string, { document }: Window): HTMLIFrameElement {
  const frame = document.createElement('iframe')
  frame.sandbox = `${FOREIGN_SANDBOX} allow-top-navigation`
  frame.src = dataAddress(html.replace(/^(\s*<!doctype[^>]*>)?/i, '$1<base target="_top">'))
  frame.style.cssText = 'position: fixed; inset: 0; width: 100%; height: 100%; border: 0'
  document.body.append(frame)
  return frame
}

const LOOK_EVERY = 250

/**
 * Shows a page in a new window, because some pages do not allow to be shown in a frame. `onLoadEnd` is called for each
 * page of our own site that the window reaches. Returns a function that stops watching and closes the window if it can,
 * or `undefined` if no window has opened.
 */
export function openWebWindow(source: WebViewSource, onLoadEnd: (event: WebViewEvent) => void) {
  if ('uri' in source && !webAddress(source.uri)) return undefined
  const view = window.open()
  if (!view) return undefined
  // Without this, the foreign page could replace the page in the application's own window.
  view.opener = null
  const frame = 'html' in source ? frameText(source.html, view) : undefined
  if ('uri' in source && source.method === 'POST') postForm(source.uri, source.body ?? '', '_self', view)
  else if ('uri' in source) view.location.replace(source.uri)

  const ownAddress = () =>
    [view, frame?.contentWindow].map(addressIn).find(url => url.startsWith(`${location.origin}/`))
  let last: string | undefined
  const timer = setInterval(() => {
    const url = ownAddress()
    if (url === last) return
    last = url
    if (url) onLoadEnd({ url })
  }, LOOK_EVERY)
  return () => {
    clearInterval(timer)
    // The browser lets us close the window only while it shows a page of our own site.
    if (addressIn(view)) view.close()
  }
}
