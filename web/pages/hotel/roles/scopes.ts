import { vocabulary } from '#ui/vocabulary.ts';

/** Whether a role keeps its holders to the hotel. */
export const scopes = vocabulary({
  yes: ['Hotel-only', 'Hoteli pekee', 'warning'],
  no: ['Cross-module', 'Moduli zote', 'info'],
});
