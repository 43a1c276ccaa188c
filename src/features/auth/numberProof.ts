import { useNavigation } from '@react-navigation/native'
import { useEffect, useEffectEvent } from 'react'
import { keepAbove, keptAbove } from '#/core/store/keptForm'
import { phoneTime } from '#/platform/phoneClock'
import type { OtpModel } from './otpVerificationApi'

// The phone may end the page while the driver looks for the code in his messages. After the reload the form that asked
// for the code comes back, and opens again the screen that lay over it. No second code is sent, and the wait until
// the driver can ask for one goes on.

type Phone = { dial_code: string; phone_no: string }

/** How far the driver is in proving his number: he enters the code, or has done so and chooses his password. */
type Stage = 'OtpVerification' | 'ResetPassword'

type NumberProof = { to: string; stage: Stage; since: number; otpModel?: OtpModel }

const ENTRY = 'number proof'

/** In milliseconds. After that the server may no longer know the code, or who has proved his number by it. */
const GOOD_FOR = 10 * 60_000

const numberOf = ({ dial_code, phone_no }: Phone) => dial_code + phone_no

/** The number with only its last four digits readable, which is enough for its owner to recognise it. */
export const maskedNumber = ({ dial_code, phone_no }: Phone) =>
  `${dial_code} ${phone_no.replace(/\d(?=\d{4})/g, '*')}`

/** How far the driver is with this number, if he is still at it, or was at it when the last page ended. */
export function numberProof(phone: Phone): NumberProof | undefined {
  const proof = keptAbove(ENTRY) as NumberProof | undefined
  const isGood = proof?.to === numberOf(phone) && Math.abs(phoneTime() - proof.since) < GOOD_FOR
  return isGood ? proof : undefined
}

export function noteNumberProof(phone: Phone, stage: Stage, otpModel?: OtpModel): void {
  keepAbove(ENTRY, { to: numberOf(phone), stage, since: phoneTime(), otpModel })
}

/**
 * Used by the screen of a stage. It notes that the driver is there, so that a reload leads him back, and forgets it
 * when he leaves.
 */
export function useNumberProof(phone: Phone, stage: Stage, otpModel?: OtpModel): void {
  const navigation = useNavigation()
  const note = useEffectEvent(() => {
    if (numberProof(phone)?.stage !== stage) noteNumberProof(phone, stage, otpModel)
  })
  useEffect(() => {
    note()
    return navigation.addListener('beforeRemove', () => keepAbove(ENTRY, undefined))
  }, [navigation])
}

/** Used by the form that asks for the code. After a reload it opens the screen at which the last page ended. */
export function useReturnToProof(phone: Phone, screens: Partial<Record<Stage, () => void>>): void {
  const open = useEffectEvent(() => {
    const stage = numberProof(phone)?.stage
    if (stage) screens[stage]?.()
  })
  useEffect(() => open(), [])
}
