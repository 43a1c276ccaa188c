/*
 * Builds the HTML of the desk's page as one text. Each feature's actions become a group of forms,
 * and its panels become tables with a head but no rows. Presets are read from the world while the
 * page is built, whereas the tables and the log start empty. The ids of forms and table bodies
 * contain the action's name or the panel's title, the same keys under which the desk's state lists
 * its values, so both sides must change together. The styles depend on this markup too, above all
 * on elements that are completely empty.
 */
import type { DeskAction } from '../core/DeskAction.ts'
import type { Feature, Panel } from '../core/Feature.ts'
import { asHtml } from '../core/http.ts'
import type { World } from '../core/World.ts'
import { deskMap, mapStyles } from './deskMap.ts'

/**
 * Chooses the control by the preset value. Choices are checked first, so a field with choices
 * stays a list even if its preset is "Y".
 */
function input(name: string, value: string, choices?: string[]): string {
  if (choices) {
    // An option without a value attribute submits its text, so the choice is written only once.
    // HTML lets the closing tag be left out.
    const options = choices.map(choice => `<option${choice === value ? ' selected' : ''}>${asHtml(choice)}`)
    return `<select name="${name}">${options.join('')}</select>`
  }
  // The pattern covers the whole value, so only a bare "Y" or "N" gives a checkbox, while "Yes"
  // stays a text field.
  if (/^[YN]$/.test(value)) return `<input type="checkbox" name="${name}"${value === 'Y' ? ' checked' : ''}>`
  return `<input name="${name}" value="${asHtml(value)}">`
}

/**
 * If an action has more fields than this, they are folded away, so that the buttons of all services are close together.
 */
const MOST_OPEN_FIELDS = 3

/**
 * The name goes into the form's id and its address as it stands, so it has to be a plain word. A
 * field without a label of its own shows its name.
 */
function form(world: World, { name, label, fields, labels = {}, choices = {} }: DeskAction): string {
  // Presets may be numbers, such as an amount of 50, and become text here because the control is
  // chosen by a text pattern.
  const rows = Object.entries(fields(world)).map(
    ([field, value]) =>
      `<label>${asHtml(labels[field] ?? field)}${input(field, String(value), choices[field])}</label>`,
  )
  // No space may come between the tags: an action without fields must leave a truly empty div,
  // which the styles hide with ":empty".
  const list = `<div>${rows.join('')}</div>`
  // Three fields stay open, as for the wallet's driver, amount and reason, while four or more are
  // folded. The empty "small" is hidden until it gets a text.
  return `
  <form id="action-${name}" action="/desk/${name}" aria-label="${asHtml(label)}">
    <button>${asHtml(label)}</button>
    ${rows.length > MOST_OPEN_FIELDS ? `<details><summary>Options</summary>${list}</details>` : list}
    <small></small>
  </form>`
}

/**
 * A feature without actions gives an empty text, so no heading stands alone.
 */
const group = (world: World, { title, actions = [] }: Feature) =>
  actions.length > 0
    ? `<div class="group"><h2>${asHtml(title)}</h2>${actions.map(action => form(world, action)).join('')}</div>`
    : ''

/**
 * While the body has no rows, the styles hide the whole section, which they recognise by the id's
 * beginning "panel". The tables of drivers and of the road have other ids and stay visible when
 * empty.
 */
const panel = ({ title, columns }: Panel) => `
  <section aria-label="${asHtml(title)}">
    <h2>${asHtml(title)}</h2>
    <table>
      <thead><tr>${columns.map(column => `<th>${asHtml(column)}`).join('')}</thead>
      <tbody id="panel-${asHtml(title)}"></tbody>
    </table>
  </section>`

/**
 * The page calls this twice, for urgent panels above the drivers and for the rest below the road.
 * The double negation turns a missing flag into false; otherwise such a panel would match neither
 * call.
 */
const panelsOf = (features: Feature[], isUrgent: boolean) =>
  features
    .flatMap(({ panels = [] }) => panels)
    .filter(one => !!one.isUrgent === isUrgent)
    .map(panel)
    .join('')

/**
 * The rules for narrow windows must stay last, since they override equally specific ones above.
 * There "display: contents" lifts the sections out of their div, which makes them items of the
 * same grid as the actions, and only then can "order" put the actions between the drivers and the
 * rest.
 */
