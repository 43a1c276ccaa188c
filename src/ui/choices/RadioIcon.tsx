/*
 * Draws a radio button's mark, whose shape and colour both follow `selected`.
 */
import { Colors } from '#/config/look/Colors'
import { Icon } from '#/ui/Icon'

export const RadioIcon = ({ selected }: { selected: boolean }) => (
  <Icon
    name={selected ? 'radio-button-on' : 'radio-button-off'}
    size={20}
    color={selected ? Colors.PrimaryColor700 : Colors.BlackColor600}
  />
)
