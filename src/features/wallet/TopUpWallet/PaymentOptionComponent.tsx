/*
 * Draws the list of ways to pay and passes each tap on to the options object from
 * usePaymentOptions, keeping no state itself. The kind of a row decides its look: a placeholder, a
 * retry message, a button for adding a card, or a radio row. Under a radio row there may be an
 * input for the security code or a choice of network. After a tap the hook changes its state, and
 * the rows are drawn again from it.
 */
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { BuildSettings } from '#/base/BuildSettings'
import * as codes from '#/config/codes/paymentCodes'
import { specialCompanies } from '#/config/company/specialCompanies'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { ImageButton } from '#/ui/buttons/ImageButton'
import { RadioIcon } from '#/ui/choices/RadioIcon'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { LoadFailed } from '#/ui/screen/LoadFailed'
import { textStyle } from '#/ui/textStyle'
import type { PaymentOption, PaymentOptions } from './usePaymentOptions'

type Props = { options: PaymentOptions }

/**
 * These strings are both the labels and the values handed to selectNetwork. The hook passes the
 * picked one on in extraData, so rewording a label also changes that value.
 */
const NETWORKS = ['MTN', 'VODAFONE', 'TIGO']

/**
 * Worked out once when the module loads, as the company is a build setting.
 */
const SHOWS_CARD_MARKS = BuildSettings.COMPANY_ID === specialCompanies.cardMarks

type RowProps = Props & { row: PaymentOption }

/**
 * Picking a network also chooses the row it belongs to, so no second tap on the radio is needed.
 * If the caption text is missing, the visible caption is left out, but screen readers still get
 * the English label.
 */
const PaymentExtraViewMobileMoneyGhana = ({ row, options: { selectedNetwork, selectNetwork } }: RowProps) => (
  <View
    role="radiogroup"
    aria-label={Strings.SelectNetworkType ?? 'Select Network Type'}
    style={styles.extra}
  >
    {!!Strings.SelectNetworkType && <Text style={styles.caption}>{Strings.SelectNetworkType}</Text>}
    <View style={styles.networks}>
      {NETWORKS.map(network => (
        <Pressable
          key={network}
          role="radio"
          aria-checked={network === selectedNetwork}
          style={[styles.network, network === selectedNetwork && styles.picked]}
          onPress={() => selectNetwork(row, network)}
        >
          <Text style={textStyle(network === selectedNetwork ? 'medium' : 'regular', 14)}>{network}</Text>
        </Pressable>
      ))}
    </View>
  </View>
)

/**
 * A tint paints every opaque pixel in one colour. The Telebirr image is drawn without it and so
 * keeps its own colours, while the cash and card icons take the text colour. Any id other than
 * these two gets the card icon.
 */
function OptionIcon({ id }: { id: number }) {
  if (id === codes.PAYMENT_GATEWAY_TELEBIRR) return <Image source={Images.ic_telebirr} style={styles.mark} />
  const source = id === codes.PAYMENT_CASH ? Images.ic_Cash : Images.ic_Card
  return <Image source={source} resizeMode="center" tintColor={Colors.BlackColor900} style={styles.mark} />
}

/**
 * The early returns deal with the three kinds that cannot be chosen. Below them only "plain" and
 * "card" are left, the same two that the hook accepts as the chosen option.
 */
