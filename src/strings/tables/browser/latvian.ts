/*
 * Holds the Latvian wording for what a driver meets when the app runs in a browser, from blocked
 * windows and missing permissions to alerts that wait for a connection. It is data without logic,
 * checked at compile time against the type it imports. Many keys describe stages of one process,
 * so they need to be read as a group: a toll is added, still being added or possibly missing, and
 * an SOS alert is on its way, waiting, sent, sent late or refused. A text moved to a neighbouring
 * key would tell the driver the wrong state.
 */
import type { BrowserTexts } from '#/strings/StringTable'

/**
 * The iPhone steps quote menu names in English, such as "Location Services", while the steps for
 * other phones and browsers quote Latvian ones; a translator should keep that difference, since
 * the names guide the driver through the settings. Double quotes can stand unescaped because the
 * strings use single quotes. In step_of the dot after {0} marks the ordinal, so 2 and 5 give "2.
 * solis no 5" and the value itself must come without a dot. sos_sent_late repeats the wording of
 * sos_pressed_at, so the two are best changed together.
 */
export const browser = {
  camera_unavailable: 'Kameru nevar izmantot. Atļaujiet to pārlūkā vai ievadiet kodu zemāk.',
  flash_light: 'Zibspuldze',
  more_options: 'Vairāk iespēju',
  open_elsewhere_title: 'Lietotne ir atvērta citur',
  open_elsewhere_msg:
    'Tā vienlaikus darbojas tikai vienā cilnē vai logā. Ja lietosiet to šeit, tur tā apstāsies, un jūsu darbs pāries līdzi.',
  use_here: 'Lietot šeit',
  open_in_window: 'Atvērt atsevišķā logā',
  open_in_window_msg: 'Lapa ir atvērta atsevišķā logā. Kad tur pabeigsiet, atgriezieties šeit.',
  page_stays_empty: 'Ja lapa paliek tukša, atveriet to atsevišķā logā.',
  window_blocked: 'Pārlūks neatvēra logu.',
  page_finished: 'Pabeidzu',
  card_not_kept: 'Šī karte ir derīga, bet to nevar saglabāt.',
  no_payout_this_way: 'Šādā veidā naudu izmaksāt nevar.',
  call_not_possible: 'Pašlaik piezvanīt nevar. Mēģiniet vēlreiz.',
  charges_not_read: 'Neizdevās uzzināt darījuma izmaksas. Mēģiniet vēlreiz.',
  still_on_its_way: 'Jūsu pēdējais maksājums vēl ir ceļā',
  still_on_its_way_msg: '{0}, {1}. Turpiniet tikai tad, ja to nepabeidzāt vai vēlaties veikt vēl vienu.',
  payment_not_known: 'Vēl nav zināms, vai maksājums ir veikts. Ja ir, to redzēsiet maciņā.',
  wallet_will_tell: 'Tas aizņem laiku. Varat turpināt: par maksājumu uzzināsiet maciņā.',
  nothing_paid_yet: 'Tas aizņem laiku. Varat turpināt darbu: vēl nekas nav samaksāts.',
  go_on: 'Turpināt',
  not_paid_yet: 'Vēl nav samaksāts',
  order_ready: 'Gatavs',
  for_later: 'Vēlākam laikam',
  toll_added_before:
    'Jūsu iepriekšējā ceļa nodeva {0} ir pievienota. Vai pievienot vēl vienu par tādu pašu summu?',
  toll_being_added:
    'Jūsu iepriekšējā ceļa nodeva {0} vēl tiek pievienota. Vai pievienot vēl vienu par tādu pašu summu?',
  toll_missing: 'Iespējams, jūsu ceļa nodeva {0} nav pievienota. Pārbaudiet summu.',
  nothing_kept_title: 'Tālrunis neko nesaglabā',
  nothing_kept_msg:
    'Atbrīvojiet vietu tālrunī un ļaujiet pārlūkam glabāt šīs vietnes datus. Līdz tam pēc katras pārlādes būs jāpiesakās no jauna.',
  where_permissions_are:
    'Pieskarieties zīmei pirms šīs lapas adreses, pēc tam "Atļaujas". Ja lietotne ir instalēta, turiet nospiestu tās ikonu un pieskarieties "Informācija par lietotni" un "Atļaujas".',
  where_permissions_are_on_iphone:
    'Atveriet iPhone iestatījumus. Atrašanās vieta: sadaļā "Privacy & Security", "Location Services", "Safari Websites" izvēlieties "While Using the App" un ieslēdziet "Precise Location". Pēc tam sadaļā "Safari" (jaunākos iPhone tā ir sadaļā "Apps"), "Location" izvēlieties "Allow".',
  where_notifications_are_on_iphone: 'Paziņojumi: sadaļā "Notifications" izvēlieties šo lietotni.',
  precise_position_needed:
    'Tālrunis norāda tikai jūsu aptuveno atrašanās vietu. Ja esat zem jumta, izbrauciet ārā. Citādi atļaujiet precīzu atrašanās vietu:',
  precise_position_of_tab:
    'Pieskarieties zīmei pirms šīs lapas adreses, pēc tam "Atļaujas", "Atrašanās vieta" un "Precīza".',
  precise_position_of_app:
    'Atveriet pārlūku. Tā izvēlnē izvēlieties "Iestatījumi", "Vietņu iestatījumi", "Visas vietnes", {0}, "Atrašanās vieta" un "Precīza".',
  precise_position_of_browser:
    'Ja tas jau ir izvēlēts: tālruņa iestatījumos izvēlieties "Lietotnes", savu pārlūku, "Atļaujas" un "Atrašanās vieta", un ieslēdziet "Izmantot precīzu atrašanās vietu".',
  precise_position_on_iphone:
    'iPhone iestatījumos izvēlieties "Privacy & Security", "Location Services" un "Safari Websites", un ieslēdziet "Precise Location".',
  notifications_off: 'Paziņojumi ir izslēgti',
  notifications_off_msg:
    'Kamēr tālrunis ir bloķēts vai lietojat citu lietotni, jūs nesasniedz neviens pieprasījums. Atļaujiet paziņojumus:',
  notifications_of_tab: 'Pieskarieties zīmei pirms šīs lapas adreses, pēc tam "Atļaujas" un "Paziņojumi".',
  notifications_of_app:
    'Turiet nospiestu šīs lietotnes ikonu, pēc tam pieskarieties "Informācija par lietotni" un "Paziņojumi".',
  notifications_on_iphone: 'iPhone iestatījumos izvēlieties "Notifications" un šo lietotni.',
  add_to_home_screen: 'Pievienojiet lietotni sākuma ekrānam',
  add_to_home_screen_msg:
    'Pārlūkā jūs nesasniedz neviens pieprasījums, kamēr iPhone ir bloķēts vai lietojat citu lietotni. Pieskarieties "Share", pēc tam "Add to Home Screen". Atveriet lietotni tur un piesakieties vēlreiz.',
  tap_to_reopen: 'Pieskarieties, lai atvērtu vēlreiz',
  touch_to_hear: 'Pieskarieties ekrānam, lai dzirdētu pieprasījumus.',
  step_of: '{0}. solis no {1}',
  profile_photo: 'Profila fotoattēls',
  vehicle_photo: 'Automašīnas fotoattēls',
  cargo_delivered: 'Jūs veiksmīgi piegādājāt kravu.',
  customer_cancelled_trip: 'Klients atcēla braucienu.',
  photo_not_readable: 'Šo fotoattēlu šeit nevar nolasīt. Uzņemiet to ar kameru vai izvēlieties JPEG.',
  camera_closed_page:
    'Lai atvērtu kameru, tālrunis aizvēra šo lapu, un fotoattēls pazuda. Uzņemiet to tālruņa kameras lietotnē un tad izvēlieties galerijā.',
  photo_on_its_way: 'Nosūta fotoattēlu: {0} %',
  work_left: 'Jums vēl ir nepabeigts darbs: {0}.',
  job_lost: 'Viens no jūsu darbiem ir atcelts vai nodots citam vadītājam.',
  booking_ahead: 'Jūsu nākamais ieplānotais darbs: {0}.',
  still_online: 'Jūs joprojām esat tiešsaistē.',
  offline_after_job: 'Pēc šī darba jūs iziesiet bezsaistē. Līdz tam jaunu pieprasījumu nebūs.',
  this_job_lost: 'Šis darbs ir atcelts vai nodots citam vadītājam.',
  job_waits: 'Otrs darbs pagaidīs, līdz pabeigsiet šo.',
  hands_full: 'Jums ir darbs, un nākamais jau gaida. Trešajam vietas nav.',
  answer_is_kept: 'Jūsu atbilde ir saglabāta un tiks nosūtīta, tiklīdz būs savienojums.',
  code_once_more: 'Savienojums pārtrūka, pirms pieteicāties. Ievadiet jaunu kodu, lai turpinātu.',
  no_card_saved: 'Tas aizņem laiku. Ja tagad aiziesiet, karte netiks saglabāta.',
  cards_will_tell: 'Tas aizņem laiku. Varat turpināt: karte parādīsies sarakstā, kad būs saglabāta.',
  plans_will_tell: 'Tas aizņem laiku. Varat turpināt: plāns parādīsies abonementos, kad tas būs jūsu.',
  code_to_go_on: 'Lai turpinātu, ievadiet kodu, kas jums nosūtīts.',
  sos_on_its_way: 'Jūsu trauksmes signāls tiek sūtīts.',
  sos_sent: 'Jūsu trauksmes signāls ir nosūtīts.',
  sos_waits: 'Jūsu trauksmes signāls gaida savienojumu un tiks nosūtīts, tiklīdz tas būs.',
  sos_sent_late: 'Trauksmes signāls nosūtīts. SOS nospiests: {0}.',
  sos_refused: 'Jūsu trauksmes signāls ir noraidīts: {0}',
  sos_pressed_at: 'SOS nospiests: {0}',
  photo_has_stopped: 'Fotoattēla sūtīšana apstājās pie {0} %. Savienojums ir vājš.',
  not_sent_yet: 'Vēl nav nosūtīts',
  leave_unsent: 'Jūsu jaunie fotoattēli vēl nav nosūtīti. Vai aiziet, tos nenosūtot?',
  deletion_waits: 'Kontu var dzēst, kad būsiet bezsaistē un darbs būs pabeigts.',
  registered_before:
    'Jūs jau iepriekš sākāt reģistrēties. Ievadiet kodu, un turpināsiet no turienes. Paliek jūsu pirmā parole.',
} satisfies BrowserTexts
