import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { documentFrom } from '#contract/accounting/served-document.ts';
import { bareNumber } from '#contract/accounting/supplier-number.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { type Failure, isPassing } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { EVERY_BRANCH } from '#features/branch-select.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';

type Numbered = Pick<AccountingDocument, 'customerId' | 'customerName' | 'referenceNumber'> & { invoiceId?: string };

const keyOf = (text = '') => text.replaceAll(/\s+/g, '').toLowerCase();

function isSame(bill: AccountingDocument, other: Numbered): boolean {
  const isSameSupplier =
    bill.customerId && other.customerId
      ? bill.customerId === other.customerId
      : keyOf(bill.customerName) === keyOf(other.customerName);
  return isSameSupplier && bareNumber(bill.referenceNumber) === bareNumber(other.referenceNumber);
}

/** One that was credited in full is not owed, as after a wrong price: the same invoice may be recorded again. */
const isCredited = ({ creditedAmount, totalAmount }: AccountingDocument) =>
  creditedAmount > 0 && creditedAmount >= totalAmount;

/**
 * A supplier's invoice that is recorded twice is paid twice, so a number that the supplier has used is asked about.
 * Answers whether to go on, or why the earlier bills cannot be read for now.
 */
async function mayRecordBill(bill: Numbered): Promise<boolean | Failure> {
  if (!bareNumber(bill.referenceNumber)) return true;
  const { referenceNumber } = bill;
  const query = { documentType: 'bill', referenceNumber, includeLines: 0 } as const;
  const earlier = await companyData.rows('GET /accounting/invoices', 'invoices?', { query, headers: EVERY_BRANCH });
  if (!earlier.ok) return isPassing(earlier) ? earlier : true;
  const same = earlier.data
    .map(documentFrom)
    .find(
      (other) => other.invoiceId !== bill.invoiceId && isInForce(other) && !isCredited(other) && isSame(other, bill),
    );
  if (!same) return true;

  const [day, sum] = [formatCalendarDate(same.issueDate), formatMoney(same.totalAmount, same.currencyCode)];
  return vxConfirm(
    lang(
      `${same.customerName} already has a bill ${same.referenceNumber}, of ${day} for ${sum}. Record this one as well?`,
      `${same.customerName} tayari ana bili ${same.referenceNumber}, ya ${day} yenye ${sum}. Rekodi na hii pia?`,
    ),
    { okText: lang('Record it as well', 'Rekodi na hii') },
  );
}

/** The check of one form. Saving again after a lost reply does not ask about the very bill that the first try stored. */
export function createBillCheck(): typeof mayRecordBill {
  let cleared = '';
  return async (bill) => {
    const key = JSON.stringify(bill);
    const answer = key === cleared || (await mayRecordBill(bill));
    if (answer === true) cleared = key;
    return answer;
  };
}
