/*
 * Wraps the common text input for passwords: the caller supplies label, value and handlers, while
 * keyboard, length limit and masking are set here. The right icon switches the masking, which is
 * kept per field, so two fields on one screen are shown or hidden independently.
 */
import { useState } from 'react'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Images } from '#/config/look/Images'
import { CustomTextInput, type TextFieldProps } from '#/ui/inputs/CustomTextInput'

type Props = Pick<
  TextFieldProps,
  | 'label'
  | 'value'
  | 'error'
  | 'autoFocus'
  | 'onChangeText'
  | 'onSubmitEditing'
  | 'onRef'
  | 'isOptional'
  | 'containerRef'
> & { autoComplete: 'current-password' | 'new-password' }

/** A password with the edition's keyboard and length, hidden until the driver wants to see it. */
export function PasswordField(props: Props) {
  // True means masked. The icon's label names what a press will do, not the present state.
  const [passwordEnabled, setPasswordEnabled] = useState(true)
  return (
    <CustomTextInput
      {...props}
      password={passwordEnabled}
      inputType={EditionConfig.passwordInputType}
      maxLength={EditionConfig.passwordMaxLength}
      autoCapitalize="none"
      rightIcon={passwordEnabled ? Images.ic_PasswordHideIcon : Images.ic_PasswordShowIcon}
      rightIconLabel={passwordEnabled ? 'Show password' : 'Hide password'}
      onRightClick={() => setPasswordEnabled(!passwordEnabled)}
    />
  )
}
