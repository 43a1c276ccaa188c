/*
 * Shows the driver's notices page by page; a tap on a row opens the full message. The list and the
 * way out both come from `useNotifications`. The header's back button gets the same `leave` that
 * the hook sets for Android's back button, so the two lead to the same place.
 */
import { NavigationService } from '#/core/navigation/NavigationService'
import { LinkRow } from '#/features/account/rows'
import { formatDate } from '#/rules/dates'
import { Strings } from '#/strings/Strings'
import { PagedList } from '#/ui/lists/PagedList'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import type { NotificationRecord } from './notificationApi'
import { useNotifications } from './useNotifications'

/**
 * This is passed as `renderItem` itself, and a list may call that as a plain function, so it
 * should use no hooks.
 */
const NotificationRow = ({ item }: { item: NotificationRecord }) => (
  <LinkRow
    title={item.title}
    subtitle={formatDate(item.date)}
    onPress={() => NavigationService.navigate('NotificationDetails', { text: item.message })}
  />
)

function NotificationListUI() {
  const { list, leave } = useNotifications()
  return (
    <MainContainer header={backHeader(Strings.NotificationsHeaderTitle, leave)}>
      <PagedList
        list={list}
        empty={{ message: Strings.no_notification_found }}
        renderItem={NotificationRow}
      />
    </MainContainer>
  )
}

/** What the company has written to the driver. */
export const Notifications = WarpperComponent(NotificationListUI)
