/*
 * Draws one wallet as a coloured card with its title, balance, buttons and a line that unfolds a
 * longer explanation. The kind picks texts and colours from a table, and everything else comes
 * from the parent. The card keeps no state, so a press on the line shows nothing until the parent
 * passes a changed isExplained.
 */
import type { ReactNode } from 'react'
import { Pressable, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { textStyle } from '#/ui/textStyle'

/**
 * The title, caption and more entries are keys into Strings, looked up when the card is drawn.
 * With "as const" they stay literal types, which lets the compiler check them as keys.
 */
const KINDS = {
  cash: {
    title: 'CashWallet',
    caption: 'aboutCashWallet',
    more: 'walletLearnMoreCash',
    color: Colors.BlackColor900,
    backgroundColor: Colors.BlackColor100,
  },
  credit: {
    title: 'CreditWallet',
    caption: 'aboutCreditWallet',
    more: 'walletLearnMoreCredit',
    color: Colors.Defaultwhite,
    backgroundColor: Colors.SecondaryColor700,
  },
} as const

/**
 * Follows the table, so a new entry there is a new kind here.
 */
export type WalletKind = keyof typeof KINDS

type Props = {
  kind: WalletKind
  /** `undefined` until the balance is known: a zero would look like an empty wallet. */
  balance: number | undefined
  /**
   * Also announced to screen readers as the expanded state of the line.
   */
  isExplained: boolean
  /**
   * Called on every press, whether the explanation is open or closed; the parent decides what
   * changes.
   */
  onLearnMore: () => void
  /** The buttons of the card. */
  children?: ReactNode
}

export function WalletCard({ kind, balance, isExplained, onLearnMore, children }: Props) {
  const { title, caption, more, color, backgroundColor } = KINDS[kind]
  return (
    <View role="region" aria-label={Strings[title]} style={[styles.card, { backgroundColor }]}>
      <Text style={[styles.title, { color }]}>{Strings[title]}</Text>
      <Text style={[styles.balance, { color }]}>{balance === undefined ? '–' : formatAmount(balance)}</Text>
      {children}
      <Pressable role="button" aria-expanded={isExplained} style={styles.learnMore} onPress={onLearnMore}>
        <Text style={[styles.small, { color }]}>
          <Text style={styles.link}>{Strings.learnMore}</Text> {Strings[caption]}
        </Text>
      </Pressable>
      {isExplained && <Text style={[styles.small, styles.more, { color }]}>{Strings[more]}</Text>}
    </View>
  )
}

const styles = StyleSheet.create({
  card: { paddingHorizontal: SizeScale.size16, paddingTop: SizeScale.size16, borderRadius: SizeScale.size12 },
  title: textStyle('medium', 16),
  balance: { ...textStyle('bold', 30), marginTop: SizeScale.size4 },
  learnMore: { minHeight: 44, justifyContent: 'center' },
  small: textStyle('regular', 14),
  link: { textDecorationLine: 'underline' },
  more: { paddingBottom: SizeScale.size16 },
})
