import { scaled, type WholeNumbers } from './sizes'

type Step = WholeNumbers<1, 201> | 250 | 375 | 500

const steps = [...Array.from({ length: 200 }, (_, index) => index + 1), 250, 375, 500]

/** Lengths that depend on the size of the screen. */
export const SizeScale = Object.fromEntries(steps.map(step => [`size${step}`, scaled(step)])) as Readonly<
  Record<`size${Step}`, number>
>
