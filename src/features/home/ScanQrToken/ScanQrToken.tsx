import { useIsFocused } from '@react-navigation/native'
import { StyleSheet, Text, View } from 'react-native'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CodeCells } from '#/ui/inputs/CodeCells'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { textStyle } from '#/ui/textStyle'
import { QrCamera } from './QrCamera'
import { useScanQrToken } from './useScanQrToken'

/** Books the trip that belongs to a token. The driver scans the token or types it. */
export function ScanQrToken() {
  const { code, setCode, isComplete, submit, onRead } = useScanQrToken()
  // The camera is off beneath a request. Otherwise it would go on reading, and might book a trip while the driver takes
  // another.
  const isInFront = useIsFocused()
  return (
    <MainContainer header={backHeader(Strings.ScanTokenQr)}>
      {isInFront && <QrCamera onRead={onRead} />}
      <View style={styles.panel}>
        <Text style={styles.prompt}>{Strings.Enterthetoken}</Text>
        <CodeCells label={Strings.Enterthetoken} code={code} onChangeCode={setCode} onSubmit={submit} />
        <Button title={Strings.Submit} disabled={!isComplete} onPress={submit} />
      </View>
    </MainContainer>
  )
}

const styles = StyleSheet.create({
  panel: { padding: SizeScale.size16, gap: SizeScale.size16 },
  prompt: { ...textStyle('medium', 17), textAlign: 'center' },
})
