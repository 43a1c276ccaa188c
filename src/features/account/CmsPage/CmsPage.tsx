import { useCallback } from 'react'
import type { RouteParams } from '#/app/core/navigation/RouteParams'
import { companyId } from '#/net/clients/fields'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { useLoaded } from '#/ui/screen/useLoaded'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { type ContentPage, settingsApi } from '../settingsApi'
import { WebPage } from '../WebPage'

const HTML = 1

/** The company's terms, its privacy policy, or what it says of itself. */
export function CmsPage({ route }: { route: { params: RouteParams['CmsPage'] } }) {
  const { title, pageName } = route.params
  const page = useLoaded<ContentPage>(
    useCallback(
      (onSuccess, onError) =>
        settingsApi.getCMSPage({ company_id: companyId(), page_name: pageName }, onSuccess, onError),
      [pageName],
    ),
  )
  return (
    <MainContainer header={backHeader(title)}>
      <WhenLoaded loaded={page}>
        {({ cms_type, page_content }) =>
          cms_type === HTML ? (
            <WebPage title={title} source={{ html: page_content ?? '' }} showsProgress={false} />
          ) : (
            <WebPage title={title} source={{ uri: page_content ?? '' }} />
          )
        }
      </WhenLoaded>
    </MainContainer>
  )
}
