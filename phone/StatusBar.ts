import { useEffect, useRef } from 'react'
import type { StatusBarProps } from 'react-native'

/**
 * The settings made by functions such as `setBarStyle`. Those of a mounted `StatusBar` take precedence, and those of the
 * latest one over all others.
 */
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

/** Tells the phone the colour for its status bar, which it draws above the page. */
function update(): void {
  const meta = themeColor()
  firstColor ??= meta.content
  meta.content = colorOf(Object.assign({}, settings, ...entries)) ?? firstColor
}

function set(change: StatusBarProps): void {
  Object.assign(settings, change)
  update()
}

/**
 * The height of the part of the page that the phone's status bar covers. It is 0, unless the page fills the whole screen.
 */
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

/** Drops props that are not set, so that those of an earlier `StatusBar` still count. */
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
