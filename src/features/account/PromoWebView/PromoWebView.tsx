import { useState } from 'react'
import type { RouteParams } from '#/app/core/navigation/RouteParams'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { WebPage } from '../WebPage'

/** Shows HTML that its caller holds already, such as the terms of a promotion. */
export function PromoWebView({ route }: { route: { params: RouteParams['PromoWebView'] } }) {
  const { title, source } = route.params
  const [html] = useState(source ?? '')
  return (
    <MainContainer header={backHeader(title)}>
      <WebPage title={title} source={{ html }} />
    </MainContainer>
  )
}
