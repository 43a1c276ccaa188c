/*
 * Shows a signature pad with a button to clear it and one to hand over the drawing. The drawing
 * stays inside the pad and is reached through a ref, so this component keeps no state of its own;
 * save reads it when the driver is done. The result goes to the caller through the onSave function
 * in the route's parameters.
 */
import { useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { type SignaturePadRef, SignaturePadView } from '#/platform/SignaturePadView'
import { PHONES_EDGE } from '#/platform/swipes'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { closeHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'

/** Lets a sender or a recipient sign with his finger. */
export function ESignature({ route }: { route: { params: RouteParams['ESignature'] } }) {
  const pad = useRef<SignaturePadRef>(null)

  function save(): void {
    const encoded = pad.current?.save()
    // An empty pad gives nothing to save, so the screen stays open and the caller hears nothing.
    if (!encoded) return
    // Closing comes first: if onSave opened another screen, a later goBack would close that one
    // instead.
    NavigationService.goBack()
    route.params.onSave({ encoded })
  }

  return (
    <MainContainer header={closeHeader(Strings.ESignatureHeaderTitle)}>
      <View style={styles.frame}>
        <SignaturePadView ref={pad} label={Strings.ESignatureHeaderTitle} />
      </View>
      <View style={styles.buttons}>
        <Button
          bordered
          title={Strings.btnClear}
          style={styles.button}
          onPress={() => pad.current?.clear()}
        />
        <Button title={Strings.btndone} style={styles.button} onPress={save} />
      </View>
    </MainContainer>
  )
}

const styles = StyleSheet.create({
  frame: {
    flex: 1,
    marginVertical: SizeScale.size16,
    marginHorizontal: PHONES_EDGE,
    borderWidth: 1,
    borderColor: Colors.BlackColor500,
  },
  buttons: { flexDirection: 'row', gap: SizeScale.size16, padding: SizeScale.size16, paddingTop: 0 },
  button: { flex: 1 },
})
