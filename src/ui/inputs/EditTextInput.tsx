// Nothing here uses this. Others may know it by this name, so keep it, but do not build on it.

import { Image, StyleSheet, Text, TextInput, type TextStyle, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { ImageButton } from '#/ui/buttons/ImageButton'
import { alignStart } from '#/ui/textStyle'
import type { TextFieldProps } from './CustomTextInput'
import { FieldError } from './FieldError'
import { FixedValue } from './FixedValue'
import { cutNumber } from './inputFilters'
import { useTextField } from './useTextField'

/**
 * A caller cannot pass these props, because this field has no length limit, no star on its label
 * and only one country. As `isOptional` is among them, `useTextField` uses its own default of
 * true, and `aria-required` is false.
 */
type Props = Omit<
  TextFieldProps,
  'style' | 'isOptional' | 'blockSpecialChars' | 'country' | 'maxLength' | 'autoFocus' | 'autoCapitalize'
>

/**
 * Only shown and read aloud beside the number, and not added to the text that the form gets. A
 * driver who types "+91" himself gives the form an empty text, because `cutNumber` stops at the
 * plus sign when there is a country.
 */
const DIAL_CODE = '+91'

/** The older text field, in a grey box. Its country cannot be changed. */
export function EditTextInput({ editable = true, hasCountry = false, ...props }: Props) {
  const { label, value, error, inputType, fontSize = 17, textColor = Colors.Defaultblack } = props
  // No `readText` is passed, so the typed text shows only while the form's `value` is exactly the
  // same text, or is undefined. In any other case the form's value shows.
  const { errorId, isFloated, setText, field } = useTextField(props)

  // The raw text goes into the state and the cut text goes to the form. For example, "98.7x6" in a
  // "phone-pad" field without a country gives the form "98.7". Once the form passes that back as
  // `value`, it differs from the raw text, so the field shows "98.7" too. Other input types than
  // "phone-pad" and "numeric" reach the form uncut.
  const change = (typed: string) => {
    // Needed for a form that passes no `value`, because then this state is all that the field
    // shows.
    setText(typed)
    props.onChangeText?.(cutNumber(typed, inputType, hasCountry))
  }

  // A field that is not editable gets nothing from `field`, so its label floats only if there is a
  // value. Without one, `FixedValue` shows the label in the value's place, and so the label never
  // appears twice.
  return (
    <View style={styles.container}>
      <View style={styles.box}>
        {hasCountry && (
          <Clickable
            aria-label={`${Strings.SelectCountry} ${DIAL_CODE}`}
            disabled={!editable}
            style={styles.country}
            onPress={props.onClickCountry}
          >
            <Image source={Images.ic_IndiaCountryIcon} />
            <Text style={styles.dialCode}>{DIAL_CODE}</Text>
          </Clickable>
        )}
        <View style={[styles.value, !hasCountry && styles.inset]}>
          {isFloated && !props.disabledFloating && (
            <Text style={[styles.label, !!error && styles.wrongLabel]}>{label}</Text>
          )}
          {editable ? (
            <TextInput
              {...field}
              keyboardType={inputType}
              placeholder={isFloated ? undefined : label}
              placeholderTextColor={error ? Colors.BlackColor100 : Colors.BlackColor900}
              secureTextEntry={props.password}
              multiline={props.multiline}
              autoCapitalize="none"
              returnKeyType="done"
              style={[
                styles.text,
                isFloated && styles.underLabel,
                {
                  color: textColor,
                  fontSize,
                  caretColor: error ? Colors.RedColor100 : Colors.BlackColor900,
                } as TextStyle,
              ]}
              onChangeText={change}
            />
          ) : (
            <FixedValue
              label={label}
              value={value}
              style={[styles.fixed, { color: textColor, fontSize }]}
              onPress={props.onPress}
            />
          )}
        </View>
        {props.rightIcon && (
          <ImageButton
            aria-label={props.rightIconLabel}
            source={props.rightIcon}
            style={styles.icon}
            onPress={props.onRightClick}
          />
        )}
      </View>
      <FieldError id={errorId} error={error} />
    </View>
  )
}

/**
 * The label is positioned absolutely and takes no room, so `underLabel` pushes the typed text down
 * by 16 to keep it clear of the label. The heights in `box` and `fixed` are both 56 and belong
 * together. `inset` replaces the space that the country block otherwise gives at the start.
 */
const styles = StyleSheet.create({
  container: { width: '100%' },
  box: { flexDirection: 'row', alignItems: 'center', height: 56, backgroundColor: Colors.BlackColor200 },
  country: {
    flexDirection: 'row',
    alignItems: 'center',
    height: '100%',
    paddingHorizontal: SizeScale.size12,
    gap: SizeScale.size8,
  },
  dialCode: {
    color: Colors.Defaultblack,
    fontFamily: Fonts.name.regular,
    fontSize: 17,
    writingDirection: 'ltr',
  },
  value: { flex: 1, height: '100%' },
  inset: { paddingStart: 16 },
  label: {
    position: 'absolute',
    top: 2,
    color: Colors.BlackColor600,
    fontFamily: Fonts.name.regular,
    fontSize: 15,
  },
  wrongLabel: { color: Colors.RedColor700 },
  text: {
    flex: 1,
    minWidth: 0,
    fontFamily: Fonts.name.regular,
    ...alignStart,
  },
  underLabel: { paddingTop: 16 },
  fixed: { minHeight: 56, lineHeight: 56 },
  icon: { width: 24, height: 24, marginEnd: 16 },
})
