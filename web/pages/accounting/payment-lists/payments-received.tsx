import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { PaymentList } from './payment-list.tsx';

export function View() {
  const title = lang('Payments Received', 'Malipo Yaliyopokelewa');
  return (
    <Screen
      id="tab-payments-received"
      title={title}
      mainAction={{ label: lang('Record Payment', 'Rekodi Malipo'), run: () => runPageAction('openNewReceiptModal') }}
    >
      <PaymentList
        direction="in"
        label={title}
        partyHeader={WORDS.customer()}
        documentHeader={lang('Invoice #', 'Ankara')}
        searchId="prSearchFilter"
        empty={lang('No payments received yet.', 'Bado hakuna malipo yaliyopokelewa.')}
        viewDocument={async (id) => (await forDialog(import('../invoices/invoice-detail.tsx')))?.viewInvoice(id)}
      />
    </Screen>
  );
}
