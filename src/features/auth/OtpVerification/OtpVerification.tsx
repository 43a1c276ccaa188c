import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { maskedNumber } from '#/features/auth/numberProof'
import { secondsToHms } from '#/rules/durations'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { ImageButton } from '#/ui/buttons/ImageButton'
import { CommonStyle } from '#/ui/CommonStyle'
import { CodeCells } from '#/ui/inputs/CodeCells'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { type StoreProps, WarpperComponent } from '#/ui/screen/WarpperComponent'
import { textStyle } from '#/ui/textStyle'
import { useOtpVerification } from './useOtpVerification'

type Props = StoreProps & { route: { params: RouteParams['OtpVerification'] } }

type ResendProps = Pick<
  ReturnType<typeof useOtpVerification>,
  'seconds' | 'resendsLeft' | 'blockedSeconds' | 'isResending' | 'onResendClicked'
>

function Resend({ seconds, resendsLeft, blockedSeconds, isResending, onResendClicked }: ResendProps) {
  return (
    <>
      {resendsLeft > 0 && seconds > 0 && (
        <Text style={styles.text}>{Strings.ResendCodein + secondsToHms(seconds)}</Text>
      )}
      {resendsLeft > 0 && seconds === 0 && (
        <Button
          bordered
          title={`${Strings.btnRESEND}(${resendsLeft})`}
          disabled={isResending}
          onPress={onResendClicked}
        />
      )}
      {blockedSeconds > 0 && (
        <Text style={styles.text}>
          {Strings.formatString(Strings.exceeded_max_resend_attempts, secondsToHms(blockedSeconds))}
        </Text>
      )}
    </>
  )
}

function OtpVerificationUI({ route, session }: Props) {
  const { model } = route.params
  const { enteredOtp, setEnteredOtp, isComplete, verifyOTP, ...resend } = useOtpVerification(model, {
    session,
  })
  return (
    <MainContainer header={backHeader(Strings.VerificationTitle)}>
      <View style={CommonStyle.formStyle}>
        <View>
          <Text style={styles.text}>{Strings.EntertheDigit}</Text>
          <View style={styles.phone}>
            <Text style={styles.number}>{maskedNumber(model)}</Text>
            <ImageButton
              aria-label={Strings.edit}
              source={Images.ic_EditBlueIcon}
              containerStyle={styles.edit}
              onPress={NavigationService.goBack}
            />
          </View>
        </View>
        <CodeCells
          autoFocus
          label={Strings.EntertheDigit}
          code={enteredOtp}
          onChangeCode={setEnteredOtp}
          onSubmit={verifyOTP}
        />
        <Button title={Strings.btnVerify} disabled={!isComplete} onPress={verifyOTP} />
        <Resend {...resend} />
      </View>
    </MainContainer>
  )
}

/** The driver enters the code that was sent to a phone number, which proves that the number is his. */
export const OtpVerification = WarpperComponent(OtpVerificationUI)

const styles = StyleSheet.create({
  text: { ...textStyle('regular', 16, Colors.BlackColor700), textAlign: 'center' },
  phone: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  number: { ...textStyle('semibold', 18), writingDirection: 'ltr' },
  edit: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
})
