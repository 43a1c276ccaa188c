import type { DeskAction } from './DeskAction.ts'

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }
const asHtml = (text: string) => text.replace(/[&<>"]/g, sign => entities[sign] ?? sign)

const field = ([name, value]: [string, string]) =>
  `<label>${asHtml(name)}<input name="${asHtml(name)}" value="${asHtml(value)}"></label>`

const form = ({ name, label, fields }: DeskAction) => `
  <form action="/desk/${name}">
    ${Object.entries(fields).map(field).join('')}
    <button>${asHtml(label)}</button>
  </form>`

const styles = `
  body { margin: 0; font: 15px/1.4 system-ui, sans-serif; color: #1c2430; background: #f3f5f8 }
  header { padding: 12px 20px; color: #fff; background: #1c2430 }
  h1 { display: inline; margin: 0 12px 0 0; font-size: 18px }
  main { display: grid; grid-template-columns: 300px 1fr; gap: 20px; padding: 20px }
  h2 { margin: 0 0 8px; font-size: 15px }
  form, details { background: #fff; border-radius: 6px; box-shadow: 0 1px 2px #0002 }
  form { display: grid; gap: 8px; padding: 12px; margin-bottom: 12px }
  label { display: grid; grid-template-columns: 80px 1fr; align-items: center }
  input, button { min-width: 0; padding: 6px 8px; font: inherit }
  details { margin-bottom: 4px; overflow-wrap: anywhere }
  summary { padding: 6px 12px; cursor: pointer; white-space: pre-wrap }
  summary small { margin-inline-end: 10px; color: #67707d }
  .failed summary { color: #c3141c; font-weight: 600 }
  pre { margin: 0; padding: 0 12px 12px; white-space: pre-wrap }
  @media (max-width: 800px) { main { grid-template-columns: 1fr } }`

/** A plain page: the actions as forms, and the list that its script fills. */
export const deskPage = (world: string, actions: DeskAction[]) => `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8">
    <meta name="viewport" content="width=device-width">
    <title>Desk</title>
    <style>${styles}</style>
  </head>
  <body>
    <header><h1>Desk</h1> world "${asHtml(world)}"</header>
    <main>
      <section aria-label="Actions">${actions.map(form).join('')}</section>
      <section aria-label="Log"><h2>Sent by the application, newest first</h2><div id="log"></div></section>
    </main>
    <script type="module" src="/desk/page.js"></script>
  </body>
</html>`
