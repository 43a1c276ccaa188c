/*
 * Draws a fixed form with an amount field, three equal account rows and a button that goes back.
 * It keeps no state and gets no props. The amount field has neither a value nor a change handler
 * here, so what is typed stays inside the input.
 */
import { Image, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { textStyle } from '#/ui/textStyle'

/**
 * Takes no props, so each use looks the same. The fallbacks apply only if a text is null or
 * undefined; an empty string would be shown as it is.
 */
const Account = () => (
  <View style={styles.account}>
    <View style={styles.names}>
      <Text style={styles.bank}>{Strings.bankName ?? 'Bank'}</Text>
      <Text style={styles.detail}>{Strings.CardNumber ?? Strings.CardNumberplaceholder}</Text>
    </View>
    <Image source={Images.ic_CheckMarkBlueIcon} />
  </View>
)

/**
 * The layout for topping up from a bank account. Nothing opens it: the platform has no accounts for that, and no call.
 */
export const AddMoneyWallet = () => (
  <MainContainer header={backHeader(Strings.AddmoneyHeaderTitle ?? Strings.Topup)}>
    <ScrollContainer>
      <View style={styles.form}>
        <CustomTextInput label={Strings.EnterAmountPlaceholder} inputType="numeric" />
        <Text role="heading" style={styles.detail}>
          {Strings.SelectaccountTitle}
        </Text>
        <Account />
        <Account />
        <Account />
        <Button title={Strings.btndone} onPress={NavigationService.goBack} />
      </View>
    </ScrollContainer>
  </MainContainer>
)

/**
 * The flex of the names takes up the free width, which pushes the check mark to the far end of the
 * row.
 */
const styles = StyleSheet.create({
  form: { gap: SizeScale.size16, padding: SizeScale.size16 },
  account: { flexDirection: 'row', alignItems: 'center' },
  names: { flex: 1 },
  bank: textStyle('medium', 17),
  detail: textStyle('regular', 14, Colors.BlackColor700),
})
