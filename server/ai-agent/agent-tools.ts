/*
 * Turns tool names such as `customers.list` into calls of the application's own routes. A table of
 * record kinds supplies the path, the key of the list in the reply and the fields to show. runTool
 * splits the name, looks up the kind, then posts a new record or reads the existing ones, and cuts
 * each record down to the shown fields.
 */
import { fieldsOf } from '#contract/fields.ts';
import { callRoute, type RouteCaller } from '#server/platform/http/call-route.ts';
import { refuse } from '#server/platform/refuse.ts';

export interface RecordKind {
  /** The first part of its tools' names: `customers.list`. */
  plural: string;
  /** What a question calls it, in English and Swahili. */
  words: RegExp;
  path: string;
  listKey: string;
  /** What is shown of a record. The first field names it. */
  fields: readonly [string, ...string[]];
  /** A name is all that a new one needs. */
  isCreatable?: true;
}

export const RECORD_KINDS: readonly RecordKind[] = [
  {
    plural: 'customers',
    words: /customers?|wateja|mteja/i,
    path: '/api/accounting/customers',
    listKey: 'customers',
    fields: ['displayName', 'phone', 'email'],
    isCreatable: true,
  },
  {
    plural: 'suppliers',
    words: /suppliers?|vendors?|wasambazaji|msambazaji/i,
    path: '/api/accounting/vendors',
    listKey: 'vendors',
    fields: ['displayName', 'phone', 'email'],
    isCreatable: true,
  },
  {
    plural: 'items',
    words: /items?|products?|bidhaa/i,
    path: '/api/inventory/items',
    listKey: 'items',
    fields: ['name', 'sku', 'sellingPrice'],
    isCreatable: true,
  },
  {
    plural: 'invoices',
    words: /invoices?|ankara/i,
    path: '/api/accounting/invoices',
    listKey: 'invoices',
    fields: ['invoiceNumber', 'customerName', 'totalAmount', 'status', 'dueDate'],
  },
  {
    plural: 'employees',
    words: /employees?|staff|wafanyakazi/i,
    path: '/api/hr-payroll/employees',
    listKey: 'employees',
    fields: ['fullName', 'jobTitle', 'department'],
  },
];

/**
 * A missing or unknown name ends in a 404, so callers can use the returned kind without checking
 * it.
 */
export function recordKind(plural: string | undefined): RecordKind {
  return (
    RECORD_KINDS.find((kind) => kind.plural === plural) ??
    refuse(404, 'unknown_tool', ['There is no such tool.', 'Zana hiyo haipo.'])
  );
}

/**
 * Null and empty values are dropped but a zero stays, so an item with a sellingPrice of 0 still
 * shows it. Callers that need every column must fill the gaps themselves.
 */
function shownOf({ fields }: RecordKind, record: unknown): Record<string, string | number> {
  const values = fields.map((field) => [field, fieldsOf(record)[field]]);
  return Object.fromEntries(values.filter(([, value]) => value != null && value !== ''));
}

export function listRecords(caller: RouteCaller, kind: RecordKind): Record<string, string | number>[] {
  // A reply without an array under listKey counts as no records.
  const records = fieldsOf(callRoute(caller, `GET ${kind.path}`))[kind.listKey];
  return (Array.isArray(records) ? records : []).map((record) => shownOf(kind, record));
}

export const isPageTool = (name = '') => name.startsWith('frontend.');
/**
 * Decides what runs without approval: `items.export` passes, `items.create` does not.
 */
export const onlyReads = (name: string) => /\.(list|export)$/.test(name);

/** Every tool goes through the ordinary route, so it can do no more than the member could by hand. */
export function runTool(caller: RouteCaller, name: string, values: object): unknown {
  const [plural, verb] = name.split('.');
  const kind = recordKind(plural);
  if (verb === 'create') return shownOf(kind, callRoute(caller, `POST ${kind.path}`, values));
  const records = listRecords(caller, kind);
  if (verb === 'list') return records;
  // No file is written here. The link leads to the export route, which lists the records again
  // when it is opened.
  const fileName = `${kind.plural}.csv`;
  return { fileName, rows: records.length, downloadUrl: `/api/ai-agent/exports/${fileName}` };
}
