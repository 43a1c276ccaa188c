/** For each icon the width of its square drawing area, and its outline as an SVG path. */
const glyphs = {
  closecircle: [
    24,
    'M12 2a10 10 0 1 0 0 20a10 10 0 1 0 0-20Zm3.18 5.41 1.41 1.41L13.41 12l3.18 3.18-1.41 1.41L12 13.41l-3.18 3.18-1.41-1.41L10.59 12 7.41 8.82l1.41-1.41L12 10.59Z',
  ],
  male: [
    24,
    'M14 3h7v7h-2V6.4l-3.7 3.7a6.5 6.5 0 1 1-1.4-1.4L17.6 5H14Zm-4 6.5a4.5 4.5 0 1 0 0 9 4.5 4.5 0 0 0 0-9Z',
  ],
  female: [
    24,
    'M12 2a6.5 6.5 0 0 1 1 12.9V17h3v2h-3v3h-2v-3H8v-2h3v-2.1A6.5 6.5 0 0 1 12 2Zm0 2a4.5 4.5 0 1 0 0 9 4.5 4.5 0 0 0 0-9Z',
  ],
  add: [24, 'M19 13h-6v6h-2v-6H5v-2h6V5h2v6h6v2z'],
  remove: [24, 'M19 13H5v-2h14v2z'],
  stop: [24, 'M6 6h12v12H6z'],
  'play-arrow': [24, 'M8 5v14l11-7z'],
  'radio-button-on': [
    24,
    'M12 7a5 5 0 1 0 0 10 5 5 0 1 0 0-10zm0-5a10 10 0 1 0 0 20 10 10 0 1 0 0-20zm0 18a8 8 0 1 1 0-16 8 8 0 1 1 0 16z',
  ],
  'radio-button-off': [24, 'M12 2a10 10 0 1 0 0 20 10 10 0 1 0 0-20zm0 18a8 8 0 1 1 0-16 8 8 0 1 1 0 16z'],
} as const

export type IconName = keyof typeof glyphs

type Props = { name: IconName; size?: number; color?: string }

/** A small icon in one colour. Screen readers skip it, because the button around it has a name. */
export function Icon({ name, size = 24, color = 'currentColor' }: Props) {
  const [side, outline] = glyphs[name]
  return (
    <svg aria-hidden viewBox={`0 0 ${side} ${side}`} width={size} height={size} fill={color}>
      <path fillRule="evenodd" d={outline} />
    </svg>
  )
}
