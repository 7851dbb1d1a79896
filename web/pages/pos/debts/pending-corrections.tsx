/*
 * Lists the payment corrections that wait for a decision, with the recorded values beside the
 * proposed ones. Administrators get approve and reject on each row, and others see the same rows
 * without them. A decision goes to the server through debtAmendAction, and the dashboard is then
 * reloaded so that the figures follow what was decided.
 */
import { PencilLine } from 'lucide-preact';
import { isAdministrator } from '#contract/auth/role-access.ts';
import type { Amendment } from '#contract/pos/pos-records.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { memberName, reloadDashboard } from '../report/pos-data.ts';
import { methodLabel } from '../sales/sale-labels.ts';
import { approvedText } from './correct-payment.tsx';

/** Reloads after a refusal too: a colleague may have decided first. */
async function debtAmendAction({ amendmentId }: Amendment, action: 'approve' | 'reject'): Promise<void> {
  // The action is the last part of the request path, so its two allowed values must match the
  // names of the endpoints.
  await runRequest({
    request: () =>
      companyData.call(`POST /pos/debts/amendments/:amendmentId/${action}`, { params: { amendmentId }, bare: true }),
    success: action === 'approve' ? approvedText() : lang('Correction rejected.', 'Marekebisho yamekataliwa.'),
  });
  // Awaited, so the action's promise settles only after the reload has finished.
  await reloadDashboard();
}

/**
 * Both choices run the same function and differ only in the action they pass. Rejecting is marked
 * as dangerous.
 */
function decisions(amendment: Amendment) {
  return [
    { label: WORDS.approve(), run: () => debtAmendAction(amendment, 'approve') },
    { label: WORDS.reject(), danger: true, run: () => debtAmendAction(amendment, 'reject') },
  ];
}

/**
 * One format for both columns, so that a changed amount or method stands out when they are
 * compared.
 */
const paymentText = (amount: number, method: string) => `${formatMoney(amount)} · ${methodLabel(method)}`;

export function PendingCorrections({ amendments }: { amendments: Amendment[] }) {
  // The list may also hold decided amendments. The filtered list feeds both the rows and the count
  // in the description.
  const pending = amendments.filter(({ status }) => status === 'pending');
  // With nothing waiting the whole card is left out, rather than shown empty.
  if (pending.length === 0) return null;
  return (
    <Card
      id="debtAmendSection"
      icon={PencilLine}
      title={lang('Payment corrections', 'Marekebisho ya malipo')}
      description={`${pending.length} ${lang('awaiting approval', 'yanasubiri idhini')}`}
      flush
    >
      <Table<Amendment>
        id="debtAmendRows"
        cards
        rows={pending}
        rowKey={(row) => row.amendmentId}
        rowActions={isAdministrator(actor.value) ? decisions : undefined}
        columns={[
          textColumn(WORDS.customer(), (row) => row.customerName),
          textColumn(WORDS.receipt(), (row) => row.invoiceNumber, { nowrap: true }),
          textColumn(lang('Recorded', 'Ilivyorekodiwa'), (row) =>
            paymentText(row.originalAmount, row.originalPaymentMethod),
          ),
          textColumn(
            lang('Proposed', 'Inayopendekezwa'),
            (row) => paymentText(row.proposedAmount, row.proposedPaymentMethod),
            {
              strong: true,
              // The reason stands under the proposed values, where the person deciding reads them
              // together.
              detail: (row) => row.reason,
            },
          ),
          textColumn(lang('Submitted by', 'Aliyewasilisha'), (row) => memberName(row.submittedByUserId)),
        ]}
      />
    </Card>
  );
}
