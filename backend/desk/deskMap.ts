/*
 * Draws the town as an SVG picture for the desk, with its styles. The group for the cars comes
 * last, because SVG paints later elements over earlier ones.
 */
import { townGround, townShapes, townStyles } from '../town/townPicture.ts'

/**
 * The transition turns each change of a car's transform into a glide of one second.
 */
export const mapStyles = `
  svg { display: block; max-width: 100%; height: 400px; margin-bottom: 20px; border-radius: 6px; background: ${townGround} }
${townStyles}
  #cars g { transition: transform 1s linear }
  #cars circle { fill: #c3141c; stroke: #fff; stroke-width: 20 }
  #cars text { font: 600 120px system-ui, sans-serif; paint-order: stroke; stroke: #fff; stroke-width: 30 }`

/** The page's script puts the cars on it. */
export const deskMap = `
  <svg viewBox="-3800 -2800 7600 5600" aria-label="Town">${townShapes}<g id="cars"></g></svg>`
