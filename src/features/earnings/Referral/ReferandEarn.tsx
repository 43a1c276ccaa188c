/*
 * Shows the driver's referral code with a picture, a button that shares an invitation and a link
 * to the terms. The hook useReferral owns the loading and the actions, and the component lays out
 * what it returns. WhenLoaded gets the load together with a function that builds the body, and
 * that function takes the code from the hook's result, not from an argument. The button in the
 * header leads to the history of referrals.
 */
import { Image, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import { headerWith } from '#/features/earnings/promotions'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Clickable } from '#/ui/buttons/Clickable'
import { CommonStyle } from '#/ui/CommonStyle'
import { MainContainer } from '#/ui/screen/MainContainer'
import { useIsTurned } from '#/ui/screen/useIsTurned'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { textStyle } from '#/ui/textStyle'
import { useReferral } from './useReferral'

/** The code with which the driver invites others. */
export function ReferandEarn({ route }: { route: { key: string } }) {
  // `code` is an empty string until the load ends, and also if the driver has no program. The box
  // with the code is then left out and the invite button is disabled, so neither action starts
  // from here without a code. The `!!` before `code` matters, because React Native does not accept
  // a bare string outside of a Text.
  const { loaded, code, copy, invite, openTerms } = useReferral(route)
  const isTurned = useIsTurned()
  const header = headerWith(Strings.refer_n_earn, {
    image: Images.ic_SideHistoryicon,
    label: Strings.refer_history,
    onPress: () => NavigationService.push('ReferralHistory'),
  })
  return (
    <MainContainer header={header}>
      <WhenLoaded loaded={loaded}>
        {() => (
          <>
            <View style={[styles.middle, isTurned && CommonStyle.horizontalContainerStyle]}>
              <Image source={Images.ic_ReferPeople} resizeMode="contain" style={styles.picture} />
              <View style={styles.own}>
                <Text style={styles.label}>{Strings.referral_code}</Text>
                {!!code && (
                  <Clickable style={styles.box} onPress={copy}>
                    <Text style={styles.code}>{code}</Text>
                  </Clickable>
                )}
              </View>
            </View>
            <Button title={Strings.invite_friends} disabled={!code} style={styles.button} onPress={invite} />
            <Clickable style={styles.link} onPress={openTerms}>
              <Text style={styles.linkText}>{Strings.TermsandconditionsApplied}</Text>
            </Clickable>
          </>
        )}
      </WhenLoaded>
    </MainContainer>
  )
}

/**
 * The picture asks for 280 by 170, and `flexShrink` lets it give way along the main axis when room
 * is short.
 */
const styles = StyleSheet.create({
  middle: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 50,
    paddingHorizontal: SizeScale.size20,
  },
  picture: { width: 280, height: 170, flexShrink: 1 },
  own: { alignItems: 'center', gap: 10 },
  label: textStyle('medium', 17),
  box: { padding: SizeScale.size20, borderRadius: 10, backgroundColor: Colors.BlackColor300 },
  code: textStyle('bold', 26),
  button: { marginHorizontal: SizeScale.size16 },
  link: { minHeight: 44, alignSelf: 'center', justifyContent: 'center', marginTop: 4, marginBottom: 12 },
  linkText: { ...textStyle('regular', 15, Colors.LightBlueColor800), textDecorationLine: 'underline' },
})
