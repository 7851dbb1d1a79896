/*
 * Holds the wording that the omnichannel screens share, and the badge that turns a state into a
 * label and a colour.
 */
import { lang } from '#core/language.ts';
import { Badge } from '#ui/display/badge.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

export const omniTitle = () => lang('Omnichannel', 'Majukwaa yote');
export const nothingYet = () => lang('Nothing here yet.', 'Bado hakuna kitu hapa.');

/**
 * One vocabulary serves whole campaigns in the list and single slots in the editor, so a changed
 * word or tone shows in both.
 */
export const omniStates = vocabulary({
  draft: ['Draft', 'Rasimu'],
  partial: ['Partly approved', 'Imeidhinishwa kwa sehemu', 'warning'],
  approved: ['Approved', 'Imeidhinishwa', 'success'],
  skipped: ['Skipped', 'Imerukwa'],
  failed: ['Failed', 'Imeshindwa', 'danger'],
  ok: ['Ready', 'Tayari', 'success'],
  review: ['Review', 'Kagua', 'warning'],
  missing: ['Needs media', 'Inahitaji picha', 'danger'],
});

/**
 * A state that is undefined is shown as a draft.
 */
export function StateBadge({ state = 'draft' }: { state?: string | undefined }) {
  const { label, tone } = omniStates.look(state);
  return <Badge tone={tone}>{label}</Badge>;
}
