import type { Transaction } from '#contract/payments/collection.ts';
import { formatCalendarDate } from '#core/dates.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Badge } from '#ui/badge.tsx';
import { Facts } from '#ui/facts.tsx';
import { Notice } from '#ui/notice.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { channelLabel, methodLabel, statusLook } from '../payment-labels.ts';

export function viewTransactionDetail(row: Transaction) {
  const status = statusLook(row.status);
  const isAdvance = row.type === 'advance';
  return openDialog(() => (
    <Dialog
      title={lang('Payment Details', 'Maelezo ya Malipo')}
      description={row.ref}
      actions={<Badge tone={status.tone}>{status.label}</Badge>}
      footer={<CancelButton>{lang('Close', 'Funga')}</CancelButton>}
    >
      <Facts
        facts={[
          { label: lang('Amount', 'Kiasi'), value: formatMoney(row.amount, row.currencyCode), strong: true },
          { label: lang('Date', 'Tarehe'), value: formatCalendarDate(row.date) },
          { label: lang('Payer', 'Mlipaji'), value: row.payer },
          { label: lang('Phone', 'Simu'), value: row.phone },
          { label: lang('Gateway', 'Njia ya malipo'), value: channelLabel(row) },
          { label: lang('Method', 'Njia'), value: methodLabel(row) },
          {
            label: isAdvance ? lang('Advance', 'Malipo ya awali') : lang('Invoice', 'Ankara'),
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
