/*
 * Two countdowns run side by side here, one for the wait between codes and one for a block of the
 * number, next to a count of attempts that is saved per number. On opening, the hook takes up the
 * saved count, any block still running and what is left of the wait. Each click counts first,
 * blocks the number if the limit is reached, and then sends; success restarts the wait while
 * resends remain.
 */
import { useEffectEvent, useLayoutEffect, useState } from 'react'
import { checkFoMaxAttempts } from '#/actions/phoneChecks'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { noteNumberProof, numberProof, useNumberProof } from '#/features/auth/numberProof'
import { otpVerificationApi } from '#/features/auth/otpVerificationApi'
import { phoneTime } from '#/platform/phoneClock'
import {
  blockUser,
  getAuthAttept,
  getRemainingBlockTime,
  saveAuthAttempt,
  unblockUser,
} from '#/rules/authAttempts'
import { useCountdown } from './useCountdown'

type Model = RouteParams['OtpVerification']['model']

const SECOND = 1000

/** Sends another code when the driver asks for one: each after a wait, and only so many for one phone number. */
export function useResend(model: Model, max_attempt: number) {
  const { dial_code, phone_no, otpModel } = model
  const offered = Number(otpModel?.otp_attempt?.max_attempt ?? 2)
  // With `||` a missing, zero or unreadable timeout becomes 45 seconds, whereas the `??` above
  // lets an offer of 0 resends stand.
  const timeout = Number(otpModel?.otp_attempt?.resend_timeout) || 45
  const [attemptCount, setAttemptCount] = useState(0)
  const [isResending, setIsResending] = useState(false)
  const wait = useCountdown()
  const block = useCountdown(() => {
    unblockUser(dial_code, phone_no, true)
    setAttemptCount(0)
  })

  // Takes milliseconds and counts in seconds: with a timeout of 45, 12000 passed leave 33, and
  // 60000 leave 0. A negative value gives the full 45.
  const setTimer = (passed = 0) => wait.start(Math.max(0, timeout - Math.max(0, passed) / SECOND))
  const startBlockingTimer = (length: number) => block.start(length / SECOND)

  const open = useEffectEvent(() => {
    const blockedFor = getRemainingBlockTime(dial_code, phone_no, true)
    setAttemptCount(getAuthAttept(dial_code, phone_no, true))
    const now = phoneTime()
    // Without a noted proof nothing has passed, so the wait starts in full.
    setTimer(now - (numberProof(model)?.since ?? now))
    if (blockedFor) startBlockingTimer(blockedFor)
  })
  // Runs before the screen is first drawn. Otherwise the button would flash up though no resend is offered yet.
  useLayoutEffect(() => open(), [])
  useNumberProof(model, 'OtpVerification', otpModel)

  const onResendClicked = () => {
    if (checkFoMaxAttempts(dial_code, phone_no, true)) return
    const count = attemptCount + 1
    // Saved before the request goes out, so a send that fails uses up an attempt too.
    saveAuthAttempt(dial_code, phone_no, count, true)
    if (count >= max_attempt) startBlockingTimer(blockUser(dial_code, phone_no, true))
    setAttemptCount(count)
    setIsResending(true)
    const finish = () => {
      noteNumberProof(model, 'OtpVerification', otpModel)
      setIsResending(false)
      // With 2 offered, the first resend starts the wait again and the second does not, since none
      // is left.
      if (count < offered) setTimer()
    }
    otpVerificationApi.sendOtp({ phone_number: phone_no, dial_code }, finish, () => setIsResending(false))
  }

  return {
    seconds: wait.seconds,
    resendsLeft: Math.max(0, offered - attemptCount),
    blockedSeconds: block.seconds,
    isResending,
    onResendClicked,
  }
}
