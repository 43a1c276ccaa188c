/*
 * Supplies the Spanish wording of messages for running in a browser: camera and location
 * permissions, a second tab or window, payments still on their way, photo uploads, alarms. It is
 * plain data without logic: a screen finds a text by its key, and the literal is checked against
 * `BrowserTexts` while compiling. Some texts carry numbered places such as {0}, which have to be
 * filled before the text is shown. Several entries form sets that describe the stages of one
 * event, so a change to one should be read against its neighbours.
 */
import type { BrowserTexts } from '#/strings/StringTable'

/**
 * `satisfies` compares the literal with `BrowserTexts` but sees only strings, so a lost or
 * misnumbered place still compiles. With 2 and 5, `step_of` reads "Paso 2 de 5"; the two photo
 * progress texts bring their own percent sign, so they take the bare number.
 * `precise_position_needed` and `notifications_off_msg` end in a colon because instructions follow
 * them. Keep apart the texts that let the user leave (`cards_will_tell`, `wallet_will_tell`) and
 * `no_card_saved`, where leaving now loses the card. Likewise `sos_waits` means not yet sent,
 * while `sos_sent_late` reports a finished sending together with the time of the press.
 */
export const browser = {
  camera_unavailable: 'No se puede usar la cámara. Permítela en el navegador o ingresa el código abajo.',
  flash_light: 'Flash',
  more_options: 'Más opciones',
  open_elsewhere_title: 'La aplicación está abierta en otro lugar',
  open_elsewhere_msg:
    'Solo funciona en una pestaña o ventana a la vez. Si la usas aquí, allí se detiene y tu viaje viene contigo.',
  use_here: 'Usar aquí',
  open_in_window: 'Abrir en otra ventana',
  open_in_window_msg: 'La página está abierta en otra ventana. Vuelve aquí cuando hayas terminado allí.',
  page_stays_empty: 'Si la página sigue vacía, ábrela en otra ventana.',
  window_blocked: 'El navegador no abrió la ventana.',
  page_finished: 'Ya terminé',
  card_not_kept: 'Esta tarjeta es válida, pero no se puede guardar.',
  no_payout_this_way: 'Los retiros no se pueden pagar de esta forma.',
  call_not_possible: 'En este momento no se puede llamar. Inténtalo de nuevo.',
  charges_not_read: 'No se pudieron consultar los cargos. Inténtalo de nuevo.',
  still_on_its_way: 'Tu último pago sigue en camino',
  still_on_its_way_msg: '{0}, {1}. Continúa solo si no lo terminaste o si quieres hacer otro.',
  payment_not_known: 'Aún no se sabe si pagaste. Si es así, lo verás en tu billetera.',
  wallet_will_tell: 'Esto toma su tiempo. Puedes continuar: tu billetera te informará del pago.',
  nothing_paid_yet: 'Esto toma su tiempo. Puedes seguir trabajando: todavía no se ha pagado nada.',
  go_on: 'Continuar',
  not_paid_yet: 'Aún sin pagar',
  order_ready: 'Listo',
  for_later: 'Para más tarde',
  toll_added_before: 'Ya se agregó tu peaje anterior de {0}. ¿Agregar otro por el mismo monto?',
  toll_being_added: 'Tu peaje anterior de {0} aún se está agregando. ¿Agregar otro por el mismo monto?',
  toll_missing: 'Es posible que falte tu peaje de {0}. Revisa el monto.',
  nothing_kept_title: 'Tu teléfono no guarda nada',
  nothing_kept_msg:
    'Libera espacio en el teléfono y deja que el navegador guarde los datos de este sitio. Hasta entonces, tendrás que volver a ingresar cada vez que la página se recargue.',
  where_permissions_are:
    'Toca el icono que está antes de la dirección de esta página y luego «Permisos». Si instalaste la aplicación, mantén pulsado su icono y toca «Información de la aplicación» y «Permisos».',
  where_permissions_are_on_iphone:
    'Abre los Ajustes del iPhone. Ubicación: en «Privacidad y seguridad», «Localización», «Sitios web de Safari», elige «Al usar la app» y activa «Ubicación exacta». Luego, en «Safari» (en los iPhone más nuevos está en «Apps»), «Ubicación», elige «Permitir».',
  where_notifications_are_on_iphone: 'Notificaciones: en «Notificaciones», elige esta aplicación.',
  precise_position_needed:
    'Tu teléfono solo indica tu ubicación aproximada. Si estás bajo techo, sal al aire libre. Si no, permite tu ubicación precisa:',
  precise_position_of_tab:
    'Toca el icono que está antes de la dirección de esta página y luego «Permisos», «Ubicación» y «Precisa».',
  precise_position_of_app:
    'Abre tu navegador. En su menú, elige «Configuración», «Configuración de sitios», «Todos los sitios», {0}, «Ubicación» y «Precisa».',
  precise_position_of_browser:
    'Si ya está elegido: en los ajustes del teléfono, elige «Aplicaciones», tu navegador, «Permisos» y «Ubicación», y activa «Usar ubicación precisa».',
  precise_position_on_iphone:
    'En los Ajustes del iPhone, elige «Privacidad y seguridad», «Localización» y «Sitios web de Safari», y activa «Ubicación exacta».',
  notifications_off: 'Las notificaciones están desactivadas',
  notifications_off_msg:
    'No te llega ninguna solicitud con el teléfono bloqueado o mientras usas otra aplicación. Permite las notificaciones:',
  notifications_of_tab:
    'Toca el icono que está antes de la dirección de esta página y luego «Permisos» y «Notificaciones».',
  notifications_of_app:
    'Mantén pulsado el icono de esta aplicación y luego toca «Información de la aplicación» y «Notificaciones».',
  notifications_on_iphone: 'En los Ajustes del iPhone, elige «Notificaciones» y esta aplicación.',
  add_to_home_screen: 'Agrega la aplicación a la pantalla de inicio',
  add_to_home_screen_msg:
    'En el navegador no te llega ninguna solicitud con el iPhone bloqueado o mientras usas otra aplicación. Toca «Compartir» y luego «Agregar a pantalla de inicio». Abre la aplicación desde allí e ingresa una vez más.',
  tap_to_reopen: 'Toca para abrirla de nuevo',
  touch_to_hear: 'Toca la pantalla para oír las solicitudes.',
  step_of: 'Paso {0} de {1}',
  profile_photo: 'Foto de perfil',
  vehicle_photo: 'Foto del vehículo',
  cargo_delivered: 'Entregaste la carga.',
  customer_cancelled_trip: 'El cliente canceló el viaje.',
  photo_not_readable: 'Esta foto no se puede leer aquí. Tómala con la cámara o elige un JPEG.',
  camera_closed_page:
    'Tu teléfono cerró esta página para abrir la cámara y la foto se perdió. Tómala con la aplicación de cámara del teléfono y luego elígela en la galería.',
  photo_on_its_way: 'Enviando la foto: {0} %',
  work_left: 'Todavía tienes trabajo pendiente: {0}.',
  job_lost: 'Uno de tus viajes se canceló o pasó a otro conductor.',
  booking_ahead: 'Tu próxima reserva: {0}.',
  still_online: 'Sigues en línea.',
  offline_after_job:
    'Después de este viaje quedarás fuera de línea. Hasta entonces no recibirás solicitudes nuevas.',
  this_job_lost: 'Este viaje se canceló o pasó a otro conductor.',
  job_waits: 'El otro viaje espera hasta que termines este.',
  hands_full: 'Tienes un viaje y el siguiente ya espera. No hay lugar para un tercero.',
  answer_is_kept: 'Tu respuesta quedó guardada y se enviará en cuanto haya conexión.',
  code_once_more: 'La conexión se cortó antes de que ingresaras. Ingresa un código nuevo para continuar.',
  no_card_saved: 'Esto toma su tiempo. Si sales ahora, no se guarda ninguna tarjeta.',
  cards_will_tell:
    'Esto toma su tiempo. Puedes continuar: tu tarjeta aparecerá en la lista cuando esté guardada.',
  plans_will_tell:
    'Esto toma su tiempo. Puedes continuar: el plan aparecerá en tus suscripciones cuando sea tuyo.',
  code_to_go_on: 'Para continuar, ingresa el código que te enviamos.',
  sos_on_its_way: 'Tu alarma se está enviando.',
  sos_sent: 'Tu alarma fue enviada.',
  sos_waits: 'Tu alarma espera una conexión y se enviará en cuanto la haya.',
  sos_sent_late: 'Tu alarma fue enviada. SOS presionado: {0}.',
  sos_refused: 'Tu alarma fue rechazada: {0}',
  sos_pressed_at: 'SOS presionado: {0}',
  photo_has_stopped: 'La foto se detuvo en {0} %. La conexión es débil.',
  not_sent_yet: 'Aún sin enviar',
  leave_unsent: 'Tus fotos nuevas todavía no se han enviado. ¿Salir sin enviarlas?',
  deletion_waits: 'Tu cuenta se puede eliminar cuando estés desconectado y hayas terminado tu trabajo.',
  registered_before:
    'Ya habías empezado a registrarte. Ingresa el código para continuar. Se mantiene tu primera contraseña.',
} satisfies BrowserTexts
