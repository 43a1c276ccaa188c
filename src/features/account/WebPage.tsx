import { useState } from 'react'
import { WebView, type WebViewSource } from '#/platform/WebView'
import { ProgressLine } from '#/ui/ProgressLine'

type Props = { title: string; source: WebViewSource; showsProgress?: boolean }

/** For what the company has written without a style of its own. */
const PLAIN = '<!doctype html><style>body { margin: 16px; font: 16px/1.5 system-ui, sans-serif }</style>'

/** A page of the company, under a line that runs while it loads. */
export function WebPage({ title, source, showsProgress = true }: Props) {
  const [isLoading, setIsLoading] = useState(true)
  return (
    <>
      {showsProgress && isLoading && <ProgressLine />}
      <WebView
        title={title}
        source={'html' in source ? { html: PLAIN + source.html } : source}
        onLoadStart={() => setIsLoading(true)}
        onLoadEnd={() => setIsLoading(false)}
        onError={() => setIsLoading(false)}
      />
    </>
  )
}
