/** An element's children, as lists by their names. Its attributes are under "$". */
export type XmlTree = { [name: string]: (XmlTree | string)[] | Record<string, string> | undefined }

/** An element without children becomes its text. */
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

/** Reads an XML document, and drops the namespace prefixes of its names. Rejects if the text is not XML. */
export async function readXml(xml: string): Promise<XmlTree> {
  const page = new DOMParser().parseFromString(xml, 'text/xml')
  const fault = page.querySelector('parsererror')
  if (fault) throw new Error(fault.textContent)
  return { [page.documentElement.localName]: [treeOf(page.documentElement)] }
}

/** The element at the end of a path of names. Where several have the same name, the first is taken. */
export const elementAt = (tree: XmlTree | string | undefined, ...path: string[]) =>
  path.reduce((node, name) => {
    const elements = typeof node === 'object' ? node[name] : undefined
    return Array.isArray(elements) ? elements[0] : undefined
  }, tree)

/** The content of a SOAP reply's body. */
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

/** Use this for XML templates. Values are escaped, so that they stay text whatever they contain. */
export const xml = (parts: TemplateStringsArray, ...values: unknown[]): string =>
  String.raw({ raw: parts }, ...values.map(value => escaped(String(value ?? ''))))
