import { StyleSheet } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { wp } from '#/config/look/sizes'

/** Layout styles used by several components and screens. */
export const CommonStyle = StyleSheet.create({
  containerStyle: { flex: 1 },
  /** Limits the width of texts and forms on a phone held sideways, because long lines are hard to read. */
  columnStyle: { width: '100%', maxWidth: 560, alignSelf: 'center' },
  containerStyleWithCenter: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  containerStyleWithHorizontalCenter: { alignItems: 'center' },
  horizontalContainerStyle: { flexDirection: 'row' },
  horizontalContainerStyleWithCenter: { flexDirection: 'row', alignItems: 'center' },
  /** For a short form whose button comes right after the last field. */
  formStyle: {
    paddingHorizontal: SizeScale.size16,
    paddingVertical: SizeScale.size24,
    gap: SizeScale.size24,
  },
  /** For buttons that stay at the bottom of a screen. */
  footStyle: { padding: SizeScale.size16, gap: SizeScale.size12 },
  justifyItemCenter: { alignItems: 'center', justifyContent: 'center' },
  CardStyle: { shadowOffset: { width: 0, height: 1 }, shadowOpacity: 0.8, shadowRadius: 1 },
  commonTextTitleStyle: { fontFamily: Fonts.name.bold, fontSize: Fonts.size._25px },
  infoWindowInner: { alignItems: 'center', justifyContent: 'center' },
  infoText: {
    width: wp(20),
    color: Colors.Defaultblack,
    fontFamily: Fonts.name.regular,
    fontSize: 10,
    textAlign: 'center',
  },
})
