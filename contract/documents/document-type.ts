import type { Words } from '../wording.ts';

interface PrintForm {
  /** On paper the English one, whatever the screen's language. */
  name: Words;
  /** Its lines tell no prices. */
  isUnpriced?: true;
  /** The API writes its key with underscores. */
  isUnderscored?: true;
}

const PRINT_FORMS = {
  invoice: { name: ['Invoice', 'Ankara'] },
  quotation: { name: ['Quotation', 'Nukuu'] },
  receipt: { name: ['Receipt', 'Risiti'] },
  'credit-note': { name: ['Credit Note', 'Hati ya Krediti'], isUnderscored: true },
  'sales-order': { name: ['Sales Order', 'Oda ya Mauzo'], isUnderscored: true },
  'delivery-note': { name: ['Delivery Note', 'Hati ya Uwasilishaji'], isUnpriced: true, isUnderscored: true },
  'packing-slip': { name: ['Packing Slip', 'Hati ya Ufungashaji'], isUnpriced: true, isUnderscored: true },
  'purchase-order': { name: ['Purchase Order', 'Oda ya Manunuzi'], isUnderscored: true },
  'order-request': { name: ['Order Request', 'Ombi la Oda'], isUnpriced: true, isUnderscored: true },
  'goods-received-note': {
    name: ['Goods Received Note', 'Hati ya Kupokea Bidhaa'],
    isUnpriced: true,
    isUnderscored: true,
  },
  'lead-profile': { name: ['Lead Profile', 'Wasifu wa Mtarajiwa'], isUnpriced: true },
  'stock-report': { name: ['Stock Report', 'Ripoti ya Stoki'], isUnpriced: true },
} as const satisfies Record<string, PrintForm>;

/** What a print model may be. A new one is named above. */
export type DocumentForm = keyof typeof PRINT_FORMS;

const FORMS = new Map<string, PrintForm>(Object.entries(PRINT_FORMS));

/** The print form of a type: `Credit_Note` and `credit note` are both `credit-note`. */
export function normalizeDocType(type: string): string {
  return type
    .trim()
    .toLowerCase()
    .replaceAll(/[_\s]+/g, '-');
}

const formOf = (type: string) => FORMS.get(normalizeDocType(type));

export function apiDocumentType(type: string): string {
  const printForm = normalizeDocType(type);
  return formOf(type)?.isUnderscored ? printForm.replaceAll('-', '_') : printForm;
}

export const documentNames = (type: string): Words => formOf(type)?.name ?? ['Document', 'Hati'];

/** As it is printed. */
export const documentLabel = (type: string): string => documentNames(type)[0];

export const linesCarryAmounts = (type: string): boolean => !formOf(type)?.isUnpriced;
