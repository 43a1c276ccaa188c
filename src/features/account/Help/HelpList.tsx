/*
 * Lists the reasons for asking for help, and opens the issue form for the one that is tapped. The
 * route's params, if there are any, tie the request to a job and are passed on to the form. If the
 * server has no reasons, `useIssueReasons` replaces this screen with the form, so the list is not
 * drawn empty.
 */
import { StyleSheet } from 'react-native'
import { dialCall } from '#/actions/calls'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Images } from '#/config/look/Images'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { LinkRow } from '#/features/account/rows'
import { Strings } from '#/strings/Strings'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { openIssueForm, useIssueReasons } from './useHelp'

/** The reasons for which a driver can ask for help, with a past job or in general. */
export function HelpList({ route }: { route: { params?: RouteParams['HelpList'] } }) {
  const reasons = useIssueReasons(route.params)
  const call = {
    label: Strings.CallTitle,
    image: Images.ic_CallDefaultImage,
    imageStyle: styles.call,
    onPress: () => dialCall(EditionConfig.helpNumber),
  }
  // `right` is set after the spread, so it replaces anything that `backHeader` may have put there.
  // An empty array leaves that side without a button in editions that do not offer the call.
  return (
    <MainContainer
      header={{ ...backHeader(Strings.HELP), right: EditionConfig.showCallOnHelp ? [call] : [] }}
    >
      <WhenLoaded loaded={reasons}>
        {list => (
          <ScrollContainer>
            {list.map((reason, index) => (
              <LinkRow
                // biome-ignore lint/suspicious/noArrayIndexKey: a reason has no id, and the list never changes
                key={index}
                title={reason.issue_title}
                hasArrow
                onPress={() => openIssueForm(reason, route.params)}
              />
            ))}
          </ScrollContainer>
        )}
      </WhenLoaded>
    </MainContainer>
  )
}

const styles = StyleSheet.create({ call: { width: 32, height: 32 } })
