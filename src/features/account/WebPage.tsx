import { useState } from 'react'
import { Linking, StyleSheet, View } from 'react-native'
import { SizeScale } from '#/config/look/SizeScale'
import { WebView, type WebViewSource } from '#/platform/WebView'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { ProgressLine } from '#/ui/ProgressLine'

type Props = { title: string; source: WebViewSource; showsProgress?: boolean }

/** Comes before HTML that the company has written without a style of its own. */
const PLAIN = '<!doctype html><style>body { margin: 16px; font: 16px/1.5 system-ui, sans-serif }</style>'

/** A web page or HTML of the company, with a progress line while it loads. */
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
      {'uri' in source && (
        // Some sites refuse to be shown inside another page, and the application cannot find out whether one did.
        <View style={styles.foot}>
          <Button bordered title={Strings.open_in_window} onPress={() => Linking.openURL(source.uri)} />
        </View>
      )}
    </>
  )
}

const styles = StyleSheet.create({ foot: { padding: SizeScale.size16 } })
