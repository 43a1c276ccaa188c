import { ArabicStrings3 as arabic } from '#/strings/tables/ArabicStrings3'
import { openFromMenu } from './accountSteps'
import { walkFullEdition } from './fullEdition'
import { acknowledgeHints, expect, journey } from './journey'
import { UNTIL_WORDS } from './languageSteps'
import { button, expectTold, signIn } from './steps'
import { changeTimers } from './timers'
import { onlineButton } from './workSteps'

walkFullEdition()

const WORDS = /ArabicStrings3/

journey(
  'Arabic is chosen only once its words are there, and no start waits for them',
  async ({ page, desk }) => {
    const direction = (dir: 'ltr' | 'rtl') => expect(page.locator('html')).toHaveAttribute('dir', dir)
    const language = (name: string) => page.getByRole('radio', { name })
    await acknowledgeHints(page, arabic.selectServiceToolTipMsg, arabic.goOnlineToolTipMsg)
    await signIn(page, await desk.driver('ready'))
    await openFromMenu(page, 'Settings', 'Change Language')

    await page.context().setOffline(true)
    await language('العربية').click()
    await expectTold(page, 'Please check your internet connection.')
    await expect(language('English')).toBeChecked()
    await page.context().setOffline(false)
    await language('العربية').click()
    await button(page, 'DONE').click()
    await expect(page.getByText(arabic.languageChangeMsg)).toBeVisible()

    // The driver reloads the page himself, and does not press the button for the restart.
    let release = () => {}
    const isFree = new Promise<void>(resolve => {
      release = resolve
    })
    await page.route(WORDS, route => isFree.then(() => route.continue()))
    await page.reload()
    await expect(onlineButton(page)).toBeVisible()
    await direction('ltr')

    const arrival = page.waitForResponse(WORDS)
    release()
    await (await arrival).finished()
    await onlineButton(page).click()
    await expect(button(page, arabic.Offline)).toBeVisible()
    await direction('rtl')

    await page.addInitScript(changeTimers, UNTIL_WORDS)
    await page.reload()
    await expect(button(page, arabic.Offline)).toBeVisible()
    await direction('rtl')
  },
)
