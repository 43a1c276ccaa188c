import { useCallback } from 'react'
import { StatusBar, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { store } from '#/core/store/store'
import { DashboardApi, type DashboardFigures } from '#/net/clients/DashboardApi'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { textStyle } from '#/ui/textStyle'
import { ServiceTabs, type ServiceTabsProps } from './ServiceTabs'

export type TodaySection = DashboardFigures['today_section']

/** What the driver has earned with a service today. Nothing until the server has told. */
export function useTodaySection(service_type_id: number): TodaySection | undefined {
  const load = useCallback<Load<DashboardFigures | undefined>>(
    (...answers) =>
      DashboardApi.getDashboardSectionAPI(
        { driver_id: store.getState().session.user?.id, service_type_id },
        ...answers,
      ),
    [service_type_id],
  )
  return useLoaded(load).data?.today_section
}

type FiguresProps = {
  today_section?: TodaySection
  /** The service's word for its finished jobs. */
  countLabel: string
  /** Shown in place of their number until the server has told it. A blank keeps the height of the line. */
  unknownCount?: string
}

const Figure = ({ value, label }: { value: string | number; label: string }) => (
  <View style={styles.figure}>
    <Text style={styles.value}>{value}</Text>
    <Text style={styles.label}>{label}</Text>
  </View>
)

/** What the driver has earned with a service today, and with how many jobs. */
export const TodayFigures = ({ today_section, countLabel, unknownCount = '\u00A0' }: FiguresProps) => (
  <View style={styles.card}>
    <Figure value={formatAmount(today_section?.total_revenue)} label={Strings.EarningsTitle} />
    <Figure value={today_section?.total_trip ?? unknownCount} label={countLabel} />
  </View>
)

type Props = ServiceTabsProps & FiguresProps

/** A service's panel in the online home: today's figures over its lists of jobs. */
export const ServiceHome = ({ tabs, page, onChangeTab, ...figures }: Props) => (
  <View style={styles.home}>
    <TodayFigures {...figures} />
    <ServiceTabs tabs={tabs} page={page} onChangeTab={onChangeTab} />
  </View>
)

const styles = StyleSheet.create({
  // The home's header floats over the top.
  home: {
    flex: 1,
    paddingTop: (StatusBar.currentHeight ?? 0) + SizeScale.size10 + SizeScale.size80,
    backgroundColor: Colors.Defaultwhite,
  },
  card: {
    flexDirection: 'row',
    marginHorizontal: SizeScale.size16,
    marginBottom: SizeScale.size8,
    padding: SizeScale.size16,
    borderRadius: SizeScale.size12,
    backgroundColor: Colors.PrimaryColor700,
  },
  figure: { flex: 1, alignItems: 'center', gap: SizeScale.size4 },
  // A large amount takes two lines.
  value: { ...textStyle('bold', 22, Colors.Defaultwhite), textAlign: 'center' },
  label: textStyle('regular', 14, Colors.BlackColor200),
})
