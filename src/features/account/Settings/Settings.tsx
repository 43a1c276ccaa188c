/*
 * Draws the menu that leads to the screens of the driver's account, in three parts: the switch of
 * service type, the general entries and the help pages. The general entries are plain data, worked
 * out from the edition and from the company's configuration in the session, and then turned into
 * rows. The help rows share one screen, which is told the page to show.
 */
import { OWNER_DRIVER, OWNER_VEHICLE } from '#/config/codes/Constants'
import type { CompanyConfig } from '#/config/company/CompanyConfig'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Images } from '#/config/look/Images'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { LinkRow } from '#/features/account/rows'
import { Strings } from '#/strings/Strings'
import { SectionTitle } from '#/ui/SectionTitle'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { type StoreProps, WarpperComponent } from '#/ui/screen/WarpperComponent'

/**
 * Taken off its object, `push` is called without a `this`, so it must not come to rely on one.
 */
const { push } = NavigationService

/**
 * An entry that does not apply leaves `false` in its place, and the caller has to skip it. While
 * the configuration is undefined, neither comparison with 'Y' holds, so the language and
 * destination entries are left out and the others stay. The titles also serve as React keys, so no
 * two entries may have the same one.
 */
const generalEntries = (config: CompanyConfig | undefined) => [
  { title: Strings.myprofile, icon: Images.ic_MyProfileIcon, onPress: () => push('PersonalInfo') },
  {
    title: Strings.PersonalDocumentTitle,
    icon: Images.ic_PersonalDocumentIcon,
    onPress: () => push('ViewEditDocumentsDriver', { type: OWNER_DRIVER }),
  },
  {
    title: Strings.VehicleDocuments,
    icon: Images.ic_PersonalDocumentIcon,
    // The same screen as for the driver's own documents; only `type` tells the two apart.
    onPress: () => push('ViewEditDocumentsDriver', { type: OWNER_VEHICLE }),
  },
  {
    title: Strings.BankAccountTitle,
    icon: Images.ic_BankAccountIcon,
    onPress: () => push('EditBankAccount'),
  },
  !EditionConfig.loginWithOTPOnly && {
    title: Strings.Changepassword,
    icon: Images.ic_ChangePasswordIcon,
    onPress: () => push('ChangePassword'),
  },
  config?.signup_config?.multi_language === 'Y' && {
    title: Strings.changelanguage,
    icon: Images.ic_ChangeLanguageIcon,
    onPress: () => push('ChangeLanguage', { edit: true }),
  },
  {
    title: Strings.EmergenyContactsHeader,
    icon: Images.ic_MyProfileIcon,
    onPress: () => push('EmergencyContacts'),
  },
  config?.module_config?.set_destination_enabled === 'Y' && {
    title: Strings.setDestination,
    icon: Images.ic_LocationBlackIcon,
    onPress: () => push('SetDestination'),
  },
]

/**
 * Gives the props that a help row and its page have in common, to be spread into a `LinkRow`. The
 * title is used twice, as the label of the row and as a parameter of the page. The type of
 * `pageName` comes from the route, so a page that the route does not list fails to compile.
 */
const contentPage = (title: string, pageName: RouteParams['CmsPage']['pageName']) => ({
  title,
  onPress: () => push('CmsPage', { title, pageName }),
})

/**
 * `session` comes in as a prop, and the entries are worked out anew on each render, so a changed
 * configuration shows up with the next one.
 */
const SettingsUI = ({ session }: StoreProps) => (
  <MainContainer header={backHeader(Strings.SettingHeaderTitle)}>
    <ScrollContainer>
      <LinkRow
        title={Strings.SwitchServiceType}
        subtitle={Strings.Changeyourservicetype}
        icon={Images.ic_CarBlueIcon}
        hasArrow
        onPress={() => NavigationService.navigate('SwitchServiceType')}
      />
      <SectionTitle title={Strings.GeneralTitle} />
      {generalEntries(session.company_config).map(entry => entry && <LinkRow key={entry.title} {...entry} />)}
      <SectionTitle title={Strings.HELP} />
      <LinkRow
        icon={Images.ic_TermsConditionIcon}
        {...contentPage(Strings.TermsConditions, 'terms_of_use')}
      />
      <LinkRow
        icon={Images.ic_PrivacyPolicyIcon}
        {...contentPage(Strings.PrivacyPolicies, 'privacy_policy')}
      />
      <LinkRow icon={Images.ic_AboutIcon} {...contentPage(Strings.About, 'about_us')} />
    </ScrollContainer>
  </MainContainer>
)

/** The way to all screens of the driver's account. */
export const Settings = WarpperComponent(SettingsUI)
