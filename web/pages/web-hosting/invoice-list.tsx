import type { AccountInvoice } from '#contract/hosting/account-requests.ts';
import { toAmount } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/request.ts';
import { openExternal } from '#core/safe-url.ts';
import { statusLook } from '#features/hosting-billing/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { toast } from '#ui/toast.tsx';
import { byMember, dayOf, hosting, invoices, isPayable } from './account.ts';

const idOf = (invoice: AccountInvoice) => Number(invoice.id ?? invoice.invoiceid) || 0;

async function payInvoice(whmcsInvoiceId: number) {
  const result = await hosting.call('POST /web-hosting/sso', {
    body: { ...byMember(), destination: 'invoice', whmcsInvoiceId },
  });
  if (!result.ok)
    toast(
      failureText(result, {
        opening: lang('Could not open payment link: ', 'Imeshindwa kufungua kiungo cha malipo: '),
      }),
      'error',
    );
  else if (!openExternal(result.data.redirectUrl))
    toast(lang('No payment link returned', 'Hakuna kiungo cha malipo'), 'error');
}

export function View() {
  return (
    <Screen title={lang('Billing', 'Malipo')}>
      <RecordList<AccountInvoice>
        source={invoices}
        rowKey={(invoice) => String(idOf(invoice))}
        failed={lang('Could not load invoices', 'Imeshindwa kupakia ankara')}
        empty={lang('No invoices yet.', 'Bado hakuna ankara.')}
        columns={[
          textColumn(WORDS.invoice(), (invoice) => `${WORDS.invoice()} #${idOf(invoice) || '—'}`, { strong: true }),
          dateColumn(lang('Due', 'Inadaiwa'), (invoice) => dayOf(invoice.duedate)),
          amountColumn(WORDS.total(), (invoice) => toAmount(invoice.total), {
            currency: (invoice) => invoice.currencycode,
          }),
          badgeColumn(WORDS.status(), (invoice) => statusLook(invoice.status)),
        ]}
        rowActions={(invoice) => [
          isPayable(invoice) &&
            idOf(invoice) > 0 && { label: lang('Pay', 'Lipa'), run: () => payInvoice(idOf(invoice)) },
        ]}
      />
    </Screen>
  );
}
