import { vocabulary } from '#ui/vocabulary.ts';

/** Stored and printed in English. */
export const shippingMethods = vocabulary({
  'Own Vehicle': ['Own Vehicle', 'Gari Letu'],
  Courier: ['Courier', 'Kampuni ya Vifurushi'],
  'Bus Parcel': ['Bus Parcel', 'Kwa Basi'],
  Motorcycle: ['Motorcycle', 'Bodaboda'],
  'Customer Pickup': ['Customer Pickup', 'Mteja Anachukua'],
});
