/*
 * Fills a demo company with purchase orders at different stages and with order requests. Almost
 * everything goes through the API, so the samples pass the same checks and bookkeeping as real
 * entries; only suppliers and items are looked up directly in the store. For each order the steps
 * run in a fixed sequence of create, place, receive, invoice and pay, and a step is skipped when
 * its field is not given.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { poInvoiceableLines, poPayable } from '#contract/procurement/order-progress.ts';
import type { OrderRequest } from '#contract/procurement/order-request.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { partiesDemo } from '#server/accounting/parties/parties-demo.ts';
import { vendors } from '#server/accounting/parties/party-books.ts';
import { itemsDemo } from '#server/inventory/items-demo.ts';
import { type DemoCompany, defineDemo } from '#server/platform/demo.ts';
import { items } from '#server/stock/items.ts';

const ORDERS = '/api/procurement/purchase-orders';
const REQUESTS = '/api/procurement/order-requests';

interface DemoOrder {
  supplier: string;
  /**
   * The delivery, invoice and due dates are all counted from this day as well, so the samples keep
   * their age whenever the demo is filled.
   */
  daysAgo: number;
  /** An item's code, or the words of a one-off line. */
  lines: [item: string, quantity: number, unitCost: number][];
  /**
   * Used as the last part of the request path, so the values must match the names of the routes.
   * Left out, the order stays a draft.
   */
  placed?: 'approve' | 'send';
  /** The parts of the order that came, and of its invoice that was paid. */
  received?: number;
  /**
   * A share of the balance that is payable after invoicing, not of the order's total: 0.5 pays
   * half of that balance.
   */
  paid?: number;
  invoice?: { supplierInvoiceNumber: string; withholdingTaxRate?: number; charges?: object[] };
  more?: object;
}

const DEMO_ORDERS: DemoOrder[] = [
  {
    supplier: 'Wazo Cement Distributors',
    daysAgo: 48,
    lines: [
      ['CEM-425', 200, 15_200],
      ['CEM-325', 100, 13_600],
    ],
    placed: 'send',
    received: 1,
    invoice: { supplierInvoiceNumber: 'WCD/4471', charges: [{ kind: 'freight', amount: 180_000 }] },
    paid: 1,
  },
  {
    supplier: 'Mkuranga Steel Mills Ltd',
    daysAgo: 27,
    lines: [
      ['BAR-12', 200, 21_500],
      ['BAR-16', 80, 38_500],
    ],
    placed: 'send',
    received: 1,
    invoice: { supplierInvoiceNumber: 'MSM-20918', withholdingTaxRate: 0.02 },
    paid: 0.5,
  },
  {
    supplier: 'Mabati Bora Ltd',
    daysAgo: 19,
    lines: [
      ['SHT-28', 120, 27_500],
      ['RDG-28', 40, 9000],
    ],
    placed: 'send',
    received: 0.5,
    more: { notes: 'Charcoal grey only. Deliver before 15:00.' },
  },
  {
    supplier: 'Kariakoo Electrical Supplies',
    daysAgo: 9,
    lines: [
      ['CBL-25', 20, 46],
      ['LED-12', 300, 1.1],
    ],
    placed: 'approve',
    more: { currencyCode: 'USD', exchangeRate: 2850 },
  },
  {
    supplier: 'Rangi Safi Paints',
    daysAgo: 4,
    lines: [
      ['PNT-W20', 40, 59_000],
      ['PNT-G4', 60, 24_000],
    ],
    placed: 'send',
  },
  { supplier: 'Safari Haulage Ltd', daysAgo: 1, lines: [['Lorry hire, Dar es Salaam to Arusha', 1, 1_450_000]] },
];

const daysFromToday = (days: number) => addDays(today(), days);

function supplierNamed({ context }: DemoCompany, displayName: string) {
  // When no vendor has this name, the name itself stands in as the supplier's id.
  return { supplierId: vendors.findBy(context, { displayName })?.vendorId ?? displayName, supplierName: displayName };
}

function itemCoded({ context }: DemoCompany, sku: string) {
  // A code that matches no item gives an undefined itemId, and the text becomes the name and
  // description. That is how 'Lorry hire, Dar es Salaam to Arusha' turns into a one-off line.
  const { itemId, name = sku, unitOfMeasure } = items.findBy(context, { sku }) ?? {};
  return { itemId, itemName: name, description: name, unitOfMeasure };
}

