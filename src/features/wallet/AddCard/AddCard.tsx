/*
 * Collects a new card, either in fields of its own or in the one field of the card SDK, and lets
 * `useAddCard` do the rest. The hook says which fields the gateway needs, supplies their props and
 * sends the card. While that runs, `Waiting` covers the form, and what it offers depends on
 * whether the card has been handed over.
 */
import { useState } from 'react'
import { ImageBackground, StyleSheet, Text, TextInput, type TextInputProps, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Waiting } from '#/features/payments/Waiting'
import { readyCardSdk } from '#/net/clients/StripeCardApi'
import type { CardClient } from '#/platform/cardSdk/CardClient'
import { CardField } from '#/platform/cardSdk/CardField'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { textStyle } from '#/ui/textStyle'
import { type AddCardRoute, useAddCard } from './useAddCard'

type SdkFieldProps = { onChange: (isComplete: boolean) => void }

/**
 * Defined outside the component so that `useLoaded` gets the same loader on each render. Success
 * and failure go straight to its two callbacks.
 */
const loadSdk: Load<CardClient> = (onSuccess, onError) => readyCardSdk().then(onSuccess, onError)

/**
 * `CardField` needs a ready SDK, so it is drawn only after the loading has succeeded. It reports
 * through `onChange` whether the card is complete.
 */
const GatewayField = (props: SdkFieldProps) => (
  <WhenLoaded loaded={useLoaded(loadSdk)}>
    {sdk => (
      <View style={styles.sdkField}>
        <CardField sdk={sdk} {...props} />
      </View>
    )}
  </WhenLoaded>
)

/**
 * The label serves as name and placeholder. The caller's props come after both, so the expiry
 * field can show MMYYYY and still be announced by its label. `style` comes last and cannot be
 * replaced by a caller.
 */
const Field = ({ label, ...input }: TextInputProps & { label: string }) => (
  <View style={styles.field}>
    <Text style={styles.label}>{label}</Text>
    <TextInput
      aria-label={label}
      placeholder={label}
      placeholderTextColor={Colors.BlackColor600}
      autoCorrect={false}
      {...input}
      style={[styles.input, input.inputMode === 'numeric' && styles.digits]}
    />
  </View>
)

/** The form for a new card, whichever gateway it is for. */
export function AddCard({ route }: { route: AddCardRoute }) {
  // `close` and `goOn` are not the same: `close` is for leaving the form or giving up the card,
  // `goOn` for leaving while a card already handed over is being saved.
  const { fields, fieldOf, hasSdkField, isWaiting, isHandedOver, close, goOn, submit } = useAddCard(route)
  // Begins as true because the form's own fields never report to it, and with false their button
  // would stay disabled. Only the SDK's field changes it.
  const [isComplete, setIsComplete] = useState(true)
  // Before the handover the driver reads that no card is saved and can cancel. Afterwards he reads
  // that the cards will tell and can go on. Number and expiry are in each form of our own fields,
  // while holder, security code and nickname appear only if `fields` asks for them. The SDK's
  // field replaces the whole panel.
  return (
    <Waiting
      isWaiting={isWaiting}
      message={isHandedOver ? Strings.cards_will_tell : Strings.no_card_saved}
      goOnTitle={isHandedOver ? undefined : Strings.btnCANCEL}
      onGoOn={isHandedOver ? goOn : close}
      onBack={close}
    >
      <MainContainer header={backHeader(Strings.AddCard, close)}>
        <ScrollContainer>
          <View style={styles.form}>
            {hasSdkField ? (
              <View style={styles.sdkPlace}>
                <GatewayField onChange={setIsComplete} />
              </View>
            ) : (
              <ImageBackground
                source={Images.ic_AddCardBgImg}
                imageStyle={styles.picture}
                style={styles.panel}
              >
                {fields.cardHolder && (
                  <Field
                    label={Strings.CardHolderNameplaceholder}
                    autoComplete="cc-name"
                    {...fieldOf('cardHolder')}
                  />
                )}
                <Field
                  label={Strings.CardNumberplaceholder}
                  inputMode="numeric"
                  autoComplete="cc-number"
                  {...fieldOf('cardNumber')}
                />
                <View style={styles.pair}>
                  <Field
                    label={Strings.Expiry}
                    placeholder={Strings.MMYYYY}
                    inputMode="numeric"
                    autoComplete="cc-exp"
                    {...fieldOf('expiry')}
                  />
                  {fields.cvc && (
                    <Field
                      secureTextEntry
                      label={Strings.CVV}
                      inputMode="numeric"
                      autoComplete="cc-csc"
                      {...fieldOf('cvc')}
                    />
                  )}
                </View>
                {fields.nickname && (
                  <Field
                    label={Strings.CardNickNameplaceholder}
                    autoComplete="off"
                    {...fieldOf('nickname')}
                  />
                )}
              </ImageBackground>
            )}
            <Button title={Strings.AddCard} disabled={!isComplete} onPress={submit} />
          </View>
        </ScrollContainer>
      </MainContainer>
    </Waiting>
  )
}

/**
 * `field` grows and shrinks so that expiry and security code share their row, and expiry alone
 * fills it. `overflow` cuts the picture to the panel's round corners. `sdkPlace` has a least
 * height, which reserves room while the SDK is loading.
 */
const styles = StyleSheet.create({
  form: { gap: SizeScale.size24, padding: SizeScale.size16 },
  panel: {
    gap: SizeScale.size12,
    padding: SizeScale.size16,
    borderRadius: SizeScale.size12,
    backgroundColor: Colors.PrimaryColor700,
    overflow: 'hidden',
  },
  picture: { width: '100%', height: '100%', opacity: 0.25 },
  pair: { flexDirection: 'row', gap: SizeScale.size12 },
  field: { flexGrow: 1, flexShrink: 1, gap: SizeScale.size4 },
  label: textStyle('medium', 14, Colors.Defaultwhite),
  input: {
    ...textStyle('regular', 17),
    width: '100%',
    height: 44,
    paddingHorizontal: SizeScale.size12,
    borderRadius: SizeScale.size8,
    backgroundColor: Colors.Defaultwhite,
  },
  // Otherwise the groups of digits would change places in a right-to-left layout.
  digits: { writingDirection: 'ltr' },
  sdkPlace: { minHeight: SizeScale.size56 },
  sdkField: {
    padding: SizeScale.size16,
    borderWidth: 1,
    borderRadius: SizeScale.size8,
    borderColor: Colors.BlackColor600,
  },
})
