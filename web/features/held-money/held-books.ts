import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { heldMoney, HOLDERS, type HeldMoney } from '#contract/accounting/held-money.ts';
import { isRefund } from '#contract/accounting/holding-accounts.ts';
import type { LedgerSide } from '#contract/accounting/open-items.ts';
import { documentFrom } from '#contract/accounting/served-document.ts';
import { inOrder } from '#contract/in-order.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyInQuery } from '#core/session/company-data.ts';

export type Held = HeldMoney<AccountingDocument>;

const OWING = { sales: 'invoice', purchases: 'bill' } as const;

export interface HeldBooks {
  money: Held[];
  /** Voided ones are among them. */
  holders: AccountingDocument[];
  /** The invoices or bills on which something is left to pay, the oldest first. */
  owing: AccountingDocument[];
}

export const sideOf = ({ documentType }: AccountingDocument): LedgerSide =>
  documentType === 'vendor_credit' || documentType === 'bill' || documentType === 'expense' ? 'purchases' : 'sales';

async function read(
  types: readonly DocumentType[],
  customerId: string | undefined,
): Promise<Result<AccountingDocument[]>> {
  const documents: AccountingDocument[] = [];
  for (const documentType of types) {
    // There are many invoices, and the payments of those that `heldMoney` needs tell enough. A refund is known by its line.
    const includeLines = documentType === 'expense' ? undefined : 0;
    const query = { documentType, open: 1, customerId: customerId || undefined, includeLines } as const;
    const result = await companyInQuery.rows('GET /accounting/invoices', 'invoices?', { query });
    if (!result.ok) return result;
    // A server may ignore the filter.
    documents.push(...result.data.map(documentFrom).filter((document) => document.documentType === documentType));
  }
  return succeed(documents);
}

interface HeldBooksOptions {
  /** Only what concerns this customer or supplier need be read. A server may send more. */
  customerId?: string;
  counts?: (holder: AccountingDocument) => boolean;
}

/** Read afresh each time. Without an advance or a credit that counts, the many invoices are not asked for. */
export async function readHeldBooks(
  side: LedgerSide,
  { customerId, counts = () => true }: HeldBooksOptions = {},
): Promise<Result<HeldBooks>> {
  const holders = await read(HOLDERS[side], customerId);
  if (!holders.ok || !holders.data.some((holder) => isInForce(holder) && counts(holder)))
    return mapResult(holders, (data) => ({ money: [], holders: data, owing: [] }));
  return mapResult(await read([OWING[side], 'expense'], customerId), (others) => ({
    money: heldMoney([...holders.data, ...others]),
    holders: holders.data,
    owing: others
      .filter((document) => isInForce(document) && document.outstandingAmount > 0 && !isRefund(document))
      .toSorted((first, second) => inOrder(first.issueDate, second.issueDate)),
  }));
}

/** All that is held for customers, for a page that lists it. */
export const heldForCustomers = follow(
  createResource(() => readHeldBooks('sales')),
  '/accounting',
);
