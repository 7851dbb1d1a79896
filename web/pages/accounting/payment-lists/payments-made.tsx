import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { createAction } from '../frame/create-action.ts';
import { PaymentList } from './payment-list.tsx';

export function View() {
  const title = lang('Payments Made', 'Malipo Yaliyofanywa');
  return (
    <Screen id="tab-payments-made" title={title} mainAction={createAction('openNewPaymentMadeModal')}>
      <PaymentList
        direction="out"
        label={title}
        partyHeader={WORDS.supplier()}
        documentHeader={lang('Bill #', 'Bili')}
        searchId="pmSearchFilter"
        empty={lang('No payments made yet.', 'Bado hakuna malipo yaliyofanywa.')}
        viewDocument={async (id) => (await forDialog(import('../purchases/purchase-detail.tsx')))?.viewPurchase(id)}
      />
    </Screen>
  );
}
