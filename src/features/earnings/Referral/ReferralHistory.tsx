/*
 * Lists the people whom a driver has referred, page by page. `referrals` turns the list's wish for
 * a page into a request, usePagedList keeps what has been loaded, and PagedList draws each entry
 * with ReferralRow.
 */
import { StyleSheet, Text, View } from 'react-native'
import { USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import type { ReferralEntry } from '#/core/records/promotions'
import { driverId } from '#/features/account/signedIn'
import { formatDate, getDateFormat } from '#/rules/dates'
import { Strings } from '#/strings/Strings'
import { PagedList } from '#/ui/lists/PagedList'
import { type PageSource, pageOf, usePagedList } from '#/ui/lists/usePagedList'
import { MyNetworkImage } from '#/ui/MyNetworkImage'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { textStyle } from '#/ui/textStyle'
import { ReferralApi } from './ReferralApi'

/**
 * It stands outside of the component, so usePagedList gets the same object at each render.
 */
const referrals: PageSource<ReferralEntry> = {
  // The driver's id is read at each request, not once when the module loads. A reply without
  // `history` counts as a failure. An empty array is truthy, so it goes on as a page without rows.
  ask: ({ start, limit }, onSuccess, onError) =>
    ReferralApi.getReferralHistory(
      { user_id: driverId(), user_type: USER_TYPE_DRIVER, start, limit },
      reply => (reply?.history ? onSuccess(pageOf(reply.history, reply.is_last)) : onError()),
      onError,
    ),
}

const ReferralRow = ({ item }: { item: ReferralEntry }) => (
  <View role="article" style={styles.row}>
    <MyNetworkImage source={{ uri: item.user_image ?? '' }} style={styles.photo} />
    <View style={styles.texts}>
      <View style={styles.line}>
        <Text style={styles.name}>{item.user_name}</Text>
        <Text style={styles.note}>{formatDate(item.refer_date, getDateFormat())}</Text>
      </View>
      <Text style={[styles.note, styles.phone]}>{item.phone_no}</Text>
    </View>
  </View>
)

function ReferralHistoryUI() {
  const list = usePagedList(referrals)
  return (
    <MainContainer header={backHeader(Strings.refer_history)}>
      <PagedList
        list={list}
        empty={{ message: Strings.no_referrals }}
        renderItem={ReferralRow}
        tabIndex={0}
        showsVerticalScrollIndicator={false}
      />
    </MainContainer>
  )
}

/** The people whom the driver has referred. */
export const ReferralHistory = WarpperComponent(ReferralHistoryUI)

/**
 * `name` may shrink, so a long name does not push the date out of the line. `phone` asks for
 * left-to-right writing, so that a number such as +1 555 keeps its order in a right-to-left
 * language.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size12,
    marginHorizontal: SizeScale.size16,
    paddingVertical: 10,
    borderBottomWidth: SizeScale.size1,
    borderColor: Colors.BlackColor50,
  },
  photo: { width: 50, height: 50, borderRadius: 25 },
  texts: { flex: 1, gap: 2 },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: SizeScale.size8 },
  name: { ...textStyle('medium', 16), flexShrink: 1 },
  note: textStyle('regular', 14, Colors.BlackColor700),
  phone: { alignSelf: 'flex-start', writingDirection: 'ltr' },
})
