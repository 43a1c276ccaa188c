import { useState } from 'react'
import { Linking } from 'react-native'
import { WebView, type WebViewSource } from '#/platform/WebView'
import { FrameFoot } from '#/ui/FrameFoot'
import { ProgressLine } from '#/ui/ProgressLine'

type Props = { title: string; source: WebViewSource; showsProgress?: boolean }

/** Comes before HTML that the company has written without a style of its own. */
const PLAIN = '<!doctype html><style>body { margin: 16px; font: 16px/1.5 system-ui, sans-serif }</style>'

/**
 * Comes before such HTML, too: a link to another site opens a window, because many sites refuse to be shown in a frame. Links
 * within the page, and those to a mail or a call, stay as they are.
 */
const LINKS = `<script>
  addEventListener('click', ({ target }) => {
    const link = target.closest('a, area')
    if (/^https?:/.test(link?.protocol)) link.target = '_blank'
  }, true)
</script>`

/** A web page or HTML of the company, with a progress line while it loads. */
export function WebPage({ title, source, showsProgress = true }: Props) {
  const [isLoading, setIsLoading] = useState(true)
  return (
    <>
      {showsProgress && isLoading && <ProgressLine />}
      <WebView
        title={title}
        source={'html' in source ? { html: PLAIN + LINKS + source.html } : source}
        onLoadStart={() => setIsLoading(true)}
        onLoadEnd={() => setIsLoading(false)}
        onError={() => setIsLoading(false)}
      />
      {'uri' in source && <FrameFoot onOpen={() => Linking.openURL(source.uri)} />}
    </>
  )
}
