import type { ReactNode } from 'react'
import { type StyleProp, View, type ViewStyle } from 'react-native'

type Props = { isCovered: boolean; style: StyleProp<ViewStyle>; children: ReactNode }

/** While something lies over it, neither a touch nor a key nor a screen reader finds what is in it. */
export const Covered = ({ isCovered, style, children }: Props) => (
  <View
    ref={view => {
      if (view) (view as unknown as HTMLElement).inert = isCovered
    }}
    aria-hidden={isCovered}
    style={style}
  >
    {children}
  </View>
)
