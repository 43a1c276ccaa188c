import type { StackScreenProps } from '@react-navigation/stack'
import { StyleSheet, View } from 'react-native'
import { serviceFacts } from '#/config/codes/services'
import { SizeScale } from '#/config/look/SizeScale'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { backHeader } from '#/ui/screen/backHeader'
import { LoadFailed } from '#/ui/screen/LoadFailed'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { CancelReasonRow } from './CancelReasonRow'
import { OTHER, useCancelTrip } from './useCancelTrip'

/** Asks the driver why he cancels a job. */
export function CancelTrip({ route }: Pick<StackScreenProps<RouteParams, 'CancelTrip'>, 'route'>) {
  const { tripType, reasons, showOtherReason, choice, setChoice, close, cancel, ...other } = useCancelTrip(
    route.params,
  )
  const texts = serviceFacts[tripType].cancelling
  const title = Strings[texts.title]
  return (
    <MainContainer header={backHeader(title, close)}>
      <ScrollContainer>
        {reasons.status === 'failed' && <LoadFailed onRetry={reasons.reload} />}
        <View role="radiogroup" aria-label={title}>
          {reasons.data?.map((reason, index) => (
            <CancelReasonRow
              // biome-ignore lint/suspicious/noArrayIndexKey: the company may list a reason twice
              key={index}
              title={reason.cancellation_title}
              selected={choice === reason}
              onPress={() => setChoice(reason)}
            />
          ))}
          {showOtherReason && (
            <CancelReasonRow
              title={Strings.Other}
              selected={choice === OTHER}
              onPress={() => setChoice(OTHER)}
            />
          )}
        </View>
        {choice === OTHER && (
          <View style={styles.field}>
            <CustomTextInput
              label={Strings.WritereasonPlaceholder}
              value={other.otherReason}
              onChangeText={other.setOtherReason}
            />
          </View>
        )}
      </ScrollContainer>
      <View style={styles.buttons}>
        <Button bordered title={Strings[texts.goOn]} style={styles.button} onPress={close} />
        <Button title={Strings.btnCANCEL} disabled={!choice} style={styles.button} onPress={cancel} />
      </View>
    </MainContainer>
  )
}

const styles = StyleSheet.create({
  field: { padding: SizeScale.size16 },
  buttons: { flexDirection: 'row', padding: SizeScale.size16, gap: SizeScale.size12 },
  // Each button is as wide as its text needs, because one of the texts for a delivery is long.
  button: { flexGrow: 1, flexShrink: 1 },
})
