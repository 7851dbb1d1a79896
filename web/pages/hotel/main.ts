/*
 * Starts the hotel module's page by handing the shell its sections, actions, record openers, phone
 * home and banner.
 */
import { startModulePage } from '#shell/start-module-page.tsx';
import { seedRoles } from './frame/access.ts';
import { HOTEL_ACTIONS } from './frame/hotel-actions.ts';
import { HotelBanner } from './frame/hotel-banner.tsx';
import { hotelSections } from './frame/sections.ts';
import { showFolio, showGuest, showReservation } from './open-records.ts';

startModulePage({
  module: 'hotel',
  sections: hotelSections,
  actions: HOTEL_ACTIONS,
  recordOpeners: {
    // Openers receive a bare id and wrap it, because the show functions take an object holding the
    // id.
    reservation: (reservationId) => showReservation({ reservationId }),
    folio: (folioId) => showFolio({ folioId }),
    guest: (guestId) => showGuest({ guestId }),
  },
  // Imported inside the function, so the search code is not loaded until someone searches.
  searchRecords: async (query) => (await import('./frame/search-records.ts')).searchRecords(query),
  phoneHome: {
    section: 'overview',
    load: () => import('./overview/home-figures.ts'),
    rail: ['new-reservation', 'new-guest', 'new-complaint', 'new-task', 'new-ticket'],
  },
  Banner: HotelBanner,
  published: () => import('./published.ts'),
  onReady: seedRoles,
});
