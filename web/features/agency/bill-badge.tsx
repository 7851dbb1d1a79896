/*
 * Draws a client's billing state as a badge, worded and coloured by billStatuses.
 */
import type { ClientBill } from '#contract/agency/agency.ts';
import { lang } from '#core/language.ts';
import { Badge } from '#ui/display/badge.tsx';
import { billStatuses } from './agency-words.ts';

/** The state of a client's newest bill. */
export function BillBadge({ bills }: { bills: readonly ClientBill[] | undefined }) {
  // Relies on the list being newest first. A missing or empty list draws nothing.
  const [latest] = bills ?? [];
  if (!latest) return null;
  const { label, tone } = billStatuses.look(latest.status);
  return (
    <Badge tone={tone} title={lang('Latest bill', 'Ankara ya karibuni')}>
      {label}
    </Badge>
  );
}
