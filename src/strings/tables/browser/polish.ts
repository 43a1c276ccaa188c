/*
 * Holds the Polish wording for the browser's own situations, such as permissions, notifications, a
 * page opened in another window, and work that goes on while the connection is weak. The object
 * has no behaviour; its shape is checked against BrowserTexts when the code is compiled. The texts
 * about waiting open with the same sentence but promise different things. no_card_saved warns that
 * leaving now means no card is saved, while cards_will_tell, plans_will_tell and wallet_will_tell
 * say that the driver may go on and where the result will appear.
 */
import type { BrowserTexts } from '#/strings/StringTable'

/**
 * The driver is addressed informally, with Ty and its forms capitalised. Polish past tense shows
 * the speaker's or listener's gender, so texts about the driver use impersonal forms such as "nie
 * udało Ci się"; a new text should do the same to fit everyone. Placeholders stand where the
 * grammar allows a bare value: 3 and 4 make step_of "Krok 3 z 4", and 60 makes photo_has_stopped
 * stop at "60 %". In precise_position_of_app, {0} is one step of the menu path, between the list
 * of all sites and the location setting, so it has to name the site as the browser lists it.
 */
export const browser = {
  camera_unavailable: 'Nie można użyć aparatu. Zezwól na niego w przeglądarce albo wpisz kod poniżej.',
  flash_light: 'Lampa',
  more_options: 'Więcej opcji',
  open_elsewhere_title: 'Aplikacja jest otwarta gdzie indziej',
  open_elsewhere_msg:
    'Działa tylko w jednej karcie lub jednym oknie naraz. Jeśli użyjesz jej tutaj, tam się zatrzyma, a Twoje zlecenie przejdzie z Tobą.',
  use_here: 'Użyj tutaj',
  open_in_window: 'Otwórz w osobnym oknie',
  open_in_window_msg: 'Strona jest otwarta w osobnym oknie. Wróć tu, gdy tam skończysz.',
  page_stays_empty: 'Jeśli strona pozostaje pusta, otwórz ją w osobnym oknie.',
  window_blocked: 'Przeglądarka nie otworzyła okna.',
  page_finished: 'Gotowe',
  card_not_kept: 'Ta karta jest ważna, ale nie można jej zapisać.',
  no_payout_this_way: 'W ten sposób nie można wypłacić pieniędzy.',
  call_not_possible: 'Teraz nie można się połączyć. Spróbuj ponownie.',
  charges_not_read: 'Nie udało się sprawdzić opłat. Spróbuj ponownie.',
  still_on_its_way: 'Twoja ostatnia płatność jest jeszcze w drodze',
  still_on_its_way_msg:
    '{0}, {1}. Kontynuuj tylko, jeśli nie udało Ci się jej dokończyć albo chcesz zapłacić jeszcze raz.',
  payment_not_known: 'Nie wiadomo jeszcze, czy płatność przeszła. Jeśli tak, zobaczysz to w portfelu.',
  wallet_will_tell: 'To chwilę potrwa. Możesz kontynuować: o płatności dowiesz się z portfela.',
  nothing_paid_yet: 'To chwilę potrwa. Możesz kontynuować pracę: nic nie zostało jeszcze zapłacone.',
  go_on: 'Kontynuuj',
  not_paid_yet: 'Jeszcze nie zapłacono',
  order_ready: 'Gotowe',
  for_later: 'Na później',
  toll_added_before:
    'Twoja wcześniejsza opłata drogowa {0} została dodana. Dodać jeszcze jedną na tę samą kwotę?',
  toll_being_added:
    'Twoja wcześniejsza opłata drogowa {0} jest jeszcze dodawana. Dodać jeszcze jedną na tę samą kwotę?',
  toll_missing: 'Może brakować Twojej opłaty drogowej {0}. Sprawdź kwotę.',
  nothing_kept_title: 'Telefon niczego nie zapamiętuje',
  nothing_kept_msg:
    'Zwolnij miejsce w telefonie i pozwól przeglądarce przechowywać dane tej witryny. Do tego czasu każde ponowne wczytanie strony Cię wyloguje.',
  where_permissions_are:
    'Dotknij znaku przed adresem tej strony, a potem „Uprawnienia”. Jeśli aplikacja jest zainstalowana, przytrzymaj jej ikonę i dotknij „Informacje o aplikacji” i „Uprawnienia”.',
  where_permissions_are_on_iphone:
    'Otwórz Ustawienia iPhone’a. Lokalizacja: w „Prywatność i ochrona”, „Usługi lokalizacji”, „Witryny Safari” wybierz „Podczas używania aplikacji” i włącz „Dokładne położenie”. Potem w „Safari” (nowsze iPhone’y mają je w „Aplikacje”), „Położenie” wybierz „Pozwól”.',
  where_notifications_are_on_iphone: 'Powiadomienia: w „Powiadomienia” wybierz tę aplikację.',
  precise_position_needed:
    'Telefon podaje tylko Twoją przybliżoną lokalizację. Jeśli jesteś pod dachem, wyjedź na zewnątrz. W innym razie zezwól na dokładną lokalizację:',
  precise_position_of_tab:
    'Dotknij znaku przed adresem tej strony, a potem „Uprawnienia”, „Lokalizacja” i „Dokładna”.',
  precise_position_of_app:
    'Otwórz przeglądarkę. W jej menu wybierz „Ustawienia”, „Ustawienia witryn”, „Wszystkie witryny”, {0}, „Lokalizacja” i „Dokładna”.',
  precise_position_of_browser:
    'Jeśli to już wybrano: w ustawieniach telefonu wybierz „Aplikacje”, swoją przeglądarkę, „Uprawnienia” i „Lokalizacja”, i włącz „Używaj dokładnej lokalizacji”.',
  precise_position_on_iphone:
    'W Ustawieniach iPhone’a wybierz „Prywatność i ochrona”, „Usługi lokalizacji” i „Witryny Safari”, i włącz „Dokładne położenie”.',
  notifications_off: 'Powiadomienia są wyłączone',
  notifications_off_msg:
    'Żadne zlecenie nie dotrze do Ciebie, gdy telefon jest zablokowany albo używasz innej aplikacji. Zezwól na powiadomienia:',
  notifications_of_tab: 'Dotknij znaku przed adresem tej strony, a potem „Uprawnienia” i „Powiadomienia”.',
  notifications_of_app:
    'Przytrzymaj ikonę tej aplikacji, a potem dotknij „Informacje o aplikacji” i „Powiadomienia”.',
  notifications_on_iphone: 'W Ustawieniach iPhone’a wybierz „Powiadomienia” i tę aplikację.',
  add_to_home_screen: 'Dodaj aplikację do ekranu początkowego',
  add_to_home_screen_msg:
    'W przeglądarce żadne zlecenie nie dotrze do Ciebie, gdy iPhone jest zablokowany albo używasz innej aplikacji. Dotknij „Udostępnij”, a potem „Do ekranu początkowego”. Otwórz aplikację stamtąd i zaloguj się jeszcze raz.',
  tap_to_reopen: 'Dotknij, aby otworzyć ponownie',
  touch_to_hear: 'Dotknij ekranu, aby słyszeć zlecenia.',
  step_of: 'Krok {0} z {1}',
  profile_photo: 'Zdjęcie profilowe',
  vehicle_photo: 'Zdjęcie pojazdu',
  cargo_delivered: 'Ładunek został dostarczony.',
  customer_cancelled_trip: 'Klient anulował kurs.',
  photo_not_readable: 'Nie można tu odczytać tego zdjęcia. Zrób je aparatem albo wybierz plik JPEG.',
  camera_closed_page:
    'Telefon zamknął tę stronę, aby otworzyć aparat, i zdjęcie przepadło. Zrób je w aplikacji aparatu, a potem wybierz z galerii.',
  photo_on_its_way: 'Wysyłanie zdjęcia: {0} %',
  work_left: 'Masz jeszcze niedokończoną pracę: {0}.',
  job_lost: 'Jedno z Twoich zleceń odwołano albo oddano innemu kierowcy.',
  booking_ahead: 'Twoja następna rezerwacja: {0}.',
  still_online: 'Nadal jesteś online.',
  offline_after_job:
    'Po tym zleceniu przejdziesz w tryb offline. Do tego czasu nie dostaniesz nowych zleceń.',
  this_job_lost: 'To zlecenie odwołano albo oddano innemu kierowcy.',
  job_waits: 'Drugie zlecenie poczeka, aż skończysz to.',
  hands_full: 'Masz zlecenie, a następne już czeka. Na trzecie nie ma miejsca.',
  answer_is_kept: 'Twoja odpowiedź jest zapisana i zostanie wysłana, gdy tylko będzie połączenie.',
  code_once_more: 'Połączenie zostało przerwane, zanim udało się zalogować. Wpisz nowy kod, aby kontynuować.',
  no_card_saved: 'To chwilę potrwa. Jeśli teraz wyjdziesz, karta nie zostanie zapisana.',
  cards_will_tell: 'To chwilę potrwa. Możesz kontynuować: karta pojawi się na liście, gdy zostanie zapisana.',
  plans_will_tell: 'To chwilę potrwa. Możesz kontynuować: plan pojawi się w abonamentach, gdy będzie Twój.',
  code_to_go_on: 'Aby kontynuować, wpisz kod, który do Ciebie wysłano.',
  sos_on_its_way: 'Twój alarm jest wysyłany.',
  sos_sent: 'Twój alarm został wysłany.',
  sos_waits: 'Twój alarm czeka na połączenie i zostanie wysłany, gdy tylko ono wróci.',
  sos_sent_late: 'Twój alarm został wysłany. SOS naciśnięto: {0}.',
  sos_refused: 'Twój alarm został odrzucony: {0}',
  sos_pressed_at: 'SOS naciśnięto: {0}',
  photo_has_stopped: 'Wysyłanie zdjęcia zatrzymało się na {0} %. Połączenie jest słabe.',
  not_sent_yet: 'Jeszcze nie wysłano',
  leave_unsent: 'Twoje nowe zdjęcia nie zostały jeszcze wysłane. Wyjść bez wysyłania?',
  deletion_waits: 'Konto można usunąć, gdy przejdziesz offline i skończysz pracę.',
  registered_before:
    'Rejestracja została już wcześniej zaczęta. Wpisz kod, aby ją dokończyć. Obowiązuje Twoje pierwsze hasło.',
} satisfies BrowserTexts