const styles = `
  body { margin: 0; font: 15px/1.4 system-ui, sans-serif; color: #1c2430; background: #f3f5f8 }
  header { padding: 12px 20px; color: #fff; background: #1c2430 }
  h1 { display: inline; margin: 0 12px 0 0; font-size: 18px }
  main { display: grid; grid-template-columns: 360px minmax(0, 1fr); gap: 20px; padding: 20px }
  section { overflow-x: auto }
  h2 { margin: 0 0 8px; font-size: 15px }
  form, #log details, table { background: #fff; border-radius: 6px; box-shadow: 0 1px 2px #0002 }
  form { display: grid; gap: 4px; padding: 8px; margin-bottom: 8px }
  form small { color: #59626f }
  form small:empty, section[aria-label]:has(> table > tbody[id^=panel]:empty) { display: none }
  form summary { padding: 0 2px; color: #59626f }
  [aria-label=Actions] { display: grid; grid-template-columns: repeat(auto-fill, minmax(300px, 1fr)); gap: 8px 20px;
    align-items: start; align-content: start }
  .group { display: flex; flex-direction: column }
  /* What cannot be done now comes last, in its group and among the groups, and is one line with its reason. */
  form:has(button:disabled), .group:not(:has(button:enabled)) { order: 1 }
  form:has(button:disabled) > :is(div, details), form div:empty { display: none }
  form:has(button:disabled) { display: flex; flex-wrap: wrap; column-gap: 8px; padding: 0 8px; margin: 0 0 4px;
    color: #59626f; background: none; box-shadow: none; font-size: 13px }
  button:disabled { padding: 0; border: 0; color: inherit; background: none; text-align: start }
  form:has(button:disabled) small { margin-inline-start: auto; font-size: inherit }
  label { display: grid; grid-template-columns: 1fr 180px; gap: 8px; align-items: center; margin: 2px }
  input, select, button { min-width: 0; padding: 6px 8px; font: inherit }
  input[type=checkbox] { justify-self: start; width: 18px; height: 18px }
  table { width: 100%; margin-bottom: 20px; border-collapse: collapse; text-align: start }
  th, td { padding: 6px 12px; text-align: start }
  details { margin-bottom: 4px; overflow-wrap: anywhere }
  summary { padding: 6px 12px; cursor: pointer; white-space: pre-wrap }
  summary small { margin-inline-end: 10px; color: #67707d }
  .failed summary { color: #c3141c; font-weight: 600 }
  pre { margin: 0; padding: 0 12px 12px; white-space: pre-wrap }
${mapStyles}
  /* Beside the application there is one column. The codes and the drivers come first, then what can be done. */
  @media (max-width: 1050px) {
    main { grid-template-columns: minmax(0, 1fr) }
    main > div { display: contents }
    [aria-label=Actions] { order: 1 }
    [aria-label=Drivers] ~ section { order: 2 }
  }`

/** The desk's page: a form for each action, and empty lists that the page's script fills. */
export const deskPage = (world: World, features: Feature[]) => `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8">
    <meta name="viewport" content="width=device-width">
    <title>Desk</title>
    <style>${styles}</style>
  </head>
  <body>
    <header><h1>Desk</h1> world "${asHtml(world.name)}"</header>
    <main>
      <section aria-label="Actions">${features.map(feature => group(world, feature)).join('')}</section>
      <div>
        ${panelsOf(features, true)}
        <section aria-label="Drivers">
          <h2>Drivers</h2>
          <table>
            <thead><tr><th>Id<th>Name<th>Number<th>Password<th>State<th>Code sent<th>Live link</thead>
            <tbody id="drivers"></tbody>
          </table>
        </section>
        <section aria-label="On the road">
          <h2>On the road</h2>
          <table>
            <thead><tr><th>Name<th>Online for<th>Hours<th>Position<th>Queue<th>Trip</thead>
            <tbody id="road"></tbody>
          </table>
          ${deskMap}
        </section>
        ${panelsOf(features, false)}
        <section aria-label="Log"><h2>Sent by the application, newest first</h2><div id="log"></div></section>
      </div>
    </main>
    <script type="module" src="/desk/page.js"></script>
  </body>
</html>`
