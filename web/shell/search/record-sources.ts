import type { ModuleSlug } from '#contract/company/module-keys.ts';
import type { PageQuery } from '#contract/requests.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { holding, isNameOf } from './search-list.ts';

/** A list on the server that the search reads from every page. */
export interface RecordSource {
  read: (page: PageQuery) => Promise<Result<object>>;
  /** It grows with trade, and is asked for in pages, as by `searchedList`. */
  isPaged?: boolean;
  module: ModuleSlug;
  tab: string;
  /** The module's page finds these itself, and more than this list tells. */
  pageSearches?: boolean;
  /** The name of the module's record opener. */
  kind: string;
  badge: () => string;
  /** The first that holds a text is the id, and so for the title. */
  idFields: string[];
  titleFields: string[];
  detailFields: string[];
}

const party = {
  module: 'accounting' as const,
  // A person may have left nothing but a number.
  titleFields: ['displayName', 'name', 'companyName', 'phone'],
  detailFields: ['phone', 'phoneNumber', 'email', 'emailAddress', 'tin'],
};

export const recordSources: RecordSource[] = [
  {
    ...party,
    read: () => companyData.call('GET /accounting/customers'),
    tab: 'customers',
    kind: 'customer',
    idFields: ['customerId'],
    badge: () => WORDS.customer(),
  },
  {
    ...party,
    read: () => companyData.call('GET /accounting/vendors'),
    tab: 'vendors',
    kind: 'vendor',
    idFields: ['vendorId', 'supplierId', 'id'],
    badge: () => WORDS.supplier(),
  },
  {
    read: (page) =>
      companyData.call('GET /accounting/invoices', { query: { ...page, documentType: 'invoice', includeLines: 0 } }),
    isPaged: true,
    module: 'accounting',
    tab: 'invoices',
    kind: 'invoice',
    badge: () => WORDS.invoice(),
    idFields: ['invoiceId'],
    titleFields: ['referenceNumber'],
    detailFields: ['customerName'],
  },
  {
    // Every server searches items, though it need not repeat the offset.
    read: async (page) =>
      mapResult(await companyData.call('GET /inventory/items', { query: page }), (reply) =>
        Array.isArray(reply) ? reply : { ...reply, offset: 0 },
      ),
    isPaged: true,
    module: 'inventory',
    tab: 'products',
    pageSearches: true,
    kind: 'item',
    badge: () => WORDS.item(),
    idFields: ['itemId'],
    titleFields: ['name'],
    detailFields: ['sku', 'barcode'],
  },
  {
    read: () => companyData.call('GET /hr-payroll/employees'),
    module: 'hr-payroll',
    tab: 'employees',
    kind: 'employee',
    badge: () => WORDS.employee(),
    idFields: ['employeeId'],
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
  const described = records.flatMap((record) => {
    const texts = (fields: string[]) =>
      fields
        .map((field) => record[field])
        .filter((value) => typeof value === 'string')
        .filter(Boolean);
    const [id] = texts(source.idFields);
    const titles = texts(source.titleFields);
    const details = texts(source.detailFields).filter((text) => text !== titles[0]);
    if (!id || !titles[0]) return [];
    const hit = { id, title: titles[0], sub: details.slice(0, 2).join(' · ') };
    return [{ hit, texts: [...titles, ...details] }];
  });
  const hits = holding(described, query, ({ texts }) => texts).map(({ hit }) => hit);
  const isNamed = ({ title }: (typeof hits)[number]) => isNameOf(title, query);
  return [...hits.filter(isNamed), ...hits.filter((hit) => !isNamed(hit))].slice(0, most);
}
