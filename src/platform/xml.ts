/** An element's children by name, each with all its occurrences; its attributes stand under "$". */
export type XmlTree = { [name: string]: (XmlTree | string)[] | undefined }

/** Reads a document without the prefixes of its names. Rejects what is no XML. */
export async function readXml(xml: string): Promise<XmlTree> {
  const { XMLParser } = await import('fast-xml-parser')
  return new XMLParser({
    removeNSPrefix: true,
    parseTagValue: false,
    ignoreAttributes: false,
    attributeNamePrefix: '',
    attributesGroupName: '$',
    isArray: (_name, _path, _isLeaf, isAttribute) => !isAttribute,
  }).parse(xml, true)
}

/** What stands at the end of a path of names, taking the first element of each. */
export const elementAt = (tree: XmlTree | string | undefined, ...path: string[]) =>
  path.reduce((node, name) => (typeof node === 'object' ? node[name]?.[0] : undefined), tree)

/** What the body of a SOAP reply holds. */
export async function XmlToObject(xml: string): Promise<Record<string, XmlTree | string | undefined>> {
  const body = elementAt(await readXml(xml), 'Envelope', 'Body')
  if (body === undefined) throw new Error('The reply has no body')
  const names = typeof body === 'string' ? [] : Object.keys(body).filter(name => name !== '$')
  return Object.fromEntries(names.map(name => [name, elementAt(body, name)]))
}

const escaped = (text: string) => text.replace(/[&<>"']/g, sign => `&#${sign.charCodeAt(0)};`)

/** For a template of XML: no value can end the element or the attribute that it stands in. */
export const xml = (parts: TemplateStringsArray, ...values: unknown[]): string =>
  String.raw({ raw: parts }, ...values.map(value => escaped(String(value ?? ''))))
