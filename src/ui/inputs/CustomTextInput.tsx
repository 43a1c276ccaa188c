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
import { useTextField } from './useTextField'

export type TextFieldProps = {
  label?: string
  /** False marks the label of a field that must be filled. */
  isOptional?: boolean
  value?: string
  /** Gets each text that the field takes. A figure comes as a plain number: "3.55" where the driver has typed "3,55". */
  onChangeText?: (text: string) => void
  /** The keyboard, and with it the characters that the field takes; all of them without it. */
  inputType?: InputType
  /** Hides the characters. */
  password?: boolean
  /** Leaves punctuation out. */
  blockSpecialChars?: boolean
  maxLength?: number
  /** False shows the value as a text to press. */
  editable?: boolean
  onPress?: () => void
  error?: string
  disabledFloating?: boolean
  /** Shows the country's flag and dial code before the text. */
  hasCountry?: boolean
  country?: CountryRecord
  onClickCountry?: () => void
  rightIcon?: ImageSourcePropType
  /** What the icon is called when it is read out. */
  rightIconLabel?: string
  rightText?: string
  rightTextStyle?: StyleProp<TextStyle>
  onRightClick?: () => void
  multiline?: boolean
  minHeight?: number
  autoFocus?: boolean
  autoCapitalize?: TextInputProps['autoCapitalize']
  /** What the phone may fill in. */
  autoComplete?: TextInputProps['autoComplete']
  /** The Enter key. */
  onSubmitEditing?: () => void
  fontSize?: number
  textColor?: string
  style?: StyleProp<ViewStyle>
  /** Receives the platform's field once; nothing when the value is not typed. */
  onRef?: (field: TextInput) => void
  /** The whole field with its label and error, for a form to scroll to. */
  containerRef?: Ref<View>
}

const keyboards: Readonly<Record<InputType, TextInputProps>> = {
  // In capitals, as the page's own field for addresses keeps the blanks at their ends to itself.
  'email-address': { inputMode: 'EMAIL' as 'email', autoCapitalize: 'none', autoCorrect: false },
  default: { keyboardType: 'default' },
  'phone-pad': { keyboardType: 'phone-pad' },
  numeric: { inputMode: 'decimal' },
}

function CountryBlock({ country, editable, onClickCountry }: TextFieldProps) {
  const isFixed = EditionConfig.disabledCountrySelection || !editable
  return (
    <Clickable
      aria-label={`${Strings.SelectCountry} ${country?.code ?? ''}`}
      disabled={isFixed}
      style={styles.country}
      onPress={onClickCountry}
    >
      <Image source={country?.flag ?? CountryFlags.ic_flag_in} resizeMode="contain" style={styles.flag} />
      <Text style={styles.dialCode}>{country?.code}</Text>
      {!isFixed && <Image source={Images.ic_DownBlackArrow} />}
    </Clickable>
  )
}

/** The text field of all forms. Its owner keeps the value. */
export function CustomTextInput({ editable = true, isOptional = true, ...props }: TextFieldProps) {
  const { label, value, error, password = false, inputType, textColor = Colors.BlackColor900 } = props
  const readText = isFigure(props) ? readFigure : undefined
  const { errorId, isFocused, isFloated, setText, field } = useTextField({ ...props, isOptional, readText })
  const title = isOptional ? label : `${label} *`
  const focusColor = isFocused ? Colors.BlackColor900 : Colors.BlackColor200
  const labelColor = error ? Colors.RedColor700 : Colors.BlackColor600

  const change = (typed: string) => {
    const text = filterInput(typed, props)
    if (text === undefined) return
    setText(text)
    props.onChangeText?.(readText?.(text) ?? text)
  }

  return (
    <View ref={props.containerRef} style={styles.container}>
      <View style={[styles.box, { borderBottomColor: error ? Colors.RedColor500 : focusColor }, props.style]}>
        {isFloated && !props.disabledFloating && (
          <Text style={[styles.label, { color: labelColor }]}>{title}</Text>
        )}
        <View style={[styles.row, props.hasCountry && styles.phone]}>
          {props.hasCountry && <CountryBlock {...props} editable={editable} />}
          {editable ? (
            <TextInput
              {...field}
              placeholder={isFloated ? undefined : title}
              placeholderTextColor={labelColor}
              secureTextEntry={password}
              // The filter limits a figure, as it counts no commas.
              maxLength={readText ? undefined : props.maxLength}
              multiline={props.multiline}
              autoFocus={props.autoFocus}
              autoCapitalize={props.autoCapitalize ?? (password ? 'none' : 'words')}
              // A password that shows, or a code, is no word to put right.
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
  // The label keeps its size on a small phone, and must not come to lie on the flag.
  box: { width: '100%', paddingTop: Math.max(SizeScale.size16, 18), borderBottomWidth: 1 },
  label: { position: 'absolute', top: 0, start: 0, fontFamily: Fonts.name.light, fontSize: 15 },
  row: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size8 },
  // A phone number begins with its dial code, also where all else runs from right to left.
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
  // One line stands in the middle of its field. Several need the room around them, and a field that grows with them.
  lines: { paddingVertical: SizeScale.size10, fieldSizing: 'content' } as TextStyle,
  icon: { width: SizeScale.size24, height: SizeScale.size24 },
  // The finger gets more than the icon.
  iconTouch: { padding: 10, margin: -10 },
  rightText: { color: Colors.BlackColor900, fontFamily: Fonts.name.regular, fontSize: Fonts.size._16px },
})
