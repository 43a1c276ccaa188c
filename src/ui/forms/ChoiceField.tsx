import { Images } from '#/config/look/Images'
import { CustomTextInput, type TextFieldProps } from '#/ui/inputs/CustomTextInput'

/** A field whose value the driver chooses and does not type. A press on its text or its icon opens the choice. */
export const ChoiceField = (props: TextFieldProps & { onPress: () => void }) => (
  <CustomTextInput
    editable={false}
    rightIcon={Images.ic_DownBlackArrowIcon}
    rightIconLabel={props.label}
    onRightClick={props.onPress}
    {...props}
  />
)
