import { Images } from '#/config/look/Images'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { ToolbarHeader } from './Toolbar'

/** The header of most screens: a title, and an arrow that closes the screen. */
export const backHeader = (title: string, onBack: () => void = NavigationService.goBack): ToolbarHeader => ({
  title,
  light: true,
  left: { image: Images.ic_BackWhiteIcon, onPress: () => onBack() },
})

/** The same with a cross in place of the arrow. */
export const closeHeader = (
  title: string,
  onClose: () => void = NavigationService.goBack,
): ToolbarHeader => ({
  title,
  light: true,
  left: { image: Images.ic_CloseWhiteIcon, label: 'Close', onPress: () => onClose() },
})
