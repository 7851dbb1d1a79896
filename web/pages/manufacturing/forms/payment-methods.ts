import { vocabulary } from '#ui/vocabulary.ts';

export const paymentMethods = vocabulary({
  Cash: ['Cash', 'Taslimu'],
  'Mobile money': ['Mobile money', 'Pesa kwa simu'],
  'Bank transfer': ['Bank transfer', 'Benki'],
  Card: ['Card', 'Kadi'],
});
