import type { Ref } from 'react'
import {
  Image,
  type ImageSourcePropType,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { CountryFlags } from '#/config/look/CountryFlags'
import type { CountryRecord } from '#/config/look/countries'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { ImageButton } from '#/ui/buttons/ImageButton'
import { alignStart } from '#/ui/textStyle'
import { FieldError } from './FieldError'
import { FixedValue } from './FixedValue'
import { filterInput, type InputType, isFigure, readFigure } from './inputFilters'
import { useDialCode } from './useDialCode'
import { useTextField } from './useTextField'

export type TextFieldProps = {
  label?: string
  /** False adds a star to the label, because the field must be filled in. */
  isOptional?: boolean
  value?: string
  /**
   * Called with each new text that the field accepts. An amount comes as a plain number: "3.55" if the driver has typed
   * "3,55".
   */
  onChangeText?: (text: string) => void
  /** The keyboard, which also decides what characters the field accepts. If absent, it accepts all. */
  inputType?: InputType
  /** Hides the typed characters. */
  password?: boolean
  /** Removes punctuation. */
  blockSpecialChars?: boolean
  maxLength?: number
  /** If false, the driver cannot type. The value shows as a text, which he can press if there is an `onPress`. */
  editable?: boolean
  onPress?: () => void
  error?: string
  /** Leaves out the small label that otherwise shows above the text. */
  disabledFloating?: boolean
  /** Shows the country's flag and dial code before the text. */
  hasCountry?: boolean
  country?: CountryRecord
  onClickCountry?: () => void
  /** Called if the driver enters a number together with the dial code of another country. */
  onSelectCountry?: (country: CountryRecord) => void
  rightIcon?: ImageSourcePropType
  /** The name of the icon, for screen readers. */
  rightIconLabel?: string
  rightText?: string
  rightTextStyle?: StyleProp<TextStyle>
  onRightClick?: () => void
  multiline?: boolean
  minHeight?: number
  autoFocus?: boolean
  autoCapitalize?: TextInputProps['autoCapitalize']
  /** The kind of text that the phone may suggest. */
  autoComplete?: TextInputProps['autoComplete']
  /** Called when the driver presses the Enter key. */
  onSubmitEditing?: () => void
  fontSize?: number
  textColor?: string
  style?: StyleProp<ViewStyle>
  /** Called once with the `TextInput`, if the field is editable. */
  onRef?: (field: TextInput) => void
  /** A ref to the whole field with its label and error, so that a form can scroll to it. */
  containerRef?: Ref<View>
}

const keyboards: Readonly<Record<InputType, TextInputProps>> = {
  // In capitals, so that react-native-web does not make it an `<input type="email">`. The browser would remove the
  // spaces at both ends of its text, and the form could not see them.
  'email-address': { inputMode: 'EMAIL' as 'email', autoCapitalize: 'none', autoCorrect: false },
  default: { keyboardType: 'default' },
  'phone-pad': { keyboardType: 'phone-pad' },
  numeric: { inputMode: 'decimal' },
}

type BlockProps = Pick<TextFieldProps, 'country' | 'editable' | 'onClickCountry'> & { isCodeTyped: boolean }

function CountryBlock({ country, editable, onClickCountry, isCodeTyped }: BlockProps) {
  const isFixed = EditionConfig.disabledCountrySelection || !editable
  return (
    <Clickable
      aria-label={`${Strings.SelectCountry} ${country?.code ?? ''}`}
      disabled={isFixed}
      style={styles.country}
      onPress={onClickCountry}
    >
      <Image source={country?.flag ?? CountryFlags.ic_flag_in} resizeMode="contain" style={styles.flag} />
      {!isCodeTyped && <Text style={styles.dialCode}>{country?.code}</Text>}
      {!isFixed && <Image source={Images.ic_DownBlackArrow} />}
    </Clickable>
  )
}

/** The text field that all forms use. The form keeps the value. */
export function CustomTextInput({ editable = true, isOptional = true, ...props }: TextFieldProps) {
  const { label, value, error, password = false, inputType, textColor = Colors.BlackColor900 } = props
  const dialCode = useDialCode(props)
  const readAmount = isFigure(props) ? readFigure : undefined
  const readText = dialCode?.readNumber ?? readAmount
  // A dial code stays in the number as long as the driver types. Then it shows with the flag.
  const onBlur = () => {
    if (dialCode && value !== undefined) setText(value)
    dialCode?.keepOwner()
  }
  const { errorId, isFocused, isFloated, setText, field } = useTextField({
    ...props,
    isOptional,
    readText,
    onBlur,
  })
  const title = isOptional ? label : `${label} *`
  const focusColor = isFocused ? Colors.BlackColor900 : Colors.BlackColor200
  const labelColor = error ? Colors.RedColor700 : Colors.BlackColor600

  const change = (typed: string) => {
    const text = filterInput(typed, props)
    if (text === undefined) return
    setText(text)
    dialCode?.chooseOwner(text)
    props.onChangeText?.(readText?.(text) ?? text)
  }

  return (
    <View ref={props.containerRef} style={styles.container}>
      <View style={[styles.box, { borderBottomColor: error ? Colors.RedColor500 : focusColor }, props.style]}>
        {isFloated && !props.disabledFloating && (
          <Text style={[styles.label, { color: labelColor }]}>{title}</Text>
        )}
        <View style={[styles.row, props.hasCountry && styles.phone]}>
          {props.hasCountry && (
            <CountryBlock {...props} editable={editable} isCodeTyped={field.value.startsWith('+')} />
          )}
          {editable ? (
            <TextInput
              {...field}
              placeholder={isFloated ? undefined : title}
              placeholderTextColor={labelColor}
              secureTextEntry={password}
              // The length of an amount is limited by the filter, which does not count commas.
              maxLength={readAmount ? undefined : props.maxLength}
              multiline={props.multiline}
              // Only for browsers in which the field cannot grow with its text.
              numberOfLines={3}
              autoFocus={props.autoFocus}
              autoCapitalize={props.autoCapitalize ?? (password ? 'none' : 'words')}
              // Never correct a visible password or a code as if it were a word.
              autoCorrect={props.autoCapitalize !== 'none' && props.autoCapitalize !== 'characters'}
              {...(inputType && keyboards[inputType])}
              returnKeyType="done"
              style={[
                styles.text,
                props.multiline && styles.lines,
                props.hasCountry && styles.digits,
                {
                  minHeight: props.minHeight ?? SizeScale.size40,
                  color: textColor,
                  fontSize: props.fontSize ?? SizeScale.size17,
                  caretColor: labelColor,
                } as TextStyle,
              ]}
              onChangeText={change}
            />
          ) : (
            <FixedValue
              label={label}
              value={value}
              style={[
                props.hasCountry && styles.digits,
                { color: value ? textColor : Colors.BlackColor900, fontSize: props.fontSize ?? 17 },
              ]}
              onPress={props.onPress}
            />
          )}
          {props.rightIcon && (
            <ImageButton
              aria-label={props.rightIconLabel}
              source={props.rightIcon}
              style={styles.icon}
              containerStyle={styles.iconTouch}
              onPress={props.onRightClick}
            />
          )}
          {!!props.rightText && (
            <Pressable
              role={props.onRightClick && 'button'}
              disabled={!props.onRightClick}
              onPress={props.onRightClick}
            >
              <Text style={[styles.rightText, props.rightTextStyle]}>{props.rightText}</Text>
            </Pressable>
          )}
        </View>
      </View>
      <FieldError id={errorId} error={error} />
    </View>
  )
}

const styles = StyleSheet.create({
  container: { width: '100%' },
  // At least 18, because the label does not shrink on a small phone, and must not cover the flag.
  box: { width: '100%', paddingTop: Math.max(SizeScale.size16, 18), borderBottomWidth: 1 },
  label: { position: 'absolute', top: 0, start: 0, fontFamily: Fonts.name.light, fontSize: 15 },
  row: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size8 },
  // A phone number begins with its dial code on the left, also in right-to-left languages.
  phone: { writingDirection: 'ltr' } as ViewStyle,
  digits: { textAlign: 'left' },
  country: { flexDirection: 'row', alignItems: 'center', height: SizeScale.size40, gap: SizeScale.size4 },
  flag: { width: SizeScale.size32, height: SizeScale.size32 },
  dialCode: {
    color: Colors.BlackColor900,
    fontFamily: Fonts.name.light,
    fontSize: Fonts.size._17px,
  },
  text: {
    flex: 1,
    minWidth: 0,
    fontFamily: Fonts.name.light,
    ...alignStart,
  },
  // A single line is centred in its field by itself. Several lines need a padding, and a field that grows with them.
  lines: { paddingVertical: SizeScale.size10, fieldSizing: 'content' } as TextStyle,
  icon: { width: SizeScale.size24, height: SizeScale.size24 },
  // Makes the area that takes touches larger than the icon.
  iconTouch: { padding: 10, margin: -10 },
  rightText: { color: Colors.BlackColor900, fontFamily: Fonts.name.regular, fontSize: Fonts.size._16px },
})
