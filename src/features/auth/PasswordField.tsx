import { useState } from 'react'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Images } from '#/config/look/Images'
import { CustomTextInput, type TextFieldProps } from '#/ui/inputs/CustomTextInput'
import { useLateFocus } from './useLateFocus'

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
export function PasswordField({ autoFocus = false, onRef, ...props }: Props) {
  const [passwordEnabled, setPasswordEnabled] = useState(true)
  const field = useLateFocus(autoFocus)
  return (
    <CustomTextInput
      {...props}
      onRef={input => {
        field.current = input
        onRef?.(input)
      }}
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
