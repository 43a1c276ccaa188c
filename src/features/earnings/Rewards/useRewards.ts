import { useCallback, useEffect, useMemo, useState } from 'react'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RewardEntry, RewardProgram } from '#/core/records/promotions'
import { driverId } from '#/features/account/signedIn'
import { showNotAvailable } from '#/features/earnings/promotions'
import { Strings } from '#/strings/Strings'
import { type PageSource, pageOf, usePagedList } from '#/ui/lists/usePagedList'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { rewardApi } from './rewardApi'

const loadProgram: Load<RewardProgram | undefined> = (onSuccess, onError) =>
  rewardApi.getActiveReward(
    COMMON_USER_TYPE_DRIVER,
    reply => onSuccess(reply?.reward_program ?? undefined),
    onError,
  )

/** The company's reward program for drivers. If there is none, the screen closes after a notice. */
export function useRewardProgram({ key }: { key: string }) {
  const program = useLoaded(loadProgram)
  const isUnavailable = program.status === 'ready' && !program.data
  useEffect(() => {
    if (isUnavailable)
      showNotAvailable(Strings.MyRewardsHeaderTitle, Strings.reward_not_available_msg, { key })
  }, [isUnavailable, key])
  // Once points are exchanged, the number on the screen is wrong. It must not stay there if the new number cannot be
  // loaded. So the screen takes this count as a `key`, and draws the points anew after each exchange.
  const [redeems, setRedeems] = useState(0)
  return { program, redeems, onRedeemed: () => setRedeems(count => count + 1) }
}

/** The driver's points in a program, and for what he got them. */
export function useRewards({ _id, terms, end_date }: RewardProgram, onRedeemed: () => void) {
  const points = useLoaded(
    useCallback<Load<number>>(
      (onSuccess, onError) =>
        rewardApi.getUserReward(
          { user_id: driverId(), reward_program_id: _id },
          reply => onSuccess(Number(reply?.user_reward?.ponits) || 0),
          onError,
        ),
      [_id],
    ),
  )
  const history = usePagedList(
    useMemo<PageSource<RewardEntry>>(
      () => ({
        ask: ({ start, limit }, onSuccess, onError) =>
          rewardApi.getRewardHistory(
            { user_id: driverId(), start, reward_program_id: _id, limit },
            reply => onSuccess(pageOf(reply?.rewards, reply?.is_last)),
            onError,
          ),
        idOf: entry => entry._id,
      }),
      [_id],
    ),
  )
  const redeem = (activePoints: number) =>
    NavigationService.navigate('RedeemPoints', {
      rewardProgramId: _id,
      terms,
      activePoints,
      expiryDate: end_date,
      onRedeemed,
    })
  return { points, history, redeem }
}
