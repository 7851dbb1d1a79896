import type { AccountingDocument } from '#contract/accounting/document.ts';
import { isFromHeld } from '#contract/accounting/holding-accounts.ts';
import { fxSettlement } from '#contract/currencies.ts';
import { roundMoney } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { SettlementRow } from '#features/currency/settlement-row.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { exactMoney, exactValues, payClearingTotal, type PaymentValues } from './payment-values.ts';
import '#features/line-sheet/document-foot.css';

export function PaymentPreview({ document, values: typed }: { document: AccountingDocument; values: PaymentValues }) {
  const values = exactValues(typed, document);
  const clearing = payClearingTotal(values);
  if (clearing <= 0) return null;
  const money = (amount: number) => exactMoney(amount, document.currencyCode);
  const remaining = Math.max(roundMoney(document.outstandingAmount - clearing), 0);
  const status = WORDS.status();
  const isSale = document.documentType === 'invoice';

  return (
    <div id="payPreview" class="document-totals">
      <Text strong>{lang('After this payment:', 'Baada ya malipo haya:')}</Text>
      <Facts
        layout="rows"
        facts={[
          remaining === 0
            ? { label: status, value: lang('Fully Paid', 'Imelipwa Yote'), tone: 'success' }
            : { label: status, value: lang('Partially Paid', 'Imelipwa Sehemu'), tone: 'warning' },
          {
            label: isFromHeld({ paymentMethod: values.source })
              ? lang('From what is held', 'Kutoka pesa zilizoshikiliwa')
              : lang('Cash', 'Fedha'),
            value: money(values.amount),
          },
          values.withholdingTaxAmount > 0 && {
            label: isSale
              ? lang('WHT receivable', 'Kodi ya zuio unayoidai TRA')
              : lang('WHT owed to TRA', 'Kodi ya zuio unayodaiwa na TRA'),
            value: money(values.withholdingTaxAmount),
          },
          values.vatWithheldAmount > 0 && {
            label: isSale
              ? lang('WVAT receivable', 'VAT ya zuio unayoidai TRA')
              : lang('WVAT owed to TRA', 'VAT ya zuio unayodaiwa na TRA'),
            value: money(values.vatWithheldAmount),
          },
          { label: lang('Total cleared', 'Jumla iliyolipwa'), value: money(document.paidAmount + clearing) },
          remaining > 0 && { label: lang('Remaining', 'Iliyobaki'), value: money(remaining), tone: 'danger' },
        ]}
      />
      <SettlementRow settlement={fxSettlement(document, isSale ? 'in' : 'out', values)} />
    </div>
  );
}
