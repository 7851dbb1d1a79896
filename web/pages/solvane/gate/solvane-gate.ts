/*
 * Gathers the card-number helpers, the camera reader and the device's roster, queue and offline
 * report into one object, without logic of its own.
 */
import { formatCardNumber, isValidCardNumber, parseCard } from '#contract/solvane/card-number.ts';
import { randomUuid } from '#core/uuid.ts';
import { openReader } from './camera-reader.ts';
import { offlineReport, queue, roster } from './device-roster.ts';

export const SolvaneGate = {
  parse: parseCard,
  format: formatCardNumber,
  isValid: isValidCardNumber,
  open: openReader,
  offlineReport,
  clientId: randomUuid,
  queue,
  roster,
};
