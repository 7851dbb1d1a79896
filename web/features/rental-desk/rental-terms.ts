import { vocabulary } from '#ui/vocabulary.ts';

export const rentalTypes = vocabulary({
  self_drive: ['Self drive', 'Kujiendesha'],
  with_driver: ['With driver', 'Na dereva'],
  airport_transfer: ['Airport transfer', 'Uwanja wa ndege'],
  safari: ['Safari', 'Safari'],
  corporate: ['Corporate', 'Kampuni'],
});

export const vehicleTypes = vocabulary({
  sedan: ['Saloon', 'Saluni'],
  suv: ['SUV', 'SUV'],
  van: ['Van', 'Vani'],
  pickup: ['Pickup', 'Pikapu'],
  bus: ['Bus', 'Basi'],
  truck: ['Truck', 'Lori'],
});

export const depositMethods = vocabulary({
  mobile_money: ['Mobile money', 'Pesa kwa simu'],
  bank: ['Bank', 'Benki'],
  card: ['Card', 'Kadi'],
  cash: ['Cash', 'Taslimu'],
});

export const identityDocuments = vocabulary({
  driver_license: ['Driving licence', 'Leseni ya udereva'],
  national_id: ['National ID (NIDA)', 'Kitambulisho cha Taifa (NIDA)'],
  passport: ['Passport', 'Pasipoti'],
});
