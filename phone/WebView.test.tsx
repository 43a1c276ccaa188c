import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { WebView } from './WebView'

const OWN_PAGE = `${location.origin}/phone/package.json`

test.each(['javascript:parent.alert(1)', 'data:text/html,x', 'file:///etc/passwd', '/index.html', ''])(
  'refuses the address "%s"',
  async uri => {
    const onError = vi.fn()
    await render(<WebView title="Page" source={{ uri }} onError={onError} />)
    await expect.poll(() => onError).toHaveBeenCalledOnce()
    expect(document.querySelector('iframe[title="Page"]')).toBeNull()
  },
)

test('an HTML text can read neither our storage nor our page, and we see when it leads back to our site', async () => {
  const html = `<script>
    const reached = [() => localStorage.length, () => parent.document.title].filter(reach => {
      try { reach(); return true } catch { return false }
    })
    location.href = '${OWN_PAGE}?reached=' + reached.length
  </script>`
  const onLoadEnd = vi.fn()
  await render(<WebView title="Page" source={{ html }} onLoadEnd={onLoadEnd} />)
  await expect.poll(() => onLoadEnd).toHaveBeenCalledWith({ url: `${OWN_PAGE}?reached=0` })
})

test.each(['GET', 'POST'] as const)(
  'a page from our own site gets no special rights either, by %s',
  async method => {
    const onLoadEnd = vi.fn()
    const source = { uri: OWN_PAGE, method, body: 'submit=1&remove=2' }
    await render(<WebView title="Page" source={source} onLoadEnd={onLoadEnd} />)
    await expect.poll(() => onLoadEnd).toHaveBeenCalledExactlyOnceWith({ url: '' })
  },
)
