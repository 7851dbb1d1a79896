/*
 * Shows the scheme's settlements through the shared KindScreen, with three money figures above the
 * list. KindScreen hands the settlements to the figures callback, and netOf adds them up by
 * status. The statuses named there must be spelled as the keys of settlementStatuses, which also
 * feed the filter. No figure names void, so a void settlement is in none of the totals.
 */
import { ClipboardCheck } from 'lucide-preact';
import type { Settlement } from '#contract/farming/scheme.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { statusFilter } from '#ui/table/list-filters.ts';
import { settlementStatuses } from '../scheme-terms.ts';
import { KindScreen } from './kind-list.tsx';
import { settlementKind } from './record-kinds.ts';

/**
 * A settlement without a status is compared as an empty string and adds 0. With 300
 * pending_review, 200 approved and 50 void, the call for the first two statuses formats 500.
 */
function netOf(settlements: readonly Settlement[], ...statuses: string[]): string {
  return formatMoney(sumBy(settlements, ({ status = '', netPayable }) => (statuses.includes(status) ? netPayable : 0)));
}

export function View() {
  return (
    <KindScreen
      kind={settlementKind}
      tab="settlements"
      title={lang('Settlements', 'Malipo ya Wakulima')}
      description={lang(
        'What each graded harvest is worth, less the inputs recovered.',
        'Thamani ya kila mavuno baada ya kukata pembejeo.',
      )}
      form={{ label: lang('Review Settlement', 'Kagua Malipo'), type: 'settlement', icon: ClipboardCheck }}
      emptyAction={false}
      figures={(settlements) => [
        {
          label: lang('Owed to farmers', 'Wanachodai wakulima'),
          value: netOf(settlements, 'pending_review', 'approved'),
          caption: lang('in review or approved', 'yanakaguliwa au yameidhinishwa'),
          tone: 'warning',
        },
        {
          label: lang('Disputed', 'Yenye mgogoro'),
          value: netOf(settlements, 'dispute'),
          caption: lang('held until resolved', 'yamezuiwa hadi yatatuliwe'),
          tone: 'danger',
        },
        {
          label: lang('Paid', 'Yaliyolipwa'),
          value: netOf(settlements, 'paid'),
          caption: lang('all time', 'tangu mwanzo'),
          tone: 'success',
        },
      ]}
      filters={[statusFilter(settlementStatuses.options())]}
      emptyTitle={lang('No settlements yet', 'Bado hakuna malipo')}
      empty={lang('Grading an intake opens its settlement.', 'Kupanga daraja la mavuno hufungua malipo yake.')}
    />
  );
}
