import { useEffect, useId, useRef } from 'react'

/** A page by its address, or as text. The body of a POST is a form's fields, encoded as in a query. */
export type WebViewSource = { uri: string; method?: 'GET' | 'POST'; body?: string } | { html: string }

/**
 * A browser tells the address only of a page on the application's own origin, and not even that in a frame whose first
 * page stands there. Else `url` is empty.
 */
export type WebViewEvent = { url: string }

type Props = {
  source: WebViewSource
  /** The frame's name for those who cannot see it. */
  title: string
  /** The page may ask where the phone is. */
  asksPosition?: boolean
  /** Of the loads that the page begins by itself nothing is known before they end, so both events come together. */
  onLoadStart?: (event: WebViewEvent) => void
  onLoadEnd?: (event: WebViewEvent) => void
  /** The address is no http or https address. A page that fails to load ends as any other does. */
  onError?: () => void
}

/** Without "allow-top-navigation" the page cannot steer the application around it. */
const SANDBOX = 'allow-scripts allow-forms allow-popups'

function webAddress(text: string): URL | undefined {
  const address = URL.canParse(text) ? new URL(text) : undefined
  return address?.protocol === 'http:' || address?.protocol === 'https:' ? address : undefined
}

/** A `data:` page has an origin of its own, whatever the sandbox allows: it reaches no storage of ours. */
const dataAddress = (html: string) =>
  `data:text/html;charset=utf-8,${encodeURIComponent(new TextDecoder().decode(new TextEncoder().encode(html)))}`

function postForm(action: string, body: string, target: string, { document }: Window = window) {
  const form = Object.assign(document.createElement('form'), { method: 'POST', action, target, hidden: true })
  for (const [name, value] of new URLSearchParams(body)) {
    form.append(Object.assign(document.createElement('input'), { type: 'hidden', name, value }))
  }
  document.body.append(form)
  // A field named "submit" or "remove" hides the form's method of that name.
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
      // A page that the server keeps on our own origin must not be given that origin, nor may those to which it leads.
      sandbox={address?.origin === location.origin ? SANDBOX : `${SANDBOX} allow-same-origin`}
      // A frame that is posted into has no address of its own for which the browser could make the exception.
      allow={asksPosition ? 'geolocation *' : undefined}
      onLoad={event => onLoad(event.currentTarget)}
      style={{ flex: 1, width: '100%', minHeight: 0, border: 0, background: 'white' }}
    />
  )
}

/** Shows a foreign page in the space that is left. Each source gets a frame of its own; taking it away stops the load. */
export const WebView = (props: Props) => <Frame key={JSON.stringify(props.source)} {...props} />

/** A text may not run as the window's own page, which has our origin. Its forms and links take the whole window. */
function frameText(html: string, { document }: Window): HTMLIFrameElement {
  const frame = document.createElement('iframe')
  frame.sandbox = `${SANDBOX} allow-same-origin allow-top-navigation`
  frame.src = dataAddress(html.replace(/^(\s*<!doctype[^>]*>)?/i, '$1<base target="_top">'))
  frame.style.cssText = 'position: fixed; inset: 0; width: 100%; height: 100%; border: 0'
  document.body.append(frame)
  return frame
}

const LOOK_EVERY = 250

/**
 * Shows a page in a window of its own, for those that refuse to be framed. `onLoadEnd` hears of each page of our origin
 * that the window comes to. Gives the function that stops watching, or nothing when the browser opens no window.
 */
export function openWebWindow(source: WebViewSource, onLoadEnd: (event: WebViewEvent) => void) {
  if ('uri' in source && !webAddress(source.uri)) return undefined
  const view = window.open()
  if (!view) return undefined
  // Else the foreign page could steer the application's own window.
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
    // A browser lets us close it only while it shows a page of ours.
    if (addressIn(view)) view.close()
  }
}
