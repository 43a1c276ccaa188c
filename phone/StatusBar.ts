import { useEffect, useRef } from 'react'
import type { StatusBarProps } from 'react-native'

/** What the operations set. What a mounted bar says comes before it, the latest first. */
const settings: StatusBarProps = {}
let entries: StatusBarProps[] = []
let firstColor: string | undefined
let height: number | undefined

const BEHIND_TEXT = { 'light-content': '#000000', 'dark-content': '#ffffff', default: undefined }

function colorOf({ backgroundColor, barStyle }: StatusBarProps): string | undefined {
  if (typeof backgroundColor === 'string' && backgroundColor !== 'transparent') return backgroundColor
  return BEHIND_TEXT[barStyle ?? 'default']
}

function themeColor(): HTMLMetaElement {
  const present = document.querySelector<HTMLMetaElement>('meta[name=theme-color]')
  if (present) return present
  const meta = document.createElement('meta')
  meta.name = 'theme-color'
  document.head.append(meta)
  return meta
}

/** The phone draws its status bar above the page, in the colour that the page names. */
function update(): void {
  const meta = themeColor()
  firstColor ??= meta.content
  meta.content = colorOf(Object.assign({}, settings, ...entries)) ?? firstColor
}

function set(change: StatusBarProps): void {
  Object.assign(settings, change)
  update()
}

/** What of the page lies under the phone's status bar: nothing, unless the page was given the whole screen. */
function measure(): number {
  const probe = document.createElement('div')
  probe.style.cssText = 'position: fixed; padding-top: env(safe-area-inset-top)'
  document.body.append(probe)
  const { offsetHeight } = probe
  probe.remove()
  return offsetHeight
}

export function StatusBar(props: StatusBarProps): null {
  const entry = useRef<StatusBarProps>(undefined)
  useEffect(() => {
    entry.current = entry.current
      ? StatusBar.replaceStackEntry(entry.current, props)
      : StatusBar.pushStackEntry(props)
  }, [props])
  useEffect(
    () => () => {
      if (entry.current) StatusBar.popStackEntry(entry.current)
      entry.current = undefined
    },
    [],
  )
  return null
}

/** Only what is given counts; the rest is left to the bars below. */
const given = (props: StatusBarProps): StatusBarProps =>
  Object.fromEntries(Object.entries(props).filter(([, value]) => value !== undefined && value !== null))

StatusBar.pushStackEntry = (props: StatusBarProps): StatusBarProps => {
  const entry = given(props)
  entries = [...entries, entry]
  update()
  return entry
}

StatusBar.replaceStackEntry = (entry: StatusBarProps, props: StatusBarProps): StatusBarProps => {
  const next = given(props)
  entries = entries.map(one => (one === entry ? next : one))
  update()
  return next
}

StatusBar.popStackEntry = (entry: StatusBarProps): void => {
  entries = entries.filter(one => one !== entry)
  update()
}

StatusBar.setBackgroundColor = (backgroundColor: StatusBarProps['backgroundColor']) =>
  set({ backgroundColor })
StatusBar.setBarStyle = (barStyle: StatusBarProps['barStyle']) => set({ barStyle })
StatusBar.setHidden = (hidden: boolean) => set({ hidden })
StatusBar.setTranslucent = (translucent: boolean) => set({ translucent })

Object.defineProperty(StatusBar, 'currentHeight', {
  get() {
    height ??= measure()
    return height
  },
})
