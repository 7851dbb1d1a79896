import { capitalise } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

const statuses = vocabulary({
  delivered: ['Delivered', 'Imefika', 'success'],
  completed: ['Completed', 'Imekamilika', 'success'],
  sent: ['Sent', 'Imetumwa', 'success'],
  failed: ['Failed', 'Imeshindwa', 'danger'],
  rejected: ['Rejected', 'Imekataliwa', 'danger'],
  pending: ['Pending', 'Inasubiri', 'warning'],
  queued: ['Queued', 'Iko foleni', 'warning'],
  sending: ['Sending', 'Inatumwa', 'warning'],
  draft: ['Draft', 'Rasimu', 'info'],
  scheduled: ['Scheduled', 'Imepangwa', 'info'],
});

/** The pill of a delivery's or a campaign's status. A word that is not listed, in exactly that case, is blue. */
export function statusBadge(status: string | undefined): BadgeLook {
  if (!status) return { label: lang('Unknown', 'Haijulikani'), tone: 'info' };
  const { label, tone = 'info' } = statuses.look(status);
  return { label: capitalise(label), tone };
}
