import { currencyCode, sumBy, toAmount } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { createModuleData } from '#core/module-data.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { PlainTable } from '#documents/layouts/plain-table.tsx';
import { Card } from '#ui/card.tsx';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { EmptyState } from '#ui/empty-state.tsx';
import { KpiCard, KpiStrip } from '#ui/kpi-card.tsx';
import { Loaded } from '#ui/loaded.tsx';
import './documents-page.css';

const MOST_LISTED = 8;

const query = new URLSearchParams(location.search);

/** The customer portal, which frames this page, keeps the id plain or inside an object. */
function framingSessionId(): string {
  try {
    const stored = (window.parent !== window && window.parent.localStorage.getItem('vexla-portal-session')) || '';
    const id: unknown = stored.startsWith('{') ? JSON.parse(stored).sessionId : stored;
    return typeof id === 'string' ? id : '';
  } catch {
    return '';
  }
}

const sessionId = query.get('sessionId') || framingSessionId();

const invoices = sessionId
  ? createModuleData().list('GET /portals/customer/invoices', 'invoices', { query: { sessionId } })
  : undefined;

type Invoice = NonNullable<NonNullable<typeof invoices>['data']>[number];

const balanceOf = (invoice: Invoice) => toAmount(invoice.balanceAmount);

/** One figure for each currency. */
function balanceTexts(open: Invoice[]): string[] {
  const byCurrency = Map.groupBy(open, (invoice) => currencyCode(invoice.currencyCode));
  return open.length > 0
    ? Array.from(byCurrency, ([code, owed]) => formatMoney(sumBy(owed, balanceOf), code))
    : [formatMoney(0)];
}

function InvoiceTable({ rows }: { rows: Invoice[] }) {
  if (rows.length === 0) {
    return (
      <EmptyState compact>
        {lang('No manufacturing invoices yet for this account.', 'Bado hakuna ankara za uzalishaji kwa akaunti hii.')}
      </EmptyState>
    );
  }
  return (
    <PlainTable
      headers={[lang('Doc', 'Hati'), WORDS.status(), WORDS.balance()]}
      rows={rows
        .slice(0, MOST_LISTED)
        .map((invoice) => [
          invoice.invoiceNumber || invoice.invoiceId,
          invoice.status ?? '',
          formatQuantity(balanceOf(invoice)),
        ])}
    />
  );
}

export function DocumentsPage() {
  const open = invoices?.data?.filter((invoice) => balanceOf(invoice) > 0);
  return (
    <main class={classNames('plant-documents', query.get('embed') === '1' && 'is-embedded')}>
      <h1>{lang('Manufacturing documents', 'Hati za uzalishaji')}</h1>
      <KpiStrip compact>
        <KpiCard id="kpiOpen" label={lang('Open invoices', 'Ankara zinazodaiwa')} value={open?.length} />
        <KpiCard
          id="kpiBal"
          label={lang('Open balance', 'Salio linalodaiwa')}
          tone="warning"
          value={open && balanceTexts(open).map((text) => <div key={text}>{text}</div>)}
        />
      </KpiStrip>
      <Card id="listHost">
        {invoices ? (
          <Loaded
            resource={invoices}
            failed={lang('Could not load documents right now.', 'Imeshindwa kupakia hati kwa sasa.')}
          >
            {(rows) => <InvoiceTable rows={rows} />}
          </Loaded>
        ) : (
          <EmptyState compact>
            {lang(
              'Sign in to the customer portal to see your documents.',
              'Ingia kwenye tovuti ya wateja kuona hati zako.',
            )}
          </EmptyState>
        )}
      </Card>
    </main>
  );
}
