/*
 * Fills a demo company with up to sixty invoices, posted through the API from the oldest to the
 * newest. An invoice's age, counted in steps of six days back from today, decides its customer,
 * order, dates and share paid, so the set has the same pattern whenever it is made. Before each
 * group of five their goods are restocked, so the posting has to follow that order.
 */
import type { AccountingDocument, LineInput } from '#contract/accounting/document.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { itemsDemo } from '#server/inventory/items-demo.ts';
import { defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { items } from '#server/stock/items.ts';
import { partiesDemo } from '../parties/parties-demo.ts';
import { customers } from '../parties/party-books.ts';
import { restockFor, type PlannedSale } from './demo-restocking.ts';

const INVOICES = '/api/accounting/invoices';
const INVOICE_COUNT = 60;
const DAYS_APART = 6;
/**
 * Five invoices at six days apart cover 30 days, so goods come in about once a month.
 */
const INVOICES_A_MONTH = 5;
const DRAFT_AGE = 0;
const VOIDED_AGE = 9;

interface Order {
  subject: string;
  /** By item code. */
  quantities: Record<string, number>;
}

const ORDERS: Order[] = [
  { subject: 'Foundation materials', quantities: { 'CEM-425': 120, 'BAR-12': 60, 'WIRE-25': 2, 'SRV-DEL': 2 } },
  { subject: 'Roofing', quantities: { 'SHT-28': 64, 'RDG-28': 12, 'NAIL-RF': 18 } },
  { subject: 'Boundary wall', quantities: { 'BLK-6': 600, 'CEM-325': 70, 'SRV-DEL': 3 } },
  { subject: 'Finishing works', quantities: { 'TIL-60': 28, 'PNT-W20': 9, 'PNT-G4': 6 } },
  { subject: 'Slab reinforcement', quantities: { 'BAR-16': 40, 'CEM-425': 50, 'SRV-CUT': 6 } },
  { subject: 'Wiring and lighting', quantities: { 'CBL-25': 4, 'LED-12': 36 } },
  { subject: 'Drainage', quantities: { 'PVC-4': 14, 'CEM-325': 20, 'WHL-65': 2 } },
];

/**
 * An item whose code isn't in the books is left out of the invoice.
 */
function linesOf({ context }: DemoCompany, order: Order, scale: number): LineInput[] {
  return Object.entries(order.quantities).flatMap(([sku, quantity]) => {
    const item = items.findBy(context, { sku });
    if (!item) return [];
    const { name: description, itemId: productId, sellingPrice: unitPrice, unitOfMeasure, itemType } = item;
    return {
      description,
      productId,
      unitPrice,
      unitOfMeasure,
      itemType,
      costPrice: item.standardCost,
      taxRate: 0.18,
      quantity: Math.ceil(quantity * scale),
    };
  });
}

/** Old invoices are paid, but for one; the recent ones are in every state. `age` 0 is the newest. */
function sharePaid(age: number): number {
  // The draft (age 0) and the voided invoice (age 9) have to stay in this list, or `addInvoice`
  // would post a payment for them.
  if ([0, 1, 3, 7, 9, 16].includes(age)) return 0;
  return [4, 6, 11].includes(age) ? 0.5 : 1;
}

const dayOf = (age: number) => addDays(today(), -age * DAYS_APART);

function planInvoice(company: DemoCompany, age: number) {
  const book = customers.list(company.context);
  const customer = book[(age * 3) % book.length];
  const order = ORDERS[age % ORDERS.length];
  if (!customer || !order) return [];
  // The draft keeps the quantities of its order, and the others are scaled up. At age 14 the scale
  // is 8.4 - 0.47 + 1 = 8.93, so 2 of `WIRE-25` become 18.
  return {
    age,
    customerId: customer.customerId,
    branchId: customer.city === 'Arusha' ? company.arushaBranchId : company.branchId,
    subject: order.subject,
    lines: linesOf(company, order, age === DRAFT_AGE ? 1 : 8.4 - age / 30 + (age % 3) / 2),
  };
}

async function addInvoice({ api }: DemoCompany, age: number, sale: PlannedSale): Promise<AccountingDocument> {
  const issueDate = dayOf(age);
  const invoice = await api.post<AccountingDocument>(INVOICES, {
    ...sale,
    status: age === DRAFT_AGE ? 'draft' : 'sent',
    issueDate,
    dueDate: addDays(issueDate, 30),
    paymentTerms: 'Net 30',
  });
  if (sharePaid(age) === 0) return invoice;
  // A payment falls two days after issue for each step of age, 21 at most. As issue lies six days
  // back for each step, no payment is dated in the future.
  return api.post<AccountingDocument>(`${INVOICES}/${invoice.invoiceId}/pay`, {
    paidAmount: invoice.totalAmount * sharePaid(age),
    paymentMethod: invoice.totalAmount < 7_000_000 && age % 2 === 0 ? 'account:1120' : 'account:1100',
    paymentDate: addDays(issueDate, Math.min(age * 2, 21)),
    paymentReference: `FT${26_400_117 + age * 913}`,
  });
}

export const invoicesDemo = defineDemo({
  name: 'invoices',
  needs: [itemsDemo, partiesDemo],
  async fill(company) {
    const plans = Array.from({ length: INVOICE_COUNT }, (_, age) => age)
      .flatMap((age) => planInvoice(company, age))
      .toReversed();
    for (const [place, { age, ...sale }] of plans.entries()) {
      if (place % INVOICES_A_MONTH === 0) {
        // The invoice at hand is the oldest of its five, so its day is early enough for the goods
        // of them all. The draft and the voided one are left out of the restocking.
        const coming = plans.slice(place, place + INVOICES_A_MONTH);
        await restockFor(
          company,
          coming.filter((plan) => ![DRAFT_AGE, VOIDED_AGE].includes(plan.age)),
          dayOf(age),
        );
      }
      const invoice = await addInvoice(company, age, sale);
      const path = `${INVOICES}/${invoice.invoiceId}`;
      // Voided only after it was posted as sent.
      if (age === VOIDED_AGE) await company.api.put(path, { status: 'voided' });
      if (age === 5) await company.api.post(`${path}/recurring`, { billingCycle: 'quarterly', autoSend: true });
    }
  },
});
