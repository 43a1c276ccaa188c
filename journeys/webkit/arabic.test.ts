import { ArabicStrings3 as arabic } from '#/strings/tables/ArabicStrings3'
import { openFromMenu } from '../accountSteps'
import { middleOf } from '../finger'
import { walkFullEdition } from '../fullEdition'
import { expect, journey } from '../journey'
import { choose, restart } from '../languageSteps'
import { openSignedIn } from '../signedIn'
import { button } from '../steps'
import { shortTrip, untilLinked } from '../taxiSteps'
import { takeWebKit } from './takeWebKit'

walkFullEdition()
takeWebKit()

journey('an iPhone shows Arabic from right to left', async ({ page, desk }) => {
  await openSignedIn(page, await desk.driver('ready'))
  await openFromMenu(page, 'Settings', 'Change Language')
  await choose(page, 'العربية')
  await restart(page, arabic.btnOkay, 'rtl')
  await button(page, arabic.GoOnline).click()
  await untilLinked(desk)
  await desk.do('request', shortTrip)
  const [refuse, accept] = [button(page, 'Reject'), button(page, arabic.btnACCEPT)]
  expect((await middleOf(refuse)).x).toBeGreaterThan((await middleOf(accept)).x)
  await accept.click()
  await expect(page.getByRole('button', { name: arabic.arrived.trim() })).toBeVisible()
})
