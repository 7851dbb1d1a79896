/*
 * Shows the money held for customers as a screen with three summary figures and a searchable
 * table. Both parts draw on `heldForCustomers`: `heldRows` turns it into the table's rows, and
 * `advanceFigures` sums up those same rows. Labels, row actions and the detail dialog come from
 * the neighbouring advance modules, so this code mostly decides what goes in which column.
 */
import { FileCheck, Layers, PiggyBank } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { type Held, heldForCustomers } from '#features/held-money/held-books.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { createAction } from '../frame/create-action.ts';
import { advanceActions, viewAdvance } from './advance-actions.tsx';
import { advanceFigures, advStatusLabel, heldRows } from './advance-rules.ts';

/**
 * Derived once at module level and used as the table's source, so a change in the rule of
 * `heldRows` reaches the table and the figures alike.
 */
const advances = partOf(heldForCustomers, heldRows);
/**
 * Built on `advances`, not on the raw books, so the figures cannot count a row that `heldRows` has
 * left out. A search typed into the table does not change them, as they do not read it.
 */
const figures = partOf(advances, advanceFigures);

/**
 * Rows can differ in currency, so the amount columns ask each row's source document for its own.
 */
const currency = ({ holder }: Held) => holder.currencyCode;

/**
 * The three cards read one resource and each picks a single figure from it. The two sums are
 * formatted without a currency argument, unlike the table's amounts, which follow their row.
 */
function AdvanceKpis() {
  return (
    <KpiStrip>
      <LoadedKpi
        label={lang('Held for customers', 'Yaliyoshikiliwa kwa ajili ya wateja')}
        caption={lang('Owed back or to be delivered', 'Yatarejeshwa au kufidiwa kwa bidhaa')}
        icon={PiggyBank}
        tone="warning"
        resource={figures}
        figures={({ held }) => ({ value: formatMoney(held) })}
      />
      <LoadedKpi
        label={lang('Converted to invoices', 'Yaliyogeuzwa kuwa ankara')}
        icon={FileCheck}
        tone="success"
        resource={figures}
        figures={({ converted }) => ({ value: formatMoney(converted) })}
      />
      <LoadedKpi
        label={lang('Open advances', 'Malipo ya awali yaliyopo')}
        icon={Layers}
        resource={figures}
        figures={({ count }) => ({ value: String(count) })}
      />
    </KpiStrip>
  );
}

/**
 * A row's actions come from the same `advanceActions` as the dialog's, but without `leave`, as
 * there is no dialog to close. "View" is added after them, so a row that is used up or
 * confidential, for which that list is empty, still has one entry. Rows are keyed by the source
 * document's id, which must therefore be unique among them.
 */
export function View() {
  const title = lang('Paid Advances', 'Malipo ya Awali');
  return (
    <Screen
      id="tab-paid-advances"
      title={title}
      description={lang(
        'Deposits received before delivery, and what credit notes leave beyond a debt. Held as money you owe the customer — not counted as revenue.',
        'Amana zilizopokelewa kabla ya kufikisha bidhaa au huduma, na salio la hati za krediti baada ya deni. Hushikiliwa kama fedha unazodaiwa na mteja — hazihesabiwi kama mapato.',
      )}
      mainAction={createAction('openNewAdvanceModal')}
    >
      <AdvanceKpis />
      <RecordList<Held>
        id="adv-table"
        label={title}
        source={advances}
        rowKey={({ holder }) => holder.invoiceId}
        search={lang('Search advances…', 'Tafuta malipo ya awali…')}
        columns={[
          textColumn(WORDS.reference(), ({ holder }) => holder.referenceNumber, {
            strong: true,
            nowrap: true,
            // Only a credit note gets a second line under its reference; a deposit is the usual
            // case here and goes unmarked.
            detail: ({ holder }) =>
              holder.documentType === 'credit_note' ? lang('Credit note', 'Hati ya krediti') : undefined,
          }),
          textColumn(WORDS.customer(), ({ holder }) => holder.customerName, { phone: 'subtitle' }),
          dateColumn(lang('Received', 'Yalipokelewa'), ({ holder }) => holder.issueDate),
          amountColumn(WORDS.amount(), ({ held }) => held, { currency }),
          amountColumn(lang('Applied', 'Yaliyotumika'), ({ drawn }) => drawn, { currency, phone: 'hidden' }),
          amountColumn(WORDS.balance(), ({ left }) => left, { currency, strong: true }),
          badgeColumn(WORDS.status(), advStatusLabel),
        ]}
        onRowClick={viewAdvance}
        rowActions={(money) => [...advanceActions(money), { label: WORDS.view(), run: () => viewAdvance(money) }]}
        empty={lang(
          'No advances recorded yet. Use + Record Advance when a customer pays a deposit before you invoice them.',
          'Bado hakuna malipo ya awali. Tumia + Rekodi Malipo ya Awali mteja anapolipa amana kabla hujampa ankara.',
        )}
      />
    </Screen>
  );
}
