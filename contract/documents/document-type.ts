/** Printed names by print-form type. Documents print in English whatever the screen's language. */
const DOC_LABELS: Record<string, string> = {
  invoice: 'Invoice',
  quotation: 'Quotation',
  receipt: 'Receipt',
  'credit-note': 'Credit Note',
  'delivery-note': 'Delivery Note',
  'packing-slip': 'Packing Slip',
  'purchase-order': 'Purchase Order',
  'order-request': 'Order Request',
  'goods-received-note': 'Goods Received Note',
  'lead-profile': 'Lead Profile',
  'stock-report': 'Stock Report',
};

const UNDERSCORED_IN_API = new Set([
  'delivery-note',
  'packing-slip',
  'purchase-order',
  'order-request',
  'goods-received-note',
  'credit-note',
]);

const WITHOUT_AMOUNTS = new Set([
  'delivery-note',
  'packing-slip',
  'order-request',
  'goods-received-note',
  'lead-profile',
  'stock-report',
]);

/** The print form of a type: `Credit_Note` and `credit note` are both `credit-note`. */
export function normalizeDocType(type: string): string {
  return type
    .trim()
    .toLowerCase()
    .replaceAll(/[_\s]+/g, '-');
}

export function apiDocumentType(type: string): string {
  const printForm = normalizeDocType(type);
  return UNDERSCORED_IN_API.has(printForm) ? printForm.replaceAll('-', '_') : printForm;
}

export function documentLabel(type: string): string | undefined {
  return DOC_LABELS[normalizeDocType(type)];
}

export function linesCarryAmounts(type: string): boolean {
  return !WITHOUT_AMOUNTS.has(normalizeDocType(type));
}
