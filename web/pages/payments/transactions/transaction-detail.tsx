/*
 * Shows one payment in a read-only dialog. The row passed in supplies all the facts, so nothing is
 * loaded here and the dialog shows the payment as the caller had it. The search hits and the
 * transaction list both open it, each importing this module on demand.
 */
import type { Transaction } from '#contract/payments/collection.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { channelLabel, methodLabel, statusLook } from '../payment-labels.ts';

/**
 * The amount is shown in the payment's own currency, not restated in shillings as in the summed
 * figures.
 */
export function viewTransactionDetail(row: Transaction) {
  const status = statusLook(row.status);
  // An advance has no invoice behind it, so this flag changes two places together: the label over
  // the document number and the notice that explains how the money is booked.
  const isAdvance = row.type === 'advance';
  return openDialog(() => (
    <Dialog
      title={lang('Payment Details', 'Maelezo ya Malipo')}
      description={row.ref}
      actions={<Badge tone={status.tone}>{status.label}</Badge>}
      footer={<CancelButton>{WORDS.close()}</CancelButton>}
    >
      <Facts
        facts={[
          { label: WORDS.amount(), value: formatMoney(row.amount, row.currencyCode), strong: true },
          { label: WORDS.date(), value: formatCalendarDate(row.date) },
          { label: lang('Payer', 'Mlipaji'), value: row.payer },
          { label: WORDS.phone(), value: formatPhone(row.phone) },
          { label: lang('Gateway', 'Njia ya malipo'), value: channelLabel(row) },
          { label: WORDS.method(), value: methodLabel(row) },
          {
            label: isAdvance ? lang('Advance', 'Malipo ya awali') : WORDS.invoice(),
            value: row.documentNumber,
          },
          { label: lang('Deposited to', 'Yamewekwa kwenye'), value: row.accountName },
        ]}
      />
      {isAdvance && (
        <Notice>
          {lang(
            'This money came without an invoice, so it is in the books as a customer advance.',
            'Fedha hizi zilikuja bila ankara, hivyo ziko vitabuni kama malipo ya awali ya mteja.',
          )}
        </Notice>
      )}
    </Dialog>
  ));
}
