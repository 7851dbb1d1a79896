/*
 * Builds the data from which purchase orders, goods received notes and order requests are printed.
 * Each model function is pure layout of its record: it picks the headings, rows and lines, and
 * fills gaps with fallback text. The two order documents share orderHead for supplier and
 * currency, and all three build their lines on printLine, with prices added only for the purchase
 * order. The fixed wording is in English and does not follow the user's language.
 */
import { toPercent } from '#contract/accounting/document-totals.ts';
import type { Vendor } from '#contract/accounting/party.ts';
import { shownTotals } from '#contract/accounting/shown-sums.ts';
import type { Counterparty, DocumentData, PrintLine } from '#contract/documents/document-data.ts';
import { vxTaxIdLine } from '#contract/documents/tax-id.ts';
import { sumBy } from '#contract/money.ts';
import type { OrderRequest } from '#contract/procurement/order-request.ts';
import type { OrderLine, PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { inWords } from '#contract/wording.ts';
import { normalizeLineDescription } from '#documents/text/line-description.ts';
import { partyAddressLines } from '#documents/text/party-lines.ts';
import { formatCurrency, formatDate } from '#documents/text/print-formats.ts';
import { itemPicture, knownItem } from '#features/item-catalogue/catalogue.ts';

/**
 * Only the item's name is required, so that lines of an order and lines of a request can both be
 * passed to printLine.
 */
type NamedLine = Pick<OrderLine, 'itemName'> &
  Partial<Pick<OrderLine, 'description' | 'itemId' | 'imageUrl' | 'sku' | 'note' | 'unitOfMeasure'>>;

/**
 * The quantity is a separate argument because each document prints a different one: ordered,
 * received or requested. The line's own picture wins over the catalogue's, and a line with no
 * usable text is printed as "Item".
 */
function printLine(line: NamedLine, quantity: number): PrintLine {
  return {
    description: normalizeLineDescription(line.description || line.itemName) || 'Item',
    productId: line.itemId ?? '',
    imageUrl: line.imageUrl || itemPicture(knownItem(line.itemId)),
    sku: line.sku ?? '',
    note: line.note ?? '',
    quantity,
    unitLabel: line.unitOfMeasure ?? '',
  };
}

function pricedLine(line: OrderLine, currencyCode: string): PrintLine {
  // The rate is stored as a fraction and printed as a percentage: 0.18 becomes 18 and "18%". A
  // missing rate counts as 0.
  const taxRate = toPercent(line.taxRate ?? 0);
  // A stored total is used even when it is 0. Only a missing one is worked out, for example 4 ×
  // 250 = 1000.
  const total = line.lineTotal ?? line.quantityOrdered * line.unitCost;
  return {
    ...printLine(line, line.quantityOrdered),
    unitPrice: line.unitCost,
    unitPriceText: formatCurrency(line.unitCost, currencyCode),
    taxRate,
    taxRateText: `${taxRate}%`,
    total,
    totalText: formatCurrency(total, currencyCode),
  };
}

/**
 * Contact details on the order win over those in the supplier record, while for the name the
 * record comes first and the order's copy is a fallback. The supplier may be undefined; the block
 * then rests on the order alone, down to the plain word "Supplier".
 */
function supplierBlock(order: PurchaseOrder, supplier: Vendor | undefined): Counterparty {
  const lines = [
    supplier?.contactPerson,
    order.supplierEmail || supplier?.email,
    order.supplierPhone || supplier?.phone,
    ...partyAddressLines(supplier, order.supplierAddress || supplier?.address),
    vxTaxIdLine('TIN', supplier?.tin),
  ];
  // flatMap replaces an empty or missing entry with an empty list, so absent details leave no
  // blank lines in the block.
  return {
    label: 'Supplier Details',
    name: supplier?.displayName || supplier?.companyName || order.supplierName || 'Supplier',
    lines: lines.flatMap((line) => line || []),
  };
}

/**
 * Holds what both order documents have in common. They spread it first, so a field they set
 * themselves would override the one from here.
 */
function orderHead(order: PurchaseOrder, supplier: Vendor | undefined) {
  const { currencyCode, exchangeRate, supplierId, purchaseOrderNumber: referenceNumber } = order;
  const counterparty = supplierBlock(order, supplier);
  return {
    currencyCode,
    currency: currencyCode,
    exchangeRate,
    supplierId,
    referenceNumber,
    counterparty,
    footerText: '',
  };
}

/**
 * Prints the ordered quantities with prices. The order's stored total is printed as it is, not
 * added up again from the lines.
 */
export function purchaseOrderModel(order: PurchaseOrder, supplier?: Vendor): DocumentData {
  const { currencyCode, totalAmount, status } = order;
  // Tax is worked out from the lines: 10 × 500 at 0.18 gives 900.
  const tax = sumBy(order.lines, (line) => line.quantityOrdered * line.unitCost * line.taxRate);
  // The subtotal is what remains of the total after tax, so the parts agree with the stored total:
  // 5900 − 900 = 5000. Only the tax is used from the result, and its row is left out when it is
  // not above 0.
  const { taxAmount } = shownTotals({ subtotalAmount: totalAmount - tax, taxAmount: tax, totalAmount }, currencyCode);
  return {
    ...orderHead(order, supplier),
    documentType: 'purchase-order',
    title: 'Purchase Order',
    totalAmount,
    statusLabel: status,
    metaRows: [
      { label: 'Order Date', value: formatDate(order.orderDate || order.createdAt) },
      { label: 'Expected Delivery', value: formatDate(order.expectedDeliveryDate) || '—' },
      { label: 'Payment Terms', value: order.paymentTerms || 'As agreed' },
      { label: 'Currency', value: currencyCode },
      { label: 'Status', value: inWords(status) },
    ],
    linesHeading: 'Ordered Items',
    lines: order.lines.map((line) => pricedLine(line, currencyCode)),
    summaryTitle: 'Order Summary',
    summaryRows: [
      { label: 'Items', value: String(order.lines.length) },
      ...(taxAmount > 0 ? [{ label: 'Tax Included', value: formatCurrency(taxAmount, currencyCode) }] : []),
      { label: 'Total Amount', value: formatCurrency(totalAmount, currencyCode), emphasis: true },
    ],
    notesTitle: 'Terms & Conditions',
    notes:
      order.terms || order.notes || 'Supplier should confirm any delivery delays before the expected delivery date.',
  };
}

/** Lists what has come so far, of all the order's receipts together. */
export function goodsReceivedModel(order: PurchaseOrder, supplier?: Vendor): DocumentData {
  // Lines of which nothing has come are left out, and the others show the received quantity: of 10
  // ordered and 4 received, the note says 4. No prices or totals are printed. When no receipt date
  // is recorded, the order's last update stands in for it.
  return {
    ...orderHead(order, supplier),
    documentType: 'goods-received-note',
    title: 'Goods Received Note',
    metaRows: [
      { label: 'Receipt Date', value: formatDate(order.receivedAt ?? order.updatedAt) },
      { label: 'PO Reference', value: order.purchaseOrderNumber },
      { label: 'Status', value: inWords(order.status) },
    ],
    linesHeading: 'Received Items',
    lines: order.lines
      .filter((line) => line.quantityReceived > 0)
      .map((line) => printLine(line, line.quantityReceived)),
    noticeTitle: 'Receiving Confirmation',
    notice: 'Confirm quantities, condition, and any variances before posting this goods receipt.',
    signatureBlocks: [
      { label: 'Received By', hint: 'Store / warehouse signature' },
      { label: 'Verified By', hint: 'Approver signature' },
    ],
  };
}

/**
 * Does not use orderHead, because a request has no supplier or currency here. The person asking
 * takes the counterparty's place, with the department as the only line below the name when there
 * is one.
 */
export function orderRequestModel(request: OrderRequest): DocumentData {
  const { createdAt, neededBy = '', requestedByName, department = '', status, notes = '' } = request;
  // Underscores in the priority become spaces for reading, and a missing priority prints as
  // "normal". The summary is left empty, since the lines carry no prices.
  return {
    documentType: 'order-request',
    title: 'Order Request',
    referenceNumber: request.orderRequestNumber,
    issueDate: createdAt,
    createdAt,
    neededBy,
    priority: (request.priority ?? 'normal').replaceAll('_', ' '),
    requestedByName,
    department,
    status,
    counterparty: {
      label: 'Requested By',
      name: requestedByName || 'Team member',
      lines: department ? [department] : [],
    },
    linesHeading: 'Requested Items',
    lines: request.lines.map((line) => printLine(line, line.quantityRequested)),
    notes,
    summaryRows: [],
  };
}
