/*
 * Shows the state of contract sales at a glance: four key figures above two short lists of
 * contracts. The figures come from the dashboard resource, the lists from the contracts resource,
 * so the two can arrive at different times. One count falls back on the contract list when the
 * dashboard lacks it. Clicking a contract in either list opens its details.
 */
import { CalendarClock, HandCoins, Handshake, TriangleAlert } from 'lucide-preact';
import type { ServedContract } from '#contract/accounting/instalment-requests.ts';
import { isOpen } from '#contract/accounting/instalment-rules.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { openContract } from './contract/contract-detail.tsx';
import { contracts, dashboard } from './instalment-requests.ts';
import { statuses } from './instalment-terms.ts';

/**
 * Upper limit handed to both lists; the rows themselves are passed uncut.
 */
const MOST_LISTED = 6;

/** A figure that the server does not give is no zero. */
const money = (amount: number | undefined) => (amount === undefined ? undefined : formatMoney(amount));

/**
 * A contract without a position counts as 0 days late. The number doubles as a filter test below,
 * where 0 is falsy and drops the contract.
 */
const daysLate = ({ position }: ServedContract) => position?.daysPastDue ?? 0;

/**
 * Keeps the order of the rows it is given, so sorting is the caller's task. An empty array shows
 * the `empty` text.
 */
function ContractsCard({ title, rows, empty }: { title: string; rows: ServedContract[]; empty: string }) {
  return (
    <Card title={title} flush>
      <ShortList most={MOST_LISTED} empty={empty}>
        {rows.map((contract) => (
          <Item
            key={contract.contractId}
            title={contract.contractNumber}
            detail={`${contract.customerName} · ${contract.title}`}
            trailing={<Badge tone={statuses.look(contract.status).tone}>{statuses.label(contract.status)}</Badge>}
            onClick={() => void openContract(contract)}
          />
        ))}
      </ShortList>
    </Card>
  );
}

/**
 * The late list is filtered and then sorted in descending order: contracts 3, 0 and 12 days late
 * become 12, 3. Both steps make new arrays, so the shared contract list keeps its order for the
 * card of latest contracts.
 */
export function Overview() {
  // Before the contracts have loaded this is an empty list, so both cards show their empty text.
  // The open count is taken from it only when the dashboard gives no `openCount`; a given 0 is
  // used as it is.
  const all = contracts.data ?? [];
  return (
    <>
      <KpiStrip>
        <LoadedKpi
          resource={dashboard}
          label={lang('Still to collect', 'Bado kukusanywa')}
          icon={Handshake}
          figures={({ outstanding, openCount = all.filter(isOpen).length }) => ({
            value: money(outstanding),
            caption: lang(`Open contracts: ${openCount}`, `Mikataba inayoendelea: ${openCount}`),
          })}
        />
        <LoadedKpi
          resource={dashboard}
          label={lang('Overdue', 'Yaliyochelewa')}
          icon={TriangleAlert}
          tone="danger"
          figures={({ arrears, overdue = [] }) => ({
            value: money(arrears),
            caption: lang(`Late contracts: ${overdue.length}`, `Mikataba iliyochelewa: ${overdue.length}`),
          })}
        />
        <LoadedKpi
          resource={dashboard}
          label={lang('Due within 7 days', 'Ndani ya siku 7')}
          icon={CalendarClock}
          tone="warning"
          figures={({ dueThisWeek }) => ({ value: money(dueThisWeek) })}
        />
        <LoadedKpi
          resource={dashboard}
          label={lang('Collected this month', 'Makusanyo ya mwezi huu')}
          icon={HandCoins}
          tone="success"
          figures={({ collectedThisMonth }) => ({ value: money(collectedThisMonth) })}
        />
      </KpiStrip>
      <Grid align="start">
        <ContractsCard
          title={lang('Latest contracts', 'Mikataba ya karibuni')}
          rows={all}
          empty={lang('No contracts yet.', 'Bado hakuna mkataba.')}
        />
        <ContractsCard
          title={lang('Longest overdue', 'Iliyochelewa zaidi')}
          rows={all.filter(daysLate).toSorted((first, second) => daysLate(second) - daysLate(first))}
          empty={lang('Nobody is behind.', 'Hakuna aliyechelewa.')}
        />
      </Grid>
    </>
  );
}
