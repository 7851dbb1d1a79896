import { nameKey } from '#contract/name-key.ts';
import type { TenantContext } from '../context.ts';
import { nameKeyIn } from './name-key-in.ts';

const BUYING = `holder.data ->> '$.documentType' IN ('expense', 'bill', 'vendor_credit', 'grn')`;

const ORDERS = { collection: 'procurement-orders', ids: ['supplierId', 'supplierCode'], name: 'supplierName' };
const DOCUMENTS = { collection: 'accounting-documents', ids: ['customerId'], name: 'customerName', only: BUYING };
const HOLDERS = [ORDERS, DOCUMENTS];

type Holder = typeof ORDERS & { only?: string };

const takenOver = ({ collection, ids, only = 'true' }: Holder, typed: string, condition = 'true') => `
  UPDATE records AS holder SET data = json_set(holder.data, '$.adoptedAs', holder.data ->> '$.${typed}',
    '$.adoptedLater', json('true'),
    ${ids.map((field) => `'$.${field}', known.id`).join(', ')})
  FROM (
    SELECT tenant_id, ${nameKeyIn("data ->> '$.displayName'")} AS name, min(data ->> '$.vendorId') AS id
    FROM records WHERE collection = 'vendors' GROUP BY 1, 2 HAVING count(*) = 1
  ) AS known
  WHERE holder.collection = '${collection}' AND holder.tenant_id = known.tenant_id AND known.name > ''
    AND ${nameKeyIn(`holder.data ->> '$.${typed}'`)} = known.name AND ${only} AND ${condition}`;

/**
 * A supplier who is typed on an order, and not picked, has his name as his id there. Once he stands in the book, and
 * nobody else of that name, what carries the name becomes his.
 */
export const TYPED_SUPPLIERS = HOLDERS.map((holder) => takenOver(holder, holder.ids[0] ?? ''));

/** Some modules give a name alone, as a gate pass its transporter's. Whoever is deleted and entered again has a new id. */
const NAMED_ONLY = HOLDERS.map((holder) => {
  const id = `ifnull(holder.data ->> '$.${holder.ids[0]}', '')`;
  const isGone = `${id} GLOB 'vendor-*' AND NOT EXISTS (SELECT 1 FROM records AS former
    WHERE former.collection = 'vendors' AND former.tenant_id = holder.tenant_id AND former.id = ${id})`;
  return takenOver(holder, holder.name, `(${id} = '' OR ${isGone})`);
});

/** Also in months that are locked: no figure changes, only whose it is. */
export function adoptTypedSuppliers({ db, tenantId }: TenantContext): void {
  for (const sql of [...TYPED_SUPPLIERS, ...NAMED_ONLY]) db.run(`${sql} AND holder.tenant_id = ?`, tenantId);
}

/** What came to a supplier by a name that was a slip carries that name again. Answers how many documents did. */
export function leaveToTypedName({ db, tenantId }: TenantContext, vendorId: string, name: string): number {
  const changed = HOLDERS.map(({ collection, ids }) => {
    const typed = ids.map((field) => `'$.${field}', data ->> '$.adoptedAs'`).join(', ');
    return db.run(
      `UPDATE records SET data = json_remove(json_set(data, ${typed}), '$.adoptedAs', '$.adoptedLater')
       WHERE collection = ? AND tenant_id = ? AND data ->> '$.${ids[0]}' = ?
         AND ${nameKeyIn("data ->> '$.adoptedAs'")} = ?`,
      collection,
      tenantId,
      vendorId,
      nameKey(name),
    );
  });
  return changed.reduce((sum, count) => sum + count, 0);
}

/**
 * The papers of a customer or supplier are found by the name that he has now. What they were written to still tells whether
 * he was dealt with under it.
 */
export function passNameOn({ db, tenantId }: TenantContext, partyId: string, name: string): void {
  for (const { collection, ids, name: field } of HOLDERS)
    db.run(
      `UPDATE records SET data = json_set(data, '$.writtenTo', ifnull(data ->> '$.writtenTo', data ->> '$.${field}'),
         '$.${field}', ?1)
       WHERE collection = ?2 AND tenant_id = ?3 AND data ->> '$.${ids[0]}' = ?4 AND data ->> '$.${field}' <> ?1`,
      name,
      collection,
      tenantId,
      partyId,
    );
}
