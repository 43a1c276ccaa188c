/*
 * Shows one of the company's texts in a web view. The page name from the route picks a key of the
 * edition's configuration, and an address found there is opened directly. Without one, the page is
 * requested from the server, which answers with either markup or an address.
 */
import { useCallback } from 'react'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { type ContentPage, settingsApi } from '#/features/account/settingsApi'
import { WebPage } from '#/features/account/WebPage'
import { companyId } from '#/net/clients/fields'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { useLoaded } from '#/ui/screen/useLoaded'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'

/**
 * The `cms_type` whose `page_content` is markup. Any other type is treated as an address.
 */
const HTML = 1

const OWN_ADDRESSES = {
  terms_of_use: 'cms_terms',
  privacy_policy: 'cms_privacy',
  about_us: 'cms_about_us',
} as const

function ServersPage({ title, pageName }: RouteParams['CmsPage']) {
  // `useCallback` keeps the loader's identity while `pageName` stays the same, so a new render
  // does not hand `useLoaded` a different loader.
  const page = useLoaded<ContentPage>(
    useCallback(
      (onSuccess, onError) =>
        settingsApi.getCMSPage({ company_id: companyId(), page_name: pageName }, onSuccess, onError),
      [pageName],
    ),
  )
  return (
    <WhenLoaded loaded={page}>
      {({ cms_type, page_content }) =>
        Number(cms_type) === HTML ? (
          <WebPage title={title} source={{ html: page_content ?? '' }} showsProgress={false} />
        ) : (
          <WebPage title={title} source={{ uri: page_content ?? '' }} />
        )
      }
    </WhenLoaded>
  )
}

/**
 * The company's terms, its privacy policy, or its page "about us": the edition's own page if it has one, otherwise the
 * server's.
 */
export function CmsPage({ route }: { route: { params: RouteParams['CmsPage'] } }) {
  const { title, pageName } = route.params
  // A missing or empty address is falsy and leads to `ServersPage`, so the server is not asked
  // when the edition has its own page.
  const uri = EditionConfig[OWN_ADDRESSES[pageName]]
  return (
    <MainContainer header={backHeader(title)}>
      {uri ? <WebPage title={title} source={{ uri }} /> : <ServersPage title={title} pageName={pageName} />}
    </MainContainer>
  )
}
