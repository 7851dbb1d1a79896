import type { ImportCounts } from '#contract/crm/contact.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import type { ImportIssue } from '#widgets/data-import/build-records.ts';
import { holdsTwoNumbers, toNumber } from '#widgets/data-import/cell-values.ts';

export type ImportKind = 'contacts' | 'inventory';

/** Gives the first of the named columns that is filled in. */
type CellReader = (...columns: string[]) => string;

const contactOf = (cell: CellReader) => ({
  fullName: cell('fullname', 'full_name', 'name'),
  phoneNumber: cell('phone', 'phonenumber', 'phone_number'),
  emailAddress: cell('email', 'emailaddress', 'email_address'),
  companyName: cell('company', 'companyname', 'company_name'),
});

const PRICE = ['price', 'sellingprice', 'selling_price'];
const COST = ['cost', 'standardcost', 'cost_price'];
const QUANTITY = ['quantity', 'qty', 'stock'];

const itemOf = (cell: CellReader) => ({
  name: cell('name', 'item', 'itemname'),
  sku: cell('sku'),
  sellingPrice: toNumber(cell(...PRICE)) ?? 0,
  standardCost: toNumber(cell(...COST)) ?? 0,
  quantity: Math.trunc(toNumber(cell(...QUANTITY)) ?? 0),
  unitOfMeasure: cell('unit', 'uom') || 'pcs',
});

function doubledFigures(cell: CellReader): string {
  return [PRICE, COST, QUANTITY]
    .map((columns) => cell(...columns))
    .filter(holdsTwoNumbers)
    .join(', ');
}

interface ImportPlan {
  issues: ImportIssue[];
  /** Imports the other rows into the module that owns their kind of record. */
  send: () => Promise<Result<Partial<ImportCounts>>>;
}

/** What becomes of a table, header first. */
export function planImport(kind: ImportKind, [header = [], ...rows]: string[][]): ImportPlan {
  const names = header.map((name) => name.trim().toLowerCase());
  const readers = rows.map(
    (row): CellReader =>
      (...columns) =>
        columns.map((column) => row[names.indexOf(column)]?.trim()).find(Boolean) ?? '',
  );
  const issues: ImportIssue[] = [];
  if (kind === 'contacts') {
    const body = { source: 'csv_import', contacts: readers.map(contactOf) };
    return { issues, send: () => companyData.call('POST /crm/contacts/import', { body }) };
  }

  const usable = readers.filter((cell, index) => {
    const doubled = doubledFigures(cell);
    if (doubled) issues.push({ row: index + 2, message: doubled + lang(' holds two numbers', ' ina namba mbili') });
    return !doubled;
  });
  const body = { items: usable.map(itemOf) };
  return { issues, send: () => companyData.call('POST /inventory/items/bulk', { body }) };
}

export const CSV_TEMPLATES = {
  'contacts-template.csv':
    'FullName,Phone,Email,Company,JobTitle\nAsha Mwinyi,+255700000000,asha@example.co.tz,Bahari Builders Ltd,Manager\n',
  'inventory-template.csv': 'Name,SKU,Price,Cost,Quantity,Unit\nWidget A,WA-001,15000,10000,100,pcs\n',
};
