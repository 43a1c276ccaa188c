/** Lengths that grow and shrink with the screen. */
export const SizeScale = { size1: 1 } as Readonly<Record<`size${number}`, number>>
