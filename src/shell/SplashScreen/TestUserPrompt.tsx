import { useState } from 'react'
import { StyleSheet, Text } from 'react-native'
import { welcome } from '#/actions/signOut'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import type { UserRecord } from '#/core/records/driver'
import { setSessionField, store } from '#/core/store/store'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { loginApi } from '#/net/clients/loginApi'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showFailureToast } from '#/ui/dialogs/toasts'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'

/** Milliseconds until the test server accepts a new token. */
const TOKEN_TAKES_EFFECT = 5000

function signIn(user: UserRecord, onSignedIn: () => void): void {
  ProgressDialog.hide()
  RemoteLogger.setDefaultAttribute('driver_id', String(user.id))
  store.dispatch(setSessionField('user', user))
  store.dispatch(setSessionField('is_logged_in', true))
  onSignedIn()
}

/** Signs a tester in as the user whose id he has entered. */
function setTestDetails(userId: string, onSignedIn: () => void, onFailure: () => void): void {
  const fail = (message?: string, errorCode?: number) => {
    ProgressDialog.hide()
    showFailureToast(message, errorCode)
    onFailure()
  }
  const askCompany = (user: UserRecord) =>
    loginApi.getCompanyDetails({ _path: user.company_id }, () => signIn(user, onSignedIn), fail)
  const askProfile = () =>
    DriverProfileApi.getUserProfileAPI(
      userId,
      ({ user }) => askCompany(user),
      () => fail(),
    )

  ProgressDialog.show()
  welcome(userId)
  DriverProfileApi.getToken(userId, () => setTimeout(askProfile, TOKEN_TAKES_EFFECT), fail)
}

type Props = { onClose: () => void; onSignedIn: () => void }

/** The sign-in of the test edition, which only asks for a user's id. */
export function TestUserPrompt({ onClose, onSignedIn }: Props) {
  const [testUserId, setTestUserId] = useState('')
  const [visible, setVisible] = useState(true)

  const confirm = () => {
    setVisible(false)
    const finish = () => {
      onClose()
      onSignedIn()
    }
    setTestDetails(testUserId.trim(), finish, () => {
      setTestUserId('')
      setVisible(true)
    })
  }

  return (
    <AlertDialog visible={visible}>
      <Text role="heading" style={styles.title}>
        User Id
      </Text>
      <CustomTextInput
        disabledFloating
        label={Strings.enterHere}
        value={testUserId}
        onChangeText={setTestUserId}
      />
      <Button title={Strings.confirm} disabled={!testUserId.trim()} onPress={confirm} />
    </AlertDialog>
  )
}

const styles = StyleSheet.create({
  title: { color: Colors.BlackColor900, fontFamily: Fonts.name.bold, fontSize: Fonts.size._20px },
})
