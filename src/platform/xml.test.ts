/*
 * Feeds text to the XML helpers and checks both directions: what they read from a reply, and that
 * values put into a template cannot add elements.
 */
import { expect, test } from 'vitest'
import { elementAt, readXml, XmlToObject, xml } from './xml'

// `VaultId` has no children, so it becomes its text and its `kind` is dropped, while `Status`
// keeps its `code` under "$".
test('reads the body of a SOAP reply without namespace prefixes, and keeps digits as text', async () => {
  const reply = `<s:Envelope xmlns:s="urn:s"><s:Body id="1"><n:Answer xmlns:n="urn:n">
    <n:Status code="7"><n:VaultId kind="card">007</n:VaultId></n:Status></n:Answer></s:Body></s:Envelope>`
  expect(await XmlToObject(reply)).toEqual({ Answer: { Status: [{ $: { code: '7' }, VaultId: ['007'] }] } })
})

test.each(['Bad gateway', '<Envelope><Body></Envelope>', '<Envelope/>'])('"%s" is no SOAP reply', text =>
  expect(XmlToObject(text)).rejects.toThrow(),
)

test('a value with XML in it stays a value', async () => {
  const password = 'a</Password><Admin>1</Admin><Password>&'
  const text = xml`<Account><Password>${password}</Password></Account>`
  expect(new DOMParser().parseFromString(text, 'text/xml').documentElement.textContent).toBe(password)
  expect(elementAt(await readXml(text), 'Account', 'Admin')).toBeUndefined()
})
