/*
 * Tries a token in two ways on one page: a typed code is turned down while the camera is refused,
 * then the QR code is read once the camera is allowed. The switch and the token are set at the
 * desk before the driver starts work.
 */
import { SHOWN_TOKEN } from './camera'
import { expect, journey } from './journey'
import { button, expectTold } from './steps'
import { startWork } from './taxiSteps'
import { takeWholeBrowser } from './wholeBrowser'

takeWholeBrowser()

journey(
  'a token is typed while the camera is refused, and read from its QR code once it is allowed',
  async ({ page, phone, desk }) => {
    await desk.do('configure', { tm_002: 'Y' })
    await desk.do('token', { token: SHOWN_TOKEN, to: 'Ferry Terminal' })
    await startWork(page, desk)
    const openScanner = async () => {
      await button(page, 'Token Booking, Street Pickup').click()
      await button(page, 'Token Booking').click()
    }

    await openScanner()
    await expect(page.getByText('The camera cannot be used')).toBeVisible()
    await page.getByLabel('Enter the 4-digit code').fill('1234')
    await button(page, 'SUBMIT').click()
    await expectTold(page, 'Invalid QR Token')
    await button(page, 'Back').click()

    await phone.grantPermissions(['geolocation', 'camera'])
    const readers: string[] = []
    // Listens before the scanner opens again, since a request that has passed cannot be noted
    // afterwards.
    page.on('request', request => request.url().includes('zxing_reader') && readers.push(request.url()))
    await openScanner()
    await expect(button(page, 'COMPLETE')).toBeVisible()
    await expect(page.getByText(/Ferry Terminal/).first()).toBeVisible()
    // Keeps the readers loaded from another origin than the page's own. None may remain, and a
    // failure would show their addresses.
    expect(readers.filter(address => !address.startsWith(new URL(page.url()).origin))).toEqual([])
    expect(await desk.panel('Tokens')).toMatchObject([[SHOWN_TOKEN, 'Ferry Terminal', 5001, {}]])
    expect(await (await phone.request.get(`/tokens/${SHOWN_TOKEN}`)).text()).toMatch(/^<svg/)
  },
)
