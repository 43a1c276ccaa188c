import { useEffect, useEffectEvent } from 'react'
import { AwsUtils } from '#/platform/AwsUtils'
import { device } from '#/platform/device'

const DELAY = 300

/** The phone's own number without its country code, if the driver lets the application have it. */
async function askOwnNumber(): Promise<string | undefined> {
  try {
    const { phone_number } = await AwsUtils.requestPhoneNumbers()
    const { parsePhoneNumber } = await import('awesome-phonenumber')
    return parsePhoneNumber(phone_number).number?.significant
  } catch {
    return undefined
  }
}

/**
 * Fills in the phone's own number, if the phone knows it. A number that was there already, such as after a reload,
 * stays.
 */
export function usePhoneHint(entered: string, onNumber: (phone: string) => void): void {
  const take = useEffectEvent(onNumber)
  const isEntered = useEffectEvent(() => entered !== '')
  useEffect(() => {
    if (!device.isAndroid || isEntered()) return
    let isOpen = true
    const timer = setTimeout(async () => {
      const phone = await askOwnNumber()
      if (phone && isOpen) take(phone)
    }, DELAY)
    return () => {
      isOpen = false
      clearTimeout(timer)
    }
  }, [])
}
