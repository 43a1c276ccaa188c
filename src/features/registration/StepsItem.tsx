import { StyleSheet, View } from 'react-native'
import { DRIVER_REGISTER_BASIC } from '#/config/codes/Constants'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { stepsAfter } from './RegistrationFlow'

/** A segment for each step of the registration, with the present one marked. */
export function StepsItem({ stepNo }: { stepNo: number }) {
  const codes = [DRIVER_REGISTER_BASIC, ...stepsAfter(DRIVER_REGISTER_BASIC).map(({ code }) => code)]
  const place = Strings.formatString(Strings.step_of, codes.indexOf(stepNo) + 1, codes.length)
  return (
    <View role="img" aria-label={place} style={styles.bar}>
      {codes.map(code => (
        <View key={code} style={[styles.segment, code === stepNo && styles.present]} />
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    gap: SizeScale.size4,
    paddingHorizontal: SizeScale.size16,
    paddingVertical: SizeScale.size12,
  },
  segment: { flex: 1, height: 4, borderRadius: 2, backgroundColor: Colors.BlackColor300 },
  present: { backgroundColor: Colors.SecondaryColor500 },
})
