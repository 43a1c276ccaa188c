/*
 * Shows the driver's past exchanges of points as a paged list. `redeems` asks rewardApi for a
 * page, usePagedList holds the result, and RedeemRow hands each entry to the shared EntryRow.
 */
import type { RedeemEntry } from '#/core/records/promotions'
import { driverId } from '#/features/account/signedIn'
import { telling } from '#/features/earnings/earningApis'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { PagedList } from '#/ui/lists/PagedList'
import { type PageSource, pageOf, usePagedList } from '#/ui/lists/usePagedList'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { rewardApi } from './rewardApi'
import { cardsStyle, EntryRow } from './rewardParts'

const redeems: PageSource<RedeemEntry> = {
  // A reply without `redeems` still goes to onSuccess, whereas the referral history treats such a
  // reply as a failure.
  ask: ({ start, limit }, onSuccess, onError) =>
    rewardApi.getRedeemHistory(
      { user_id: driverId(), start, limit },
      reply => onSuccess(pageOf(reply?.redeems, reply?.is_last)),
      telling(onError),
    ),
}

const RedeemRow = ({ item }: { item: RedeemEntry }) => (
  <EntryRow
    title={Strings.formatString(Strings.n_points_redeem, item.redeem_points)}
    date={item.created_date}
    value={formatAmount(item.redeem_value)}
  />
)

/** The points that the driver has exchanged for money. */
export function RedeemHistory() {
  // The list takes just the padding from cardsStyle, and applies it to the sides, because each
  // EntryRow brings its own space above and below.
  const list = usePagedList(redeems)
  return (
    <MainContainer header={backHeader(Strings.redeem_history)}>
      <PagedList
        list={list}
        empty={{ message: Strings.no_redeem_history }}
        renderItem={RedeemRow}
        contentContainerStyle={{ paddingHorizontal: cardsStyle.padding }}
      />
    </MainContainer>
  )
}
