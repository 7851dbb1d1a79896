import type { ModuleSlug } from '#contract/company/module-keys.ts';
import { WORDS } from '#ui/common-words.ts';

/** A list on the server that the search reads from every page. */
export interface RecordSource {
  path: string;
  module: ModuleSlug;
  tab: string;
  /** The name of the module's record opener. */
  kind: string;
  badge: () => string;
  idField: string;
  /** The first that holds a text is the title. */
  titleFields: string[];
  detailFields: string[];
}

const party = {
  module: 'accounting' as const,
  titleFields: ['displayName', 'companyName'],
  detailFields: ['phone', 'email', 'tin'],
};

export const recordSources: RecordSource[] = [
  {
    ...party,
    path: '/accounting/customers',
    tab: 'customers',
    kind: 'customer',
    idField: 'customerId',
    badge: () => WORDS.customer(),
  },
  {
    ...party,
    path: '/accounting/vendors',
    tab: 'vendors',
    kind: 'vendor',
    idField: 'vendorId',
    badge: () => WORDS.supplier(),
  },
  {
    path: '/accounting/invoices?documentType=invoice',
    module: 'accounting',
    tab: 'invoices',
    kind: 'invoice',
    badge: () => WORDS.invoice(),
    idField: 'invoiceId',
    titleFields: ['referenceNumber'],
    detailFields: ['customerName'],
  },
  {
    path: '/inventory/items',
    module: 'inventory',
    tab: 'products',
    kind: 'item',
    badge: () => WORDS.item(),
    idField: 'itemId',
    titleFields: ['name'],
    detailFields: ['sku', 'barcode'],
  },
  {
    path: '/hr-payroll/employees',
    module: 'hr-payroll',
    tab: 'employees',
    kind: 'employee',
    badge: () => WORDS.employee(),
    idField: 'employeeId',
    titleFields: ['fullName'],
    detailFields: ['employeeNumber', 'jobTitle', 'phone'],
  },
];

type ListedRecord = Record<string, unknown>;

/** A reply is the list, or holds it under a usual key, or under a name of its own such as `invoices`. */
export function recordsOfReply(reply: object): ListedRecord[] {
  const usual = ['data', 'items', 'records', 'results'].map((key) => Reflect.get(reply, key));
  return [reply, ...usual, ...Object.values(reply)].find(Array.isArray) ?? [];
}

export function matchRecords(source: RecordSource, records: readonly ListedRecord[], query: string, most: number) {
  const hits: { id: string; title: string; sub: string }[] = [];
  for (const record of records) {
    if (hits.length === most) break;
    const texts = (fields: string[]) =>
      fields
        .map((field) => record[field])
        .filter((value) => typeof value === 'string')
        .filter(Boolean);
    const [id] = texts([source.idField]);
    const titles = texts(source.titleFields);
    const details = texts(source.detailFields);
    const isHit = [...titles, ...details].some((text) => text.toLowerCase().includes(query));
    if (id && titles[0] && isHit) hits.push({ id, title: titles[0], sub: details.slice(0, 2).join(' · ') });
  }
  return hits;
}
