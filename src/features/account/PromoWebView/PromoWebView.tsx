import { useState } from 'react'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { WebPage } from '#/features/account/WebPage'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'

/** Shows HTML that the caller passes in, such as the terms of a promotion. */
export function PromoWebView({ route }: { route: { params: RouteParams['PromoWebView'] } }) {
  const { title, source } = route.params
  const [html] = useState(source ?? '')
  return (
    <MainContainer header={backHeader(title)}>
      <WebPage title={title} source={{ html }} />
    </MainContainer>
  )
}
