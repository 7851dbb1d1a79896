/*
 * Turns the stored states of campaigns and messages into words and badge colours. A message is
 * judged in two steps: its own status first, then, once that is sent, the delivery report. The key
 * that recipientOutcome gives can be worded again by outcomeLabel, so both must draw on the same
 * two vocabularies.
 */
import type { CampaignRecipient } from '#contract/solvane/bulk.ts';
import { lang } from '#core/language.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

export const sendStatuses = vocabulary({
  sent: ['Sent', 'Imetumwa', 'success'],
  failed: ['Failed', 'Imeshindwa', 'danger'],
  interrupted: ['Interrupted', 'Imekatizwa', 'danger'],
  scheduled: ['Scheduled', 'Imepangwa', 'info'],
  sending: ['Sending', 'Inatumwa', 'info'],
  queued: ['Queued', 'Foleni', 'info'],
  skipped: ['Skipped', 'Imerukwa', 'warning'],
  simulated: ['Not sent (no provider)', 'Haikutoka (mtoa huduma hajaunganishwa)', 'warning'],
  draft: ['Draft', 'Rasimu'],
  cancelled: ['Cancelled', 'Imeghairiwa'],
});

const deliveries = vocabulary({
  delivered: ['Delivered', 'Imefika', 'success'],
  undelivered: ['Not delivered', 'Haikufika', 'danger'],
  pending: ['Awaiting report', 'Inasubiri ripoti', 'info'],
});

/**
 * Delivery keys are looked for first and the rest fall to the send statuses: pending reads
 * "Awaiting report", queued reads "Queued".
 */
export const outcomeLabel = (key: string) =>
  (deliveries.values.some((one) => one === key) ? deliveries : sendStatuses).label(key);

/** Only the carrier's report makes a message delivered. */
export function recipientOutcome({ status, delivery = '', providerState = '' }: CampaignRecipient): {
  key: string;
  badge: BadgeLook;
  note?: string;
} {
  // Before a message is sent there is no report to weigh, so the status itself becomes the key.
  if (status !== 'sent') return { key: status, badge: sendStatuses.look(status) };
  const state = providerState.toUpperCase();
  switch (delivery.toLowerCase()) {
    case 'delivered':
      return { key: 'delivered', badge: deliveries.look('delivered') };
    case 'failed': {
      const refused = lang(
        'Refused — sender name not registered?',
        'Mtandao ulikataa — jina la mtumaji halijasajiliwa?',
      );
      // The provider's state is compared in capitals but shown as it was received.
      return {
        key: 'undelivered',
        badge: deliveries.look('undelivered'),
        note: state.startsWith('SENDING F') ? refused : providerState,
      };
    }
    case 'not_sent': {
      const note =
        state === 'SUPPRESSED'
          ? lang('Test line blocked by the platform', 'Namba ya majaribio iliyozuiwa na mfumo')
          : lang('No SMS provider', 'Mtoa huduma hajaunganishwa');
      // Shares its key with failed deliveries, though the badge has its own words and a milder
      // tone.
      return { key: 'undelivered', badge: { label: lang('Not sent', 'Haikutumwa'), tone: 'warning' }, note };
    }
    // A missing or unfamiliar report lands here: the badge says Sent in the info tone, not the
    // success tone.
    default:
      return {
        key: 'pending',
        badge: { label: sendStatuses.label('sent'), tone: 'info' },
        note: lang('Waiting for delivery report', 'Inasubiri ripoti ya kufika'),
      };
  }
}
