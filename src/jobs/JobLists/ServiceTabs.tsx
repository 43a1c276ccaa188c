import { useFocusEffect } from '@react-navigation/native'
import {
  createContext,
  type ReactNode,
  use,
  useCallback,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react'
import { Keyboard, Pressable, StyleSheet, Text, View } from 'react-native'
import type { Service } from '#/config/codes/services'
import { Colors } from '#/config/look/Colors'
import { touchable } from '#/config/look/sizes'
import { showOwnJobs } from '#/live/notifications/notices'
import { textStyle } from '#/ui/textStyle'

export type ServiceTabsProps = {
  tabs: readonly { name: string; component: ReactNode }[]
  /** The tab in front, for a screen that also changes the tab itself. `onChangeTab` must then set it. */
  page?: number
  onChangeTab?: (page: number) => void
}

/** Whether the tab in which a list stands is the one in front. */
const IsChosen = createContext(true)

/** Calls `act` each time the driver comes back to this list from another tab. */
export function useOnTab(act: () => void): void {
  const isChosen = use(IsChosen)
  const wasChosen = useRef(isChosen)
  const actNow = useEffectEvent(act)
  useEffect(() => {
    if (isChosen && !wasChosen.current) actNow()
    wasChosen.current = isChosen
  }, [isChosen])
}

/**
 * For a list of the driver's own jobs of a service. While he can see it, it ends the notices about jobs that were given
 * to him. Without a service it does nothing.
 */
export function useOwnJobsInSight(service: Service | undefined): void {
  const isChosen = use(IsChosen)
  useFocusEffect(
    useCallback(() => (isChosen && service ? showOwnJobs(service) : undefined), [isChosen, service]),
  )
}

/** Lists of jobs in tabs. Each list is created when the driver first opens its tab, and kept from then on. */
export function ServiceTabs({ tabs, page: given, onChangeTab }: ServiceTabsProps) {
  const [chosen, setChosen] = useState(0)
  const page = given ?? chosen
  const [seen, setSeen] = useState([page])
  if (!seen.includes(page)) setSeen([...seen, page])

  function choose(index: number): void {
    Keyboard.dismiss()
    setChosen(index)
    onChangeTab?.(index)
  }

  return (
    <>
      <View role="tablist" style={styles.bar}>
        {tabs.map(({ name }, index) => (
          <Pressable
            key={name}
            role="tab"
            aria-selected={index === page}
            style={[styles.tab, index === page && styles.chosenTab]}
            onPress={() => choose(index)}
          >
            <Text style={index === page ? styles.chosenName : styles.name}>{name}</Text>
          </Pressable>
        ))}
      </View>
      {tabs.map(
        ({ name, component }, index) =>
          seen.includes(index) && (
            <View
              key={name}
              role="tabpanel"
              aria-label={name}
              style={index === page ? styles.page : styles.hidden}
            >
              <IsChosen value={index === page}>{component}</IsChosen>
            </View>
          ),
      )}
    </>
  )
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', backgroundColor: Colors.Defaultwhite },
  tab: {
    flex: 1,
    minHeight: touchable(48),
    alignItems: 'center',
    justifyContent: 'center',
    borderBottomWidth: 3,
    borderColor: Colors.BlackColor200,
  },
  chosenTab: { borderColor: Colors.SecondaryColor700 },
  name: textStyle('light', 17),
  chosenName: textStyle('medium', 17, Colors.SecondaryColor700),
  page: { flex: 1, backgroundColor: Colors.BlackColor100 },
  hidden: { display: 'none' },
})
