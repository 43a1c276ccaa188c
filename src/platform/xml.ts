/** An element's children by name, each with all its occurrences; its attributes stand under "$". */
export type XmlTree = { [name: string]: (XmlTree | string)[] | Record<string, string> | undefined }

/** An element without children is its text. */
function treeOf({ children, attributes, textContent }: Element): XmlTree | string {
  if (!children.length) return textContent.trim()
  const tree: Record<string, (XmlTree | string)[]> = {}
  for (const child of children) {
    const { localName: name } = child
    tree[name] = [...(tree[name] ?? []), treeOf(child)]
  }
  const named = Array.from(attributes).filter(({ name }) => !name.startsWith('xmlns'))
  if (!named.length) return tree
  return { $: Object.fromEntries(named.map(({ localName, value }) => [localName, value])), ...tree }
}

/** Reads a document without the prefixes of its names. Rejects what is no XML. */
export async function readXml(xml: string): Promise<XmlTree> {
  const page = new DOMParser().parseFromString(xml, 'text/xml')
  const fault = page.querySelector('parsererror')
  if (fault) throw new Error(fault.textContent)
  return { [page.documentElement.localName]: [treeOf(page.documentElement)] }
}

/** What stands at the end of a path of names, taking the first element of each. */
export const elementAt = (tree: XmlTree | string | undefined, ...path: string[]) =>
  path.reduce((node, name) => {
    const elements = typeof node === 'object' ? node[name] : undefined
    return Array.isArray(elements) ? elements[0] : undefined
  }, tree)

/** What the body of a SOAP reply holds. */
export async function XmlToObject(xml: string): Promise<Record<string, XmlTree | string | undefined>> {
  const reply = await readXml(xml).catch(error => {
    console.debug(`An error has occurred: ${error}`)
    throw error
  })
  const body = elementAt(reply, 'Envelope', 'Body')
  if (body === undefined) throw new Error('The reply has no body')
  const names = typeof body === 'string' ? [] : Object.keys(body).filter(name => name !== '$')
  return Object.fromEntries(names.map(name => [name, elementAt(body, name)]))
}

const escaped = (text: string) => text.replace(/[&<>"']/g, sign => `&#${sign.charCodeAt(0)};`)

/** For a template of XML: no value can end the element or the attribute that it stands in. */
export const xml = (parts: TemplateStringsArray, ...values: unknown[]): string =>
  String.raw({ raw: parts }, ...values.map(value => escaped(String(value ?? ''))))
