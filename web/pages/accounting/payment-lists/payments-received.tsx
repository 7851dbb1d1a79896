import { Plus } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { Button } from '#ui/button.tsx';
import { Screen } from '#ui/screen.tsx';
import { PaymentList } from './payment-list.tsx';

export function View() {
  const title = lang('Payments Received', 'Malipo Yaliyopokelewa');
  return (
    <Screen
      id="tab-payments-received"
      title={title}
      controls={
        <Button variant="primary" icon={Plus} onClick={() => runPageAction('openNewReceiptModal')}>
          {lang('Record Payment', 'Rekodi Malipo')}
        </Button>
      }
    >
      <PaymentList
        direction="in"
        label={title}
        partyHeader={lang('Customer', 'Mteja')}
        documentHeader={lang('Invoice #', 'Ankara')}
        searchId="prSearchFilter"
        empty={lang('No payments received yet.', 'Bado hakuna malipo yaliyopokelewa.')}
        viewDocument={async (id) => (await import('../invoices/invoice-detail.tsx')).viewInvoice(id)}
      />
    </Screen>
  );
}
