import { Users } from 'lucide-preact';
import { render } from 'preact';
import { aggregateTopCustomers } from '#contract/reporting/customer-ranking.ts';
import type { CustomerFigures } from '#contract/reporting/executive-dashboard.ts';
import { lang } from '#core/language.ts';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { fmtTsh } from './overview-formats.ts';
import type { OverviewProps } from './overview-sources.ts';

const CUSTOMERS_SHOWN = 4;

function TopCustomers({ rows, format = fmtTsh }: { rows: CustomerFigures[]; format?: typeof fmtTsh }) {
  const [best] = rows;
  if (!best)
    return (
      <EmptyState compact icon={Users}>
        {lang('No customer data yet.', 'Bado hakuna data ya wateja.')}
      </EmptyState>
    );
  return (
    <>
      {rows.map(({ name, revenue }) => (
        <Progress label={name} value={revenue} max={best.revenue} detail={format(revenue)} />
      ))}
    </>
  );
}

export function TopCustomersCard({ sources }: OverviewProps) {
  return (
    <Card id="dash-top-customers-list" title={lang('Top Customers', 'Wateja Wakubwa')}>
      <Loaded resource={sources.sales ?? sources.invoices}>
        {(sales) => <TopCustomers rows={aggregateTopCustomers(sales, CUSTOMERS_SHOWN).rows} />}
      </Loaded>
    </Card>
  );
}

function renderTopCustomersList(host: Element, rows: CustomerFigures[], format?: typeof fmtTsh) {
  render(<TopCustomers rows={rows} format={format} />, host);
}

Object.assign(globalThis, { VexlaDashTopCustomers: { aggregateTopCustomers, renderTopCustomersList } });
