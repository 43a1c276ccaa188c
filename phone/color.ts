import { processColor } from 'react-native-web'

type Tint = {
  alpha(): number
  alpha(share: number): Tint
  rgb(): Tint
  string(): string
  toString(): string
}

function tint(red: number, green: number, blue: number, share: number): Tint {
  const string = () => `rgba(${red}, ${green}, ${blue}, ${share})`
  const alpha = (next?: number) => (next === undefined ? share : tint(red, green, blue, next))
  const own = { alpha: alpha as Tint['alpha'], rgb: () => own, string, toString: string }
  return own
}

/**
 * Stands in for the package of this name, of which the navigation needs only how transparent a colour is. That package
 * knows all ways to write a colour, and takes a fortieth of the first script.
 */
export default function color(text: string): Tint {
  const argb = Number(processColor(text) ?? 0)
  const [share = 0, red = 0, green = 0, blue = 0] = [24, 16, 8, 0].map(place => (argb >>> place) & 255)
  return tint(red, green, blue, share / 255)
}
