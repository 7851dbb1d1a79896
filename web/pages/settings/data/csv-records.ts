import { toNumber } from '#widgets/data-import/cell-values.ts';

export type ImportKind = 'contacts' | 'inventory';

/** Gives the first of the named columns that is filled in. */
type CellReader = (...columns: string[]) => string;

const contactOf = (cell: CellReader) => ({
  fullName: cell('fullname', 'full_name', 'name'),
  phoneNumber: cell('phone', 'phonenumber', 'phone_number'),
  emailAddress: cell('email', 'emailaddress', 'email_address'),
  companyName: cell('company', 'companyname', 'company_name'),
});

const itemOf = (cell: CellReader) => ({
  name: cell('name', 'item', 'itemname'),
  sku: cell('sku'),
  sellingPrice: toNumber(cell('price', 'sellingprice', 'selling_price')) ?? 0,
  standardCost: toNumber(cell('cost', 'standardcost', 'cost_price')) ?? 0,
  quantity: Math.trunc(toNumber(cell('quantity', 'qty', 'stock')) ?? 0),
  unitOfMeasure: cell('unit', 'uom') || 'pcs',
});

/** The request that imports a table, header first, into the module that owns its kind of record. */
export function importRequest(kind: ImportKind, [header = [], ...rows]: string[][]) {
  const names = header.map((name) => name.trim().toLowerCase());
  const readers = rows.map(
    (row): CellReader =>
      (...columns) =>
        columns.map((column) => row[names.indexOf(column)]?.trim()).find(Boolean) ?? '',
  );
  return kind === 'contacts'
    ? { path: '/crm/contacts/import', body: { source: 'csv_import', contacts: readers.map(contactOf) } }
    : { path: '/inventory/items/bulk', body: { items: readers.map(itemOf) } };
}

export const CSV_TEMPLATES = {
  'contacts-template.csv':
    'FullName,Phone,Email,Company,JobTitle\nAsha Mwinyi,+255700000000,asha@example.co.tz,Bahari Builders Ltd,Manager\n',
  'inventory-template.csv': 'Name,SKU,Price,Cost,Quantity,Unit\nWidget A,WA-001,15000,10000,100,pcs\n',
};
