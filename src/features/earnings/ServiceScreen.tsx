import { type ComponentType, createContext, use, useState } from 'react'
import { ServiceTypeMenu } from '#/jobs/ServiceTypeMenu/ServiceTypeMenu'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { MyTabs } from '#/ui/screen/MyTabs'
import type { TopTabsProps } from '#/ui/screen/TopTabs'

const ChosenService = createContext<number | undefined>(undefined)

export type ServiceProps = { serviceTypeId: number }

function Following({ Tab }: { Tab: ComponentType<ServiceProps> }) {
  const serviceTypeId = use(ChosenService)
  return serviceTypeId === undefined ? null : <Tab serviceTypeId={serviceTypeId} />
}

/** Makes a tab that shows the service chosen in the header. It stays empty until a service is chosen. */
export const serviceTab =
  (Tab: ComponentType<ServiceProps>): ComponentType =>
  () => <Following Tab={Tab} />

/** Tabs that show one service at a time, under a header in which the driver chooses it. */
export function ServiceScreen({ title, tabs }: { title: string } & Pick<TopTabsProps, 'tabs'>) {
  const [service, setService] = useState<number>()
  const menu = { view: { render: () => <ServiceTypeMenu onServiceTypeChanged={setService} /> } }
  return (
    <MainContainer isWide header={{ ...backHeader(title), right: [menu] }}>
      <ChosenService value={service}>
        <MyTabs tabs={tabs} />
      </ChosenService>
    </MainContainer>
  )
}
