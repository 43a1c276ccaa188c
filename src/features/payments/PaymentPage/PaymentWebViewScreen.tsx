/*
 * Shows a gateway's page and the controls around it, while usePaymentPage keeps the state and
 * decides what happens. The page appears either in a WebView inside the screen or in a window of
 * its own, with a notice in its place here. Going back, in the header or while waiting, runs
 * through askToLeave, and the button at the foot lets the driver say that he has finished.
 */
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { Waiting } from '#/features/payments/Waiting'
import { WebView } from '#/platform/WebView'
import { Strings } from '#/strings/Strings'
import { FootButton, FrameFoot } from '#/ui/FrameFoot'
import { ProgressLine } from '#/ui/ProgressLine'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ProgressView } from '#/ui/screen/ProgressView'
import { textStyle } from '#/ui/textStyle'
import type { PageRoute } from './pageFlows'
import { usePaymentPage } from './usePaymentPage'

/** A gateway's page, for a top-up or for a card. */
export function PaymentWebViewScreen({ route }: { route: PageRoute }) {
  const { title, page, onLoadStart, onLoadEnd, onError, ...control } = usePaymentPage(route)
  // A card that is charged without a page cannot be stopped any more, so the driver only waits.
  const isWaiting = control.isEnding || route.name === 'PaymentWebViewFiserv'
  // Until a page arrives, a progress view fills the screen. Waiting removes the WebView instead of
  // merely covering it, so a page shown again afterwards would be mounted anew. A page without a
  // source shows neither the web content nor the foot.
  return (
    <Waiting isWaiting={isWaiting} onBack={control.askToLeave} onGoOn={control.goOn}>
      <MainContainer isWide header={backHeader(title, control.askToLeave)}>
        <View style={styles.line}>{control.isLoading && <ProgressLine />}</View>
        {!page && !isWaiting && <ProgressView />}
        {page?.source && !isWaiting && (
          <>
            {control.isInWindow ? (
              <View style={styles.notice}>
                <Text style={styles.noticeText}>{Strings.open_in_window_msg}</Text>
              </View>
            ) : (
              <WebView
                source={page.source}
                asksPosition={page.asksPosition}
                {...{ title, onLoadStart, onLoadEnd, onError }}
              />
            )}
            <FrameFoot isInWindow={control.isInWindow} onOpen={control.openInWindow}>
              <FootButton title={Strings.page_finished} onPress={control.finish} />
            </FrameFoot>
          </>
        )}
      </MainContainer>
    </Waiting>
  )
}

/**
 * The line keeps its height of 3 even when no progress is shown, so the page beneath does not jump
 * when loading starts or ends.
 */
const styles = StyleSheet.create({
  line: { height: 3 },
  notice: { flex: 1, justifyContent: 'center', padding: SizeScale.size24 },
  noticeText: { ...textStyle('medium', 17, Colors.BlackColor700), textAlign: 'center' },
})
