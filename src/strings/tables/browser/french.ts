/*
 * Holds the French wording for situations that come with running in a browser: permissions, a
 * second tab or window, lost connections, payments under way and photo uploads. The texts are
 * plain constants, and the compiler checks them against the shared BrowserTexts type. Several
 * belong together as a lead and its instructions: precise_position_needed and
 * notifications_off_msg end in a colon, and the keys for a tab, an installed app or an iPhone give
 * the steps that can follow. The import is needed for types alone and leaves nothing behind at run
 * time.
 */
import type { BrowserTexts } from '#/strings/StringTable'

/**
 * `satisfies` checks the literal against BrowserTexts and still keeps the literal's own type, so a
 * key the type does not know is a compile error. Placeholders are numbered, and their order is
 * part of each text: 2 and 5 turn step_of into "Étape 2 sur 5". In photo_on_its_way the percent
 * sign is already written, so {0} takes a bare number such as 40. Quoted menu names must match
 * what the phone shows, or the driver cannot find them. The curly apostrophe needs no escape,
 * whereas a straight one would end the single-quoted string.
 */
export const browser = {
  camera_unavailable:
    'L’appareil photo est inutilisable. Autorisez-le dans le navigateur ou saisissez le code ci-dessous.',
  flash_light: 'Flash',
  more_options: 'Plus d’options',
  open_elsewhere_title: 'L’application est ouverte ailleurs',
  open_elsewhere_msg:
    'Elle ne fonctionne que dans un onglet ou une fenêtre à la fois. Si vous l’utilisez ici, elle s’arrête là-bas et votre course vous suit.',
  use_here: 'Utiliser ici',
  open_in_window: 'Ouvrir dans une autre fenêtre',
  open_in_window_msg: 'La page est ouverte dans une autre fenêtre. Revenez ici quand vous y aurez terminé.',
  page_stays_empty: 'Si la page reste vide, ouvrez-la dans une autre fenêtre.',
  window_blocked: 'Le navigateur n’a pas ouvert la fenêtre.',
  page_finished: 'J’ai terminé',
  card_not_kept: 'Cette carte est valable, mais elle ne peut pas être enregistrée.',
  no_payout_this_way: 'Les retraits ne peuvent pas être versés de cette façon.',
  call_not_possible: 'L’appel est impossible pour le moment. Réessayez.',
  charges_not_read: 'Les frais n’ont pas pu être consultés. Réessayez.',
  still_on_its_way: 'Votre dernier paiement est encore en cours',
  still_on_its_way_msg:
    '{0}, {1}. Continuez seulement si vous ne l’avez pas terminé ou si vous en voulez un autre.',
  payment_not_known: 'On ne sait pas encore si vous avez payé. Si oui, votre portefeuille vous le dira.',
  wallet_will_tell:
    'Cela prend du temps. Vous pouvez continuer : votre portefeuille vous informera du paiement.',
  nothing_paid_yet: 'Cela prend du temps. Vous pouvez continuer votre travail : rien n’a encore été payé.',
  go_on: 'Continuer',
  not_paid_yet: 'Pas encore payé',
  order_ready: 'Prête',
  for_later: 'Pour plus tard',
  toll_added_before: 'Votre péage précédent de {0} a été ajouté. En ajouter un autre du même montant ?',
  toll_being_added:
    'Votre péage précédent de {0} est encore en cours d’ajout. En ajouter un autre du même montant ?',
  toll_missing: 'Votre péage de {0} manque peut-être. Vérifiez le montant.',
  nothing_kept_title: 'Votre téléphone ne garde rien',
  nothing_kept_msg:
    'Libérez de la place sur le téléphone et laissez le navigateur garder les données de ce site. D’ici là, chaque rechargement vous déconnecte.',
  where_permissions_are:
    'Touchez l’icône devant l’adresse de cette page, puis « Autorisations ». Si vous avez installé l’application, maintenez son icône, puis touchez « Infos sur l’appli » et « Autorisations ».',
  where_permissions_are_on_iphone:
    'Ouvrez les Réglages de l’iPhone. Position : dans « Confidentialité et sécurité », « Service de localisation », « Sites web Safari », choisissez « Lorsque l’app est active » et activez « Position exacte ». Puis dans « Safari » (sous « Apps » sur les iPhone récents), « Position », choisissez « Autoriser ».',
  where_notifications_are_on_iphone: 'Notifications : dans « Notifications », choisissez cette application.',
  precise_position_needed:
    'Votre téléphone n’indique que votre position approximative. Si vous êtes sous un toit, sortez. Sinon, autorisez votre position exacte :',
  precise_position_of_tab:
    'Touchez l’icône devant l’adresse de cette page, puis « Autorisations », « Position » et « Exacte ».',
  precise_position_of_app:
    'Ouvrez votre navigateur. Dans son menu, choisissez « Paramètres », « Paramètres des sites », « Tous les sites », {0}, « Position » et « Exacte ».',
  precise_position_of_browser:
    'Si c’est déjà choisi : dans les paramètres du téléphone, choisissez « Applications », votre navigateur, « Autorisations » et « Position », puis activez « Utiliser la position exacte ».',
  precise_position_on_iphone:
    'Dans les Réglages de l’iPhone, choisissez « Confidentialité et sécurité », « Service de localisation » et « Sites web Safari », puis activez « Position exacte ».',
  notifications_off: 'Les notifications sont désactivées',
  notifications_off_msg:
    'Aucune demande ne vous parvient quand le téléphone est verrouillé ou que vous utilisez une autre application. Autorisez les notifications :',
  notifications_of_tab:
    'Touchez l’icône devant l’adresse de cette page, puis « Autorisations » et « Notifications ».',
  notifications_of_app:
    'Maintenez l’icône de cette application, puis touchez « Infos sur l’appli » et « Notifications ».',
  notifications_on_iphone:
    'Dans les Réglages de l’iPhone, choisissez « Notifications » et cette application.',
  add_to_home_screen: 'Ajoutez l’application à l’écran d’accueil',
  add_to_home_screen_msg:
    'Dans le navigateur, aucune demande ne vous parvient quand l’iPhone est verrouillé ou que vous utilisez une autre application. Touchez « Partager », puis « Sur l’écran d’accueil ». Ouvrez l’application depuis là et reconnectez-vous.',
  tap_to_reopen: 'Touchez pour rouvrir',
  touch_to_hear: 'Touchez l’écran pour entendre les demandes.',
  step_of: 'Étape {0} sur {1}',
  profile_photo: 'Photo de profil',
  vehicle_photo: 'Photo du véhicule',
  cargo_delivered: 'Vous avez livré la marchandise.',
  customer_cancelled_trip: 'Le client a annulé la course.',
  photo_not_readable: 'Cette photo est illisible ici. Prenez-la avec l’appareil photo ou choisissez un JPEG.',
  camera_closed_page:
    'Votre téléphone a fermé cette page pour ouvrir l’appareil photo, et la photo est perdue. Prenez-la avec l’application photo du téléphone, puis choisissez-la dans la galerie.',
  photo_on_its_way: 'Envoi de la photo : {0} %',
  work_left: 'Vous avez encore du travail en cours : {0}.',
  job_lost: 'Une de vos courses a été annulée ou confiée à un autre chauffeur.',
  booking_ahead: 'Votre prochaine réservation : {0}.',
  still_online: 'Vous êtes toujours en ligne.',
  offline_after_job:
    'Vous passerez hors ligne après cette course. D’ici là, vous ne recevrez plus de demandes.',
  this_job_lost: 'Cette course a été annulée ou confiée à un autre chauffeur.',
  job_waits: 'L’autre course attend que vous ayez fini celle-ci.',
  hands_full: 'Vous avez une course, et la suivante attend. Il n’y a pas de place pour une troisième.',
  answer_is_kept: 'Votre réponse est gardée et sera envoyée dès que la connexion reviendra.',
  code_once_more:
    'La connexion s’est interrompue avant la fin de l’identification. Saisissez un nouveau code pour continuer.',
  no_card_saved: 'Cela prend du temps. Si vous partez maintenant, aucune carte n’est enregistrée.',
  cards_will_tell:
    'Cela prend du temps. Vous pouvez continuer : votre carte figurera dans la liste une fois enregistrée.',
  plans_will_tell:
    'Cela prend du temps. Vous pouvez continuer : vos abonnements indiqueront la formule dès qu’elle sera à vous.',
  code_to_go_on: 'Pour continuer, saisissez le code que vous recevez.',
  sos_on_its_way: 'Votre alerte est en cours d’envoi.',
  sos_sent: 'Votre alerte a été envoyée.',
  sos_waits: 'Votre alerte attend une connexion et partira dès qu’il y en aura une.',
  sos_sent_late: 'Votre alerte a été envoyée. Appui sur SOS : {0}.',
  sos_refused: 'Votre alerte a été refusée : {0}',
  sos_pressed_at: 'Appui sur SOS : {0}',
  photo_has_stopped: 'L’envoi de la photo s’est arrêté à {0} %. La connexion est faible.',
  not_sent_yet: 'Pas encore envoyé',
  leave_unsent: 'Vos nouvelles photos n’ont pas encore été envoyées. Partir sans les envoyer ?',
  deletion_waits:
    'Votre compte pourra être supprimé une fois que vous serez hors ligne et votre travail terminé.',
  registered_before:
    'Vous avez déjà commencé à vous inscrire. Saisissez le code pour continuer. Votre premier mot de passe reste valable.',
} satisfies BrowserTexts