function Option({ row, options }: RowProps) {
  // The placeholder has no press handler, so a card that is being deleted can be neither chosen
  // nor deleted again.
  if (row.kind === 'loading')
    return <View role="progressbar" aria-label={Strings.loading} style={styles.placeholder} />
  // A retry swaps the whole block for one loading row before it asks the server again.
  if (row.kind === 'failed') return <LoadFailed onRetry={() => options.retry(row)} />
  if (row.kind === 'add card')
    return (
      <Button
        bordered
        title={Strings.AddCard}
        style={styles.add}
        onPress={() => options.addCardClicked(row)}
      />
    )
  // The hook reports no chosen option while the chosen row is loading, so no radio is checked
  // then. An undefined key never equals a row's string key.
  const isChosen = row.key === options.chosen?.key
  // Compares the type, not the id. Gateways of the direct type therefore get no card marks, even
  // those that store cards.
  const hasOwnScreens = row.type !== codes.PAYMENT_CASH && row.type !== codes.PAYMENT_GATEWAY_TYPE_OTHER
  // The security code appears only under the chosen row, because all rows share one value, which
  // is cleared when another row is taken. The network choice is visible even before its row is
  // chosen: without a network the hook refuses the row with a toast, so hiding the choice until
  // then would leave no way to choose it.
  return (
    <>
      <View style={styles.line}>
        <Pressable
          role="radio"
          aria-checked={isChosen}
          aria-label={row.title}
          style={styles.choice}
          onPress={() => options.choose(row)}
        >
          <RadioIcon selected={isChosen} />
          <OptionIcon id={row.id} />
          <Text style={styles.title}>{row.title}</Text>
          {SHOWS_CARD_MARKS && hasOwnScreens && (
            <>
              <Image source={Images.ic_VisaImg} style={styles.mark} />
              <Image source={Images.ic_MasterCardImg} style={styles.mark} />
            </>
          )}
        </Pressable>
        {row.kind === 'card' && (
          <ImageButton
            aria-label={Strings.delete_card}
            source={Images.ic_DeleteBlackIcon}
            containerStyle={styles.remove}
            onPress={() => options.deleteCardClicked(row)}
          />
        )}
      </View>
      {row.cvv && isChosen && (
        <View style={styles.extra}>
          <CustomTextInput
            password
            disabledFloating
            label="CVV"
            inputType="numeric"
            autoComplete="cc-csc"
            maxLength={3}
            value={options.cvvValue}
            onChangeText={options.setCvvValue}
          />
        </View>
      )}
      {row.id === codes.PAYMENT_GATEWAY_MOBILE_MONEY_GHANA && (
        <PaymentExtraViewMobileMoneyGhana row={row} options={options} />
      )}
    </>
  )
}

/**
 * A block of rows for each gateway. Cards stand under the name of their gateway, because all of them may have the same
 * title.
 */
export const PaymentOptionComponent = ({ options }: Props) => (
  <View>
    {options.blocks.map(
      ({ place, name, rows }) =>
        rows.length > 0 && (
          <View key={place} role="group" aria-label={name} style={styles.block}>
            {rows[0]?.kind !== 'plain' && <Text style={styles.caption}>{name}</Text>}
            {rows.map(row => (
              <Option key={row.key} row={row} options={options} />
            ))}
          </View>
        ),
    )}
  </View>
)

/**
 * The start margin of the extra part indents it under its row and follows the writing direction.
 */
const styles = StyleSheet.create({
  block: { borderBottomWidth: 1, borderColor: Colors.BlackColor200 },
  caption: { ...textStyle('medium', 14, Colors.BlackColor700), marginTop: SizeScale.size12 },
  line: { flexDirection: 'row', alignItems: 'center' },
  choice: {
    flex: 1,
    minHeight: SizeScale.size52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size12,
  },
  title: { flex: 1, ...textStyle('regular', 17) },
  mark: { width: 30, height: 30 },
  remove: { padding: 10 },
  placeholder: {
    height: 30,
    marginVertical: SizeScale.size16,
    borderRadius: 4,
    backgroundColor: Colors.BlackColor300,
  },
  add: { marginVertical: SizeScale.size8 },
  extra: { marginStart: 32, marginBottom: SizeScale.size12, gap: SizeScale.size8 },
  networks: { flexDirection: 'row', flexWrap: 'wrap', gap: SizeScale.size8 },
  network: {
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: SizeScale.size16,
    borderWidth: 1,
    borderRadius: SizeScale.size8,
    borderColor: Colors.BlackColor600,
  },
  picked: { borderWidth: 2, borderColor: Colors.PrimaryColor700 },
})
