import { useState } from 'react'
import { WebView, type WebViewSource } from '#/platform/WebView'
import { ProgressLine } from '#/ui/ProgressLine'

type Props = { title: string; source: WebViewSource; showsProgress?: boolean }

/** A page of the company, under a line that runs while it loads. */
export function WebPage({ title, source, showsProgress = true }: Props) {
  const [isLoading, setIsLoading] = useState(true)
  return (
    <>
      {showsProgress && isLoading && <ProgressLine />}
      <WebView
        title={title}
        source={source}
        onLoadStart={() => setIsLoading(true)}
        onLoadEnd={() => setIsLoading(false)}
        onError={() => setIsLoading(false)}
      />
    </>
  )
}
