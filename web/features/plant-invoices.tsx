/*
 * Shows a customer's invoices as two figures above a short table. One filtered list, the invoices
 * with a balance above zero, feeds both the count and the balance figure, while the table takes
 * the rows unfiltered, so a settled invoice can be listed without being counted. Without a
 * resource the card asks the visitor to sign in. With one, `Loaded` stands between the resource
 * and the table, and the figures stay undefined until there is data.
 */
import type { PortalInvoice } from '#contract/customer-portal/invoice-requests.ts';
import { currencyCode, sumBy, toAmount } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import type { Resource } from '#core/requests/resource.ts';
import { PlainTable } from '#documents/layouts/plain-table.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { statusWords } from './business-overview/invoice-statuses.ts';
import './plant-invoices.css';

const MOST_LISTED = 8;

/**
 * The filter, the sums and the table column all read the balance through this, so they cannot
 * disagree on an invoice's amount.
 */
const balanceOf = (invoice: PortalInvoice) => toAmount(invoice.balanceAmount);

/** One figure for each currency. */
function balanceTexts(open: PortalInvoice[]): string[] {
  // Amounts in different currencies must not be added up. Balances of 100 and 20 in one currency
  // and 50 in another give two texts, for 120 and for 50, in the order in which the currencies
  // first appear.
  const byCurrency = Map.groupBy(open, (invoice) => currencyCode(invoice.currencyCode));
  // An empty list makes an empty map and so no text at all. The explicit zero keeps the balance
  // card from going blank when nothing is owed.
  return open.length > 0
    ? Array.from(byCurrency, ([code, owed]) => formatMoney(sumBy(owed, balanceOf), code))
    : [formatMoney(0)];
}

function InvoiceTable({ rows }: { rows: PortalInvoice[] }) {
  if (rows.length === 0) {
    return (
      <EmptyState compact>
        {lang('No manufacturing invoices yet for this account.', 'Bado hakuna ankara za uzalishaji kwa akaunti hii.')}
      </EmptyState>
    );
  }
  // The rows keep the order in which they came, and a ninth invoice is left out here although it
  // still counts in the figures. An invoice without a number goes by its id.
  return (
    <div class="plant-invoices">
      <PlainTable
        headers={[lang('Doc', 'Hati'), WORDS.status(), WORDS.balance()]}
        rows={rows
          .slice(0, MOST_LISTED)
          .map((invoice) => [
            invoice.invoiceNumber || invoice.invoiceId,
            invoice.status ? statusWords(invoice.status).label : '',
            formatQuantity(balanceOf(invoice)),
          ])}
      />
    </div>
  );
}

/** What a manufacturer's customer owes. Without `invoices`, nobody is signed in. */
export function PlantInvoices({ invoices }: { invoices: Resource<PortalInvoice[]> | undefined }) {
  // Undefined means that the data is not there, an empty list that nothing is owed. The cards
  // depend on the difference: the first shows no value, the second shows 0.
  const open = invoices?.data?.filter((invoice) => balanceOf(invoice) > 0);
  return (
    <>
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
              'Ingia kwenye portal ya wateja kuona hati zako.',
            )}
          </EmptyState>
        )}
      </Card>
    </>
  );
}
