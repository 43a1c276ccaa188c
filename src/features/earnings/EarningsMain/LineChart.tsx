/*
 * Draws a line chart as SVG from labelled values. `scaleOf` first picks round numbers that enclose
 * the values, then the widths of the texts fix the margins, and the points are placed in what
 * remains. Text is not measured but estimated from its number of letters.
 */
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'

type Props = {
  points: readonly (readonly [label: string, value: number])[]
  /** The chart's name for a screen reader. */
  name: string
  /** Writes a value for a screen reader. */
  write: (value: number) => string
  width: number
  height: number
  /** Turns the labels by 45 degrees. */
  isSlanted: boolean
}

const FONT = 12
/** Few letters are wider than this. */
const LETTER = FONT * 0.7
const GAP = 8
const EDGE = 16

/** The round numbers at the side of the chart, in about five equal steps. There is room for zero and for all values. */
function scaleOf(values: number[]): number[] {
  // Zero is always among the candidates, so the scale includes it even if all values are positive
  // or all negative.
  const [least, most] = [Math.min(0, ...values), Math.max(0, ...values)]
  // Values up to 230 give 46 as the rough step. The power is then 10, and 5 is the first factor
  // that reaches 46, so the step is 50 and the scale runs from 0 to 250. If all values are zero,
  // `|| 4` avoids a step of zero, and the scale is 0 to 4.
  const rough = (most - least || 4) / 5
  const power = 10 ** Math.floor(Math.log10(rough))
  const step = power * ([1, 2, 5].find(factor => factor * power >= rough) ?? 10)
  const first = Math.floor(least / step)
  const steps = Math.ceil(most / step) - first || 4
  // Rounding to 12 digits removes floating-point remains: 3 * 0.1 would otherwise be written as
  // 0.30000000000000004.
  return Array.from({ length: steps + 1 }, (_, index) => Number(((first + index) * step).toPrecision(12)))
}

/**
 * Needs at least one text, as `Math.max` of nothing is `-Infinity`.
 */
const widthOf = (texts: (string | number)[]) => LETTER * Math.max(...texts.map(text => String(text).length))

/** A chart with one line. If the labels would touch, only every second or third one is drawn. */
export function LineChart({ points, name, write, width, height, isSlanted }: Props) {
  const scale = scaleOf(points.map(([, value]) => value))
  const [least, most] = [Math.min(...scale), Math.max(...scale)]
  const labelWidth = widthOf(points.map(([label]) => label))
  // At 45 degrees a text takes about 0.71 of its length both across and down.
  const slant = labelWidth * Math.SQRT1_2
  const start = EDGE + Math.max(widthOf(scale) + GAP, isSlanted ? slant : labelWidth / 2)
  const end = width - Math.max(EDGE + GAP, isSlanted ? 0 : labelWidth / 2)
  const bottom = height - EDGE - FONT - GAP - (isSlanted ? slant : 0)
  const spacing = (end - start) / Math.max(points.length - 1, 1)
  // Slanted labels need 24 units each. With points 10 apart, 24 / 10 is rounded up to 3, so labels
  // 0, 3, 6 and so on are drawn.
  const every = Math.ceil((isSlanted ? FONT * 2 : labelWidth + GAP) / spacing)

  // In SVG, y grows downwards, so the least value lies at `bottom` and the greatest at `EDGE`.
  const yOf = (value: number) => bottom - ((value - least) / (most - least)) * (bottom - EDGE)
  const dots = points.map(([label, value], index) => ({
    label,
    x: points.length > 1 ? start + index * spacing : (start + end) / 2,
    y: yOf(value),
  }))
  const labelY = bottom + GAP + FONT

  return (
    <svg
      role="img"
      aria-label={`${name}. ${points.map(([label, value]) => `${label}: ${write(value)}`).join('; ')}`}
      width={width}
      height={height}
      direction="ltr"
      style={{ flexShrink: 0 }}
    >
      <g fontSize={FONT} fontFamily={Fonts.name.regular} fill={Colors.PrimaryColor700}>
        {scale.map(value => (
          <g key={value} transform={`translate(0 ${yOf(value)})`}>
            <line x1={start} x2={end} stroke={Colors.PrimaryColor700} strokeOpacity={0.2} />
            <text x={start - GAP} textAnchor="end" dominantBaseline="middle">
              {value}
            </text>
          </g>
        ))}
        {dots
          .filter((_, index) => index % every === 0)
          .map(({ label, x }) => (
            <text
              key={label}
              textAnchor={isSlanted ? 'end' : 'middle'}
              transform={`translate(${x} ${labelY}) rotate(${isSlanted ? -45 : 0})`}
            >
              {label}
            </text>
          ))}
        <polyline
          points={dots.map(({ x, y }) => `${x},${y}`).join(' ')}
          fill="none"
          stroke={Colors.PrimaryColor700}
          strokeWidth={2}
          strokeLinejoin="round"
        />
      </g>
      {dots.map(({ label, x, y }) => (
        <circle key={label} cx={x} cy={y} r={3.5} fill={Colors.PrimaryColor700} />
      ))}
    </svg>
  )
}
