/*
 * Draws the payments page: a strip of four figures above a searchable, filterable table. The
 * figures come from resources of their own and not from the table's rows, so searching or
 * filtering the table leaves them as they are. Opening a row and exporting the list each load
 * their module at the first use.
 */
import { CalendarCheck, Clock, Download, FileText, Wallet } from 'lucide-preact';
import type { Transaction } from '#contract/payments/collection.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, codeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { collectedDays, owedSums, paymentLinks, transactions } from '../payment-data.ts';
import { channelLabel, methodLabel, statusLook } from '../payment-labels.ts';
import { awaitedOnLinks, collected, collectedThisMonth, collectedToday, owedOnInvoices } from './payment-figures.ts';

/**
 * Used for a click on the row and for its View action, so both open the same dialog. When
 * forDialog gives nothing, nothing opens.
 */
const view = async (row: Transaction) =>
  (await forDialog(import('./transaction-detail.tsx')))?.viewTransactionDetail(row);
/**
 * The rows are those the table holds; saveListed decides whether they suffice or the whole list
 * must be loaded first.
 */
const save = async (rows: readonly Transaction[]) => (await import('./export-payments.ts')).saveListed(rows);

/**
 * Each card waits for its own resource. The two collected figures read the same `collectedDays`,
 * so they come from one set of rows and can't disagree about what was loaded.
 */
function Figures() {
  return (
    <KpiStrip>
      <LoadedKpi
        label={lang('Collected this month', 'Makusanyo ya mwezi huu')}
        icon={Wallet}
        tone="success"
        resource={collectedDays}
        figures={(days) => ({ value: formatMoney(collectedThisMonth(days)) })}
      />
      <LoadedKpi
        label={lang('Pending on links', 'Yanayosubiri kwenye viungo')}
        icon={Clock}
        tone="warning"
        resource={paymentLinks}
        figures={(links) => ({ value: formatMoney(awaitedOnLinks(links)) })}
      />
      <LoadedKpi
        label={lang('Collected today', 'Makusanyo ya leo')}
        icon={CalendarCheck}
        resource={collectedDays}
        figures={(days) => ({ value: formatMoney(collectedToday(days)) })}
      />
      <LoadedKpi
        label={lang('Unpaid invoices', 'Ankara zisizolipwa')}
        icon={FileText}
        tone="highlight"
        resource={owedSums}
        figures={(invoices) => ({ value: formatMoney(owedOnInvoices(invoices)) })}
      />
    </KpiStrip>
  );
}

export function View() {
  return (
    <Screen
      id="tab-transactions"
      title={lang('Payments', 'Malipo')}
      description={lang('Money received from your customers.', 'Fedha zilizopokelewa kutoka kwa wateja wako.')}
      mainAction={{
        label: lang('Record Payment', 'Rekodi Malipo'),
        // Starts the form by the name of its page action, so this module doesn't import it.
        // Renaming the action means changing this string too.
        run: () => runPageAction('openRecordPaymentModal'),
      }}
    >
      <div class="vxmh-repeat">
        <Figures />
      </div>
      <RecordList<Transaction>
        source={transactions}
        rowKey={(row) => row.id}
        search={lang('Search payer or reference…', 'Tafuta mlipaji au kumbukumbu…')}
        searchText={(row) => [row.ref, row.payer, row.phone, row.documentNumber]}
        filters={[
          {
            name: 'source',
            label: lang('Source', 'Chanzo'),
            all: lang('All payments', 'Malipo yote'),
            options: [
              { value: 'gateway', label: lang('Through a gateway', 'Kupitia njia ya malipo') },
              { value: 'manual', label: lang('Recorded by hand', 'Yaliyorekodiwa kwa mkono') },
            ],
            // A payment with no gateway counts as recorded by hand. The two results must stay
            // equal to the option values above, or the filter would match no rows.
            value: (row) => (row.gateway ? 'gateway' : 'manual'),
          },
        ]}
        actions={(rows) => (
          <Button icon={Download} disabled={rows.length === 0} onClick={() => save(rows)}>
            {lang('Export', 'Pakua')}
          </Button>
        )}
        columns={[
          dateColumn(WORDS.date(), (row) => row.date),
          codeColumn(WORDS.reference(), (row) => row.ref),
          textColumn(lang('Payer', 'Mlipaji'), (row) => row.payer, {
            strong: true,
            phone: 'title',
            // The phone number is shown formatted, while the search text above holds it as stored.
            detail: (row) => formatPhone(row.phone),
          }),
          amountColumn(WORDS.amount(), (row) => row.amount, {
            // Cells show each amount in its own currency, but the total runs through `collected`,
            // which restates to shillings and counts a payment that isn't completed as 0. A
            // completed 1,000 and a declined 500, both in shillings, show as two amounts with a
            // total of 1,000.
            currency: (row) => row.currencyCode,
            total: collected,
          }),
          textColumn(lang('Gateway', 'Njia ya malipo'), channelLabel),
          textColumn(WORDS.method(), methodLabel, { nowrap: true }),
          badgeColumn(WORDS.status(), (row) => statusLook(row.status)),
        ]}
        onRowClick={view}
        rowActions={(row) => [{ label: WORDS.view(), run: () => view(row) }]}
        failed={lang('Failed to load transactions', 'Imeshindwa kupakia miamala')}
        empty={lang(
          'No transactions yet. Record a payment or create an invoice to get started.',
          'Bado hakuna miamala. Rekodi malipo au unda ankara ili kuanza.',
        )}
      />
    </Screen>
  );
}
