import { useNavigation } from '@react-navigation/native'
import { useEffect, useEffectEvent } from 'react'
import { keepAbove, keptAbove } from '#/core/store/keptForm'
import { phoneTime } from '#/platform/phoneClock'
import type { OtpModel } from './otpVerificationApi'

// A phone may end the page while the driver looks for the code in his messages. The form that asked for it comes back by
// itself, and opens again what lay over it: no other code is sent, and none is offered any sooner.

type Phone = { dial_code: string; phone_no: string }

/** Where the owner of a number is: he enters its code, or has done so and chooses his password. */
type Stage = 'OtpVerification' | 'ResetPassword'

type NumberProof = { to: string; stage: Stage; since: number; otpModel?: OtpModel }

const ENTRY = 'number proof'

/** Milliseconds. Later the server may know neither the code nor its owner any more. */
const GOOD_FOR = 10 * 60_000

const numberOf = ({ dial_code, phone_no }: Phone) => dial_code + phone_no

/** So much of a number as its owner needs to know it. */
export const maskedNumber = ({ dial_code, phone_no }: Phone) =>
  `${dial_code} ${phone_no.replace(/\d(?=\d{4})/g, '*')}`

/** How far he has come, if he is still there, or was when the last page ended. */
export function numberProof(phone: Phone): NumberProof | undefined {
  const proof = keptAbove(ENTRY) as NumberProof | undefined
  const isGood = proof?.to === numberOf(phone) && Math.abs(phoneTime() - proof.since) < GOOD_FOR
  return isGood ? proof : undefined
}

export function noteNumberProof(phone: Phone, stage: Stage, otpModel?: OtpModel): void {
  keepAbove(ENTRY, { to: numberOf(phone), stage, since: phoneTime(), otpModel })
}

/** For the screen of a stage: whoever leaves it is not led back there. */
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

/** For the form beneath: opens the screen at which the last page ended. */
export function useReturnToProof(phone: Phone, screens: Partial<Record<Stage, () => void>>): void {
  const open = useEffectEvent(() => {
    const stage = numberProof(phone)?.stage
    if (stage) screens[stage]?.()
  })
  useEffect(() => open(), [])
}
