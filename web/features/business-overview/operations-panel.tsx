import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { Gauge } from '#ui/charts/gauge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts, type Fact } from '#ui/display/facts.tsx';
import { Loaded, type Loadable } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { fiscalCompliance, workforce } from './kpi-rules.ts';
import { purchasing, receiptStates } from './module-rules.ts';
import { fmtTsh } from './overview-formats.ts';
import type { Employee, OverviewProps, PurchaseOrder } from './overview-sources.ts';

function purchasingFacts(orders: PurchaseOrder[]): Fact[] {
  const { open, spend, suppliers } = purchasing(orders);
  return [
    { label: lang('Open orders', 'Oda zilizo wazi'), value: open },
    { label: lang('Total spend', 'Jumla ya manunuzi'), value: fmtTsh(spend) },
    { label: lang('Suppliers', 'Wasambazaji'), value: suppliers },
  ];
}

function staffFacts(employees: Employee[]): Fact[] {
  const { count, payroll } = workforce(employees, today());
  return [
    { label: lang('Employees', 'Wafanyakazi'), value: count },
    { label: lang('Monthly payroll', 'Mishahara kwa mwezi'), value: fmtTsh(payroll) },
  ];
}

function receiptFacts(statuses: string[]): Fact[] {
  const { issued, pending, failed, rate } = receiptStates(statuses);
  return [
    { label: lang('Issued', 'Zilizotolewa'), value: issued },
    { label: lang('Pending', 'Zinazosubiri'), value: pending },
    { label: lang('Failed', 'Zilizoshindwa'), value: failed },
    { label: lang('Success rate', 'Kiwango cha mafanikio'), value: rate },
  ];
}

function ModuleCard<Data>({
  title,
  source,
  factsOf,
}: {
  title: string;
  source?: Loadable<Data>;
  factsOf: (data: Data) => Fact[];
}) {
  if (!source) return null;
  return (
    <Card title={title}>
      <Loaded resource={source}>{(data) => <Facts layout="rows" facts={factsOf(data)} />}</Loaded>
    </Card>
  );
}

export function OperationsPanel({ sources }: OverviewProps) {
  return (
    <Grid id="dash-atab-operations" columns={4}>
      <ModuleCard title={lang('Procurement', 'Manunuzi')} source={sources.purchaseOrders} factsOf={purchasingFacts} />
      <ModuleCard
        title={lang('HR & Payroll', 'Wafanyakazi na Mishahara')}
        source={sources.employees}
        factsOf={staffFacts}
      />
      <ModuleCard title={lang('Fiscal Receipts', 'Risiti za TRA')} source={sources.receipts} factsOf={receiptFacts} />
      <Card id="dash-tra-gauge" title={lang('Fiscalized Invoices', 'Ankara Zenye Risiti')}>
        <Loaded resource={sources.billed ?? sources.invoices}>
          {(invoices) => (
            <Gauge
              label={lang('TRA SUCCESS RATE', 'MAFANIKIO YA TRA')}
              value={fiscalCompliance(invoices, today()).rate}
            />
          )}
        </Loaded>
      </Card>
    </Grid>
  );
}