async function addOrder(company: DemoCompany, demo: DemoOrder): Promise<string> {
  const { api } = company;
  const { received, invoice, paid } = demo;
  // With daysAgo 48, the order is dated 48 days back, delivery is expected 34 days back, the
  // invoice is dated 38 days back and falls due 8 days back. With daysAgo 27, the due date is
  // still 13 days ahead. Fields in `more` are spread last and override the ones above.
  const order = await api.post<PurchaseOrder>(ORDERS, {
    ...supplierNamed(company, demo.supplier),
    orderDate: daysFromToday(-demo.daysAgo),
    expectedDeliveryDate: daysFromToday(14 - demo.daysAgo),
    paymentTerms: '30 days',
    lines: demo.lines.map(([sku, quantity, unitCost]) => ({
      ...itemCoded(company, sku),
      quantity,
      unitCost,
      taxRate: 0.18,
    })),
    ...demo.more,
  });
  const path = `${ORDERS}/${order.purchaseOrderId}`;
  if (demo.placed) await api.post(`${path}/${demo.placed}`);
  // The share applies to every line alike: 0.5 of 120 and 40 receives 60 and 20.
  if (received) {
    await api.post(`${path}/receive`, {
      lines: order.lines.map((line) => ({ ...line, quantityReceived: line.quantityOrdered * received })),
    });
  }
  // The order is fetched again because the copy from its creation knows nothing of the goods
  // received since. Each line is then invoiced for its open quantity at the ordered unit cost.
  if (invoice) {
    await api.post(`${path}/invoices`, {
      ...invoice,
      supplierInvoiceDate: daysFromToday(10 - demo.daysAgo),
      dueDate: daysFromToday(40 - demo.daysAgo),
      lines: poInvoiceableLines(await api.get(path)).map((line) => ({
        ...line,
        quantity: line.open,
        unitPrice: line.unitCost,
      })),
    });
  }
  // Fetched once more, so that the balance includes the invoice just recorded.
  if (paid)
    await api.post(`${path}/pay`, {
      amount: poPayable(await api.get(path)).balance * paid,
      paymentMethod: 'bank_transfer',
    });
  return path;
}

async function addRequests(company: DemoCompany): Promise<void> {
  const { api } = company;
  const wanted = (sku: string, quantityRequested: number) => ({ ...itemCoded(company, sku), quantityRequested });
  const restock = await api.post<OrderRequest>(REQUESTS, {
    status: 'submitted',
    priority: 'urgent',
    department: 'Shop floor',
    neededBy: daysFromToday(5),
    notes: 'Customers have been asking all week.',
    lines: [wanted('TAP-12', 60), wanted('PAD-50', 48)],
  });
  // Only the first line of the request, 60 of TAP-12, is turned into an order. The PAD-50 line
  // stays unordered.
  await api.post(`${REQUESTS}/${restock.orderRequestId}/purchase-orders`, {
    ...supplierNamed(company, 'Kariakoo Electrical Supplies'),
    lines: [{ ...restock.lines[0], quantity: 60, unitCost: 7400 }],
  });
  await api.post(REQUESTS, {
    status: 'submitted',
    department: 'Yard',
    neededBy: daysFromToday(12),
    lines: [wanted('Safety boots', 6), wanted('Tarpaulin, 6 × 8 m', 4)],
  });
  await api.post(REQUESTS, { department: 'Accounts', lines: [wanted('Receipt rolls, 80 mm', 50)] });
}

export const procurementDemo = defineDemo({
  name: 'procurement',
  needs: [itemsDemo, partiesDemo],
  async fill(company) {
    // Awaited one at a time, so the orders are created in the order of the list.
    for (const demo of DEMO_ORDERS) await addOrder(company, demo);
    await addRequests(company);
    // 400 typed for 40, and thrown away.
    const mistyped = {
      supplier: 'Rangi Safi Paints',
      daysAgo: 4,
      lines: [['PNT-W20', 400, 59_000]],
    } satisfies DemoOrder;
    // The path carries no `permanent` query, so this order lands in the Trash and is not purged.
    // It was never placed, received or invoiced, so the check on recorded goods and invoices has
    // nothing to object to.
    await company.api.delete(await addOrder(company, mistyped));
  },
});
