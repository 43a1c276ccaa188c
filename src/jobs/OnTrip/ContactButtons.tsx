import { openSmsApp } from '#/actions/calls'
import { Strings } from '#/strings/Strings'
import { ButtonPair } from './ButtonPair'

type Props = { onChat?: () => void; number: string }

/** The buttons for a chat and a text message with the customer. A way that does not reach him has no button. */
export function ContactButtons({ onChat, number }: Props) {
  const chat = onChat && { title: Strings.btnchat, onPress: onChat }
  const message = number && { title: Strings.btnMessage, onPress: () => openSmsApp(number) }
  const buttons = [chat, message].filter(button => !!button)
  return buttons.length > 0 && <ButtonPair buttons={buttons} />
}
