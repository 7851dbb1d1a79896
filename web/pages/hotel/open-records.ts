export const showReservation = async ({ reservationId }: { reservationId: string }) =>
  (await import('./stays/reservation-drawer.tsx')).openReservationDrawer(reservationId);

export const showFolio = async ({ folioId }: { folioId: string }) =>
  (await import('./folios/folio-drawer.tsx')).openFolioDrawer(folioId);

export const showGuest = async ({ guestId }: { guestId: string }) =>
  (await import('./guests/guest-drawer.tsx')).openGuestDrawer(guestId);
