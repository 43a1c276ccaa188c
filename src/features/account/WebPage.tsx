import { useState } from 'react'
import { Linking, StyleSheet, View } from 'react-native'
import { SizeScale } from '#/config/look/SizeScale'
import { WebView, type WebViewSource } from '#/platform/WebView'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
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
      {'uri' in source && (
        // Some sites show nothing in a frame, and no page can tell.
        <View style={styles.foot}>
          <Button bordered title={Strings.open_in_window} onPress={() => Linking.openURL(source.uri)} />
        </View>
      )}
    </>
  )
}

const styles = StyleSheet.create({ foot: { padding: SizeScale.size16 } })
