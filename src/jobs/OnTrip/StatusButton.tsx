import { StyleSheet } from 'react-native'
import {
  STATUS_ACCEPTED,
  STATUS_ARRIVED,
  STATUS_ARRIVING,
  STATUS_COMPLETED,
  STATUS_IN_PROGRESS,
} from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { type StringKey, Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { SwipeButton } from './SwipeButton'

/** What the button says in each status of a job, and to which status it leads. */
export type Steps = { readonly [status: number]: { title: StringKey; next: number } | undefined }

/** The steps that all jobs have. */
export const USUAL_STEPS: Steps = {
  [STATUS_ACCEPTED]: { title: 'arrived', next: STATUS_ARRIVED },
  [STATUS_ARRIVING]: { title: 'arrived', next: STATUS_ARRIVED },
  [STATUS_IN_PROGRESS]: { title: 'btnCOMPLETE', next: STATUS_COMPLETED },
}

type Props = {
  /** Names the next step. If the status has none, the button is disabled. */
  title: string | undefined
  /** Whether the next step ends the job. */
  isLast: boolean
  disabled: boolean
  /** The server has not answered the last press yet. */
  showProgress: boolean
  /** Whether the button is swiped and not pressed in an edition that wants it so. */
  canBeSwiped?: boolean
  onPress: () => void
}

/** The main button of a job's screen, which takes the job to its next status. */
export function StatusButton({ title, isLast, showProgress, canBeSwiped, onPress, ...props }: Props) {
  const disabled = props.disabled || !title
  const color =
    isLast && EditionConfig.tripCompleteButtonColor ? Colors.RedColor900 : Colors.SecondaryColor700
  if (canBeSwiped && EditionConfig.onTripSwipButton)
    return (
      <SwipeButton
        title={title ? `${Strings.btnSwipe} ${title}`.toUpperCase() : ''}
        color={color}
        disabled={disabled || showProgress}
        onSwipe={onPress}
      />
    )
  return (
    <Button
      title={title ?? ''}
      disabled={disabled}
      showProgress={showProgress}
      buttonColor={color}
      buttonTextStyle={styles.title}
      style={styles.button}
      onPress={onPress}
    />
  )
}

const styles = StyleSheet.create({
  button: { height: SizeScale.size55 },
  title: { fontFamily: Fonts.name.bold, fontSize: Fonts.size._20px },
})
