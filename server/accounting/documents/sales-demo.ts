/*
 * Adds the sales documents that surround invoices to a demo company: quotations, orders, delivery
 * notes, packing slips, credit notes, customer advances and a few deleted records. It needs the
 * invoices demo, whose invoices it reads straight from the store and reuses for customers,
 * subjects and lines. New records are posted through the API. Lists are mostly written from old to
 * new.
 */
import type { AccountingDocument, DocumentInput, DocumentStatus } from '#contract/accounting/document.ts';
import type { Customer } from '#contract/accounting/party.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { customers } from '../parties/party-books.ts';
import { documents } from './document-store.ts';
import { invoicesDemo } from './invoices-demo.ts';

const DOCUMENTS = '/api/accounting/invoices';
const CUSTOMERS = '/api/accounting/customers';

/**
 * The place in this list also picks the sale that is copied and sets the age of the offer.
 */
const QUOTATION_STATUSES: DocumentStatus[] = ['draft', 'sent', 'sent', 'accepted', 'declined', 'accepted'];
const ORDER_STATUSES: DocumentStatus[] = ['draft', 'confirmed', 'confirmed', 'fulfilled'];

const ADVANCES: [customerName: string, subject: string, totalAmount: number][] = [
  ['Rehema Mfinanga', 'Blocks for the boundary wall', 650_000],
  ['Bahari Estates Ltd', 'Floor tiles for the Masaki villas', 4_500_000],
  ['Uhuru Secondary School', 'Roofing sheets for the new dormitory', 2_800_000],
];

function add({ api }: DemoCompany, document: DocumentInput) {
  return api.post<AccountingDocument>(DOCUMENTS, document);
}

const partyOf = ({ customerId, customerName, branchId }: AccountingDocument) => ({
  customerId,
  customerName,
  branchId,
});

/** Returning customers, asking again for what they bought before. */
async function addOffers(company: DemoCompany, earlier: AccountingDocument[]) {
  // Quotations take places 0 to 5 and orders 6 to 9, so up to ten earlier sales are used, one
  // each.
  const offers = [
    ...QUOTATION_STATUSES.map((status) => ({ documentType: 'estimate' as const, status })),
    ...ORDER_STATUSES.map((status) => ({ documentType: 'sales_order' as const, status })),
  ];
  // The places are numbered before the list is reversed, so place 0, dated today, still belongs to
  // the newest sale but is written last.
  for (const [place, offer] of [...offers.entries()].toReversed()) {
    const sale = earlier[place];
    if (!sale) continue;
    const { subject, lines } = sale;
    // Four days apart within each kind: quotations go back 0 to 20 days, and orders, whose places
    // 6 to 9 leave 0 to 3, go back 0 to 12.
    const issueDate = addDays(today(), -(place % QUOTATION_STATUSES.length) * 4);
    await add(company, { ...offer, ...partyOf(sale), subject, lines, issueDate, dueDate: addDays(issueDate, 30) });
  }
}

async function addShipment(company: DemoCompany, sale: AccountingDocument, place: number) {
  // Shared by the delivery note and the packing slip. Services are not shipped, and prices and tax
  // are 0 because the linked invoice already charges for the goods.
  const shipment = {
    ...partyOf(sale),
    linkedDocumentId: sale.invoiceId,
    subject: sale.referenceNumber,
    issueDate: sale.issueDate,
    lines: sale.lines
      .filter((line) => line.itemType !== 'service')
      .map((line) => ({ ...line, unitPrice: 0, taxRate: 0 })),
  };
  const deliveryAddress = customers.find(company.context, sale.customerId)?.address;
  // Of six shipments, places 2 and 5 are picked up by the customer.
  const shippingMethod = place % 3 === 2 ? 'Customer Pickup' : 'Own Vehicle';
  await add(company, { ...shipment, documentType: 'delivery_note', status: 'sent', shippingMethod, deliveryAddress });
  // Places 0, 2 and 4 also get a packing slip, with 4, 10 and 16 packages.
  if (place % 2 === 0)
    await add(company, { ...shipment, documentType: 'packing_slip', status: 'sent', packageCount: 4 + place * 3 });
}

async function addReturn(company: DemoCompany, sale: AccountingDocument) {
  // Credits two units of the invoice's first line at the price it was sold for, dated three days
  // after the sale.
  await add(company, {
    ...partyOf(sale),
    documentType: 'credit_note',
    linkedDocumentId: sale.invoiceId,
    issueDate: addDays(sale.issueDate, 3),
    notes: 'Returned unused from the site.',
    lines: sale.lines.slice(0, 1).map((line) => ({ ...line, quantity: 2 })),
  });
}

async function addAdvances(company: DemoCompany) {
  for (const [place, [customerName, subject, totalAmount]] of ADVANCES.entries()) {
    // An advance has no lines here; createDocument turns the bare total into one. The three are
    // dated 19, 11 and 3 days back.
    const advance = await add(company, {
      documentType: 'customer_advance',
      customerName,
      subject,
      totalAmount,
      paymentMethod: 'account:1100',
      issueDate: addDays(today(), place * 8 - 19),
    });
    // An empty body converts the whole advance, so the first one ends up used and the other two
    // still hold money.
    if (place === 0) await company.api.post(`/api/accounting/customer-advances/${advance.invoiceId}/convert`, {});
  }
}

/** A quotation and a customer that were entered twice, for the Trash. */
async function addDiscarded(company: DemoCompany, sale: AccountingDocument) {
  const { subject, lines } = sale;
  // Created only to be deleted, since the Trash can only be filled with records that existed.
  const twice = await add(company, { documentType: 'estimate', status: 'draft', ...partyOf(sale), subject, lines });
  await company.api.delete(`${DOCUMENTS}/${twice.invoiceId}`);
  const { customerId } = await company.api.post<Customer>(CUSTOMERS, { displayName: 'Rehema Mfinanga (old)' });
  await company.api.delete(`${CUSTOMERS}/${customerId}`);
}

export const salesDemo = defineDemo({
  name: 'sales-documents',
  needs: [invoicesDemo],
  async fill(company) {
    // Only invoices with a subject and a stocked product are worth copying. They are sorted from
    // new to old, so the slices below take the latest.
    const sales = documents
      .list(company.context, { documentType: 'invoice' })
      .filter((invoice) => invoice.subject && invoice.lines.some((line) => line.productId))
      .toSorted((first, second) => second.issueDate.localeCompare(first.issueDate));
    const paid = sales.filter(({ status }) => status === 'paid');

    await addOffers(company, paid);
    // Here the numbering comes after the reversal, unlike in addOffers, so place 0 is the oldest
    // of the six latest paid sales.
    for (const [place, sale] of paid.slice(0, 6).toReversed().entries()) await addShipment(company, sale, place);
    for (const sale of sales
      .filter(({ status }) => status === 'partially_paid')
      .slice(0, 2)
      .toReversed())
      await addReturn(company, sale);
    await addAdvances(company);
    // Without a paid sale there is nothing to copy, and the discarded quotation and customer are
    // both left out.
    if (paid[0]) await addDiscarded(company, paid[0]);
  },
});
