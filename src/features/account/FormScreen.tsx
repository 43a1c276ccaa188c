import type { ComponentProps } from 'react'
import { FormBody } from '#/ui/forms/FormBody'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'

/** A form under a header that leads back. */
export const FormScreen = ({ title, ...body }: { title: string } & ComponentProps<typeof FormBody>) => (
  <MainContainer header={backHeader(title)}>
    <FormBody {...body} />
  </MainContainer>
)
