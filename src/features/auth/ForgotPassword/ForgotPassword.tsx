/*
 * Shows the number that a reset code will go to and lets the driver confirm it with one button.
 * The number comes with the route's model and cannot be edited here, while the country shown
 * beside it comes from the session. The same model goes to useForgotPassword, whose function
 * checks the blocks and opens the code screen when the button is pressed.
 */
import { View } from 'react-native'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CommonStyle } from '#/ui/CommonStyle'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { type StoreProps, WarpperComponent } from '#/ui/screen/WarpperComponent'
import { useForgotPassword } from './useForgotPassword'

type Props = StoreProps & { route: { params: RouteParams['ForgotPassword'] } }

function ForgotPasswordUI({ route, session }: Props) {
  const { model } = route.params
  // The hook also starts looking for the sub-company when the screen mounts, so its key may be
  // known before the press.
  const onSubmitClicked = useForgotPassword(model)
  return (
    <MainContainer header={backHeader(Strings.ForgotPasswordTitle)}>
      <ScrollContainer>
        <View style={CommonStyle.formStyle}>
          <CustomTextInput
            label={Strings.EnterMobileTitle}
            value={model.phone_no}
            editable={false}
            hasCountry
            country={session.default_country}
          />
          <Button title={Strings.btnContinue} onPress={onSubmitClicked} />
        </View>
      </ScrollContainer>
    </MainContainer>
  )
}

/** A driver who has forgotten his password has a code sent to his number. */
export const ForgotPassword = WarpperComponent(ForgotPasswordUI)
