import type { TenantContext } from '../context.ts';

const BUYING = `holder.data ->> '$.documentType' IN ('expense', 'bill', 'vendor_credit', 'grn')`;

const takenOver = (collection: string, fields: readonly string[], condition: string) => `
  UPDATE records AS holder SET data = json_set(holder.data, ${fields.map((field) => `'$.${field}', known.id`).join(', ')})
  FROM (
    SELECT tenant_id, lower(trim(data ->> '$.displayName')) AS name, min(data ->> '$.vendorId') AS id
    FROM records WHERE collection = 'vendors' GROUP BY 1, 2 HAVING count(*) = 1
  ) AS known
  WHERE holder.collection = '${collection}' AND holder.tenant_id = known.tenant_id AND known.name > ''
    AND lower(trim(holder.data ->> '$.${fields[0]}')) = known.name AND ${condition}`;

/**
 * A supplier who is typed on an order, and not picked, has his name as his id there. Once he stands in the book, and
 * nobody else of that name, what carries the name becomes his.
 */
export const TYPED_SUPPLIERS = [
  takenOver('procurement-orders', ['supplierId', 'supplierCode'], 'true'),
  takenOver('accounting-documents', ['customerId'], BUYING),
];

/** Also in months that are locked: no figure changes, only whose it is. */
export function adoptTypedSuppliers({ db, tenantId }: TenantContext): void {
  for (const sql of TYPED_SUPPLIERS) db.run(`${sql} AND holder.tenant_id = ?`, tenantId);
}
