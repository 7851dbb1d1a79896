/*
 * Draws the POS reports page: headline cards above, and below them the corrections, the tabbed
 * lists, the rankings and the stock. View reads the dashboard signal, so a new period or branch
 * redraws the page with a new resource. The cards and the menu cope with missing data and are
 * drawn at once, while Reports needs the full data and is drawn through Loaded. The lists get
 * their rows from Reports, which splits the sales by status.
 */
import { signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { askAndGoTo } from '#shell/links/leaving.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { DebtPayments } from '../debts/debt-payments.tsx';
import { PendingCorrections } from '../debts/pending-corrections.tsx';
import { AutoCancelWindow } from '../desk/auto-cancel-window.tsx';
import { ExpenseList } from '../desk/expense-list.tsx';
import { SaleList } from '../sales/sale-list.tsx';
import { InventoryHealth } from '../stock/inventory-health.tsx';
import { headlineFigures } from './headline-figures.ts';
import { pageMenu } from './page-menu.tsx';
import { dashboard, scopeSummary, type Dashboard } from './pos-data.ts';
import { Rankings } from './rankings.tsx';
import { ScopeFilter } from './scope-filter.tsx';
import './pos-dashboard.css';

/**
 * Held outside the component, so the chosen tab is kept even when Reports is taken down and drawn
 * again for another period.
 */
const reportType = signal<'sales' | 'debts' | 'expenses' | 'pending'>('sales');

/** What a member sells in Accounting is looked for here. */
function withoutSales() {
  // The result is spread into SaleList as its words for an empty list. A member without access to
  // Accounting gets the text alone, with no button to a page that is closed to them.
  const fromTills = lang('Sales from tills show here.', 'Mauzo ya kaunta yanaonekana hapa.');
  if (!hasAppAccess('accounting')) return { empty: fromTills };
  return {
    empty: `${fromTills} ${lang('Your own receipts are in Accounting.', 'Risiti zako mwenyewe ziko kwenye Uhasibu.')}`,
    emptyAction: {
      label: lang('Sales receipts', 'Risiti za mauzo'),
      run: () => askAndGoTo(moduleLink('accounting', { tab: 'sales-receipts' })),
    },
  };
}

function Reports({ data }: { data: Dashboard }) {
  // Pending sales have a tab of their own, and the sales tab takes the rest, voided ones included:
  // of ten sales with two pending, the tabs count 8 and 2. A sale without a status goes to the
  // sales tab, in keeping with isCompleted, which reads a missing status as completed. Rankings
  // still gets the whole list, since it picks out the completed sales itself.
  const waiting = data.sales.filter(({ status }) => status === 'pending');
  const sales = data.sales.filter(({ status }) => status !== 'pending');
  // Reading the signal while drawing subscribes Reports to it, so the assignment in onChange is
  // enough to switch the list.
  const shown = reportType.value;
  return (
    <>
      <PendingCorrections amendments={data.amendments} />
      <Tabs
        label={lang('Report type', 'Aina ya ripoti')}
        value={shown}
        onChange={(chosen) => (reportType.value = chosen)}
        options={[
          { value: 'sales', label: lang('Sales', 'Mauzo'), count: sales.length },
          { value: 'debts', label: lang('Debt payments', 'Malipo ya madeni'), count: data.debtPayments.length },
          { value: 'expenses', label: lang('Expenses', 'Matumizi'), count: data.expenses.length },
          { value: 'pending', label: lang('Pending payment', 'Yanasubiri malipo'), count: waiting.length },
        ]}
      />
      {shown === 'sales' && <SaleList sales={sales} {...withoutSales()} />}
      {shown === 'debts' && <DebtPayments payments={data.debtPayments} />}
      {shown === 'expenses' && <ExpenseList expenses={data.expenses} />}
      {shown === 'pending' && (
        <>
          <SaleList
            sales={waiting}
            empty={lang('No sale is waiting at the cash desk.', 'Hakuna mauzo yanayosubiri dawatini.')}
          />
          <AutoCancelWindow minutes={data.autoCancelMinutes ?? 0} />
        </>
      )}
      <Rankings sales={data.sales} />
      <InventoryHealth balances={data.balances} sales={data.sales} />
    </>
  );
}

export function View() {
  // This is undefined until the resource has loaded; the cards then have no values and the menu
  // has no export.
  const { data } = dashboard.value;
  return (
    <Screen
      title={lang('POS Reports', 'Ripoti za POS')}
      description={scopeSummary()}
      controls={<ScopeFilter />}
      moreActions={[pageMenu(data)]}
    >
      <div class="pos-figures">
        <KpiStrip>
          {headlineFigures(data).map((figure) => (
            <KpiCard key={figure.id} {...figure} />
          ))}
        </KpiStrip>
      </div>
      <Loaded
        resource={dashboard.value}
        failed={lang('Could not load POS reports. ', 'Imeshindwa kupakia ripoti za POS. ')}
      >
        {(loaded) => <Reports data={loaded} />}
      </Loaded>
    </Screen>
  );
}
