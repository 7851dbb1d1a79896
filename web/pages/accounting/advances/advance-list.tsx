import { FileCheck, Layers, PiggyBank } from 'lucide-preact';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { issueDateColumn, moneyColumn, partyColumn, referenceColumn } from '../documents/document-columns.ts';
import { documentsOfType } from '../documents/document-requests.ts';
import { createAction } from '../frame/create-action.ts';
import { convertAction, viewAdvance } from './advance-actions.ts';
import { advanceFigures, advBalance, advStatusLabel } from './advance-rules.ts';

const advances = documentsOfType('customer_advance');
const figures = partOf(advances, advanceFigures);

function AdvanceKpis() {
  return (
    <KpiStrip>
      <LoadedKpi
        label={lang('Held for customers', 'Yaliyoshikiliwa kwa wateja')}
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

export function View() {
  const title = lang('Paid Advances', 'Malipo ya Awali');
  return (
    <Screen
      id="tab-paid-advances"
      title={title}
      description={lang(
        'Deposits received before delivery. Held as money you owe the customer — not counted as revenue or as a receivable until converted.',
        'Amana zilizopokelewa kabla ya kuwasilisha. Hushikiliwa kama fedha unazodaiwa na mteja — hazihesabiwi kama mapato wala madai hadi zigeuzwe.',
      )}
      mainAction={createAction('openNewAdvanceModal')}
    >
      <AdvanceKpis />
      <RecordList<AccountingDocument>
        id="adv-table"
        label={title}
        source={advances}
        rowKey={(advance) => advance.invoiceId}
        search={false}
        paged={false}
        columns={[
          referenceColumn(WORDS.reference()),
          partyColumn(),
          issueDateColumn(lang('Received', 'Yalipokelewa')),
          moneyColumn(),
          { ...moneyColumn(lang('Applied', 'Yaliyotumika'), 'paidAmount'), phone: 'hidden' },
          amountColumn<AccountingDocument>(WORDS.balance(), advBalance, {
            currency: (advance) => advance.currencyCode,
            strong: true,
          }),
          badgeColumn<AccountingDocument>(WORDS.status(), advStatusLabel),
        ]}
        onRowClick={viewAdvance}
        rowActions={(advance) => [convertAction(advance), { label: WORDS.view(), run: () => viewAdvance(advance) }]}
        empty={lang(
          'No advances recorded yet. Use + Record Advance when a customer pays a deposit before you invoice them.',
          'Bado hakuna malipo ya awali. Tumia + Rekodi Malipo ya Awali mteja anapolipa amana kabla hujampa ankara.',
        )}
      />
    </Screen>
  );
}
