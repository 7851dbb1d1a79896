/*
 * Opens the drawer of a reservation, folio or guest, importing its module on call; a whole record
 * may be passed, since only its id is read.
 */
import { forDialog } from '#ui/overlay/open-dialog.tsx';
export const showReservation = async ({ reservationId }: { reservationId: string }) =>
  (await forDialog(import('./stays/reservation-drawer.tsx')))?.openReservationDrawer(reservationId);

export const showFolio = async ({ folioId }: { folioId: string }) =>
  (await forDialog(import('./folios/folio-drawer.tsx')))?.openFolioDrawer(folioId);

export const showGuest = async ({ guestId }: { guestId: string }) =>
  (await forDialog(import('./guests/guest-drawer.tsx')))?.openGuestDrawer(guestId);
