/*
 * Turns the sales of a company, which may be very many, into a short list of summed records shaped
 * like ordinary sale records. The database first groups records whose facts are identical and
 * counts them from an index, so the records themselves are not loaded. Credit notes that lead back
 * to a sale join as negative quantities. Both lists then go through a second grouping by key,
 * which yields one record per key with its quantity and count.
 */
import { isInForce } from '#contract/accounting/document-status.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { type Details, dayOfRecord, detailNumber, detailText } from '#contract/manufacturing/action.ts';
import { SALE_KEYS, soldRow, VAT_KEY } from '#contract/manufacturing/trade-lines.ts';
import { sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { isInScope } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { defineTables } from '#server/platform/store/database.ts';
import { actions, type ActionRecord } from '../action-records.ts';
import { tradeInScope } from '../branch-books.ts';

const SALE = 'sale-record';

/** All that a figure reads of a sale. */
const FACTS = [
  ...SALE_KEYS.name,
  'Item',
  ...SALE_KEYS.qty,
  'Qty',
  ...SALE_KEYS.unitPrice,
  'Bei',
  'Currency',
  'Exchange rate',
  VAT_KEY,
  'Date',
];

/**
 * With several paths json_extract gives one JSON array in the order of FACTS, with null for a
 * missing key. Equal text therefore means equal facts, and a place in the array tells the key.
 * Index and query must share this expression, or SQLite cannot match them.
 */
const ALIKE = `json_extract(data, ${FACTS.map((name) => `'$.details."${name}"'`).join(', ')})`;
/**
 * Three hours are added before the day is cut off, so 22:30 counts as 01:30 of the next day.
 */
const DAY = `date(data ->> '$.createdAt', '+3 hours')`;
const IS_SALE = `collection = '${actions.name}' AND data ->> '$.actionType' = '${SALE}' AND NOT data ->> '$.isVoided'`;

// A counter makes many records, which are counted without a look at them.
defineTables(
  `CREATE INDEX IF NOT EXISTS alike_sales ON records (tenant_id, trashed, ${ALIKE}, ${DAY}) WHERE ${IS_SALE}`,
);

/** What credit notes of Accounting have taken back of the plant's sales, as sales of less than nothing. */
function creditedSales(context: MemberContext) {
  return documents.list(context, { documentType: 'credit_note' }).flatMap((note) => {
    const invoice = documents.find(context, note.linkedDocumentId);
    // A note that is not in force, or has no invoice or sale behind it, leaves this undefined and
    // adds nothing.
    const sale = invoice && isInForce(note) ? actions.find(context, invoice.sourceRecordId) : undefined;
    if (sale?.actionType !== SALE || !isInScope(context.member, sale)) return [];
    return note.lines.map(({ itemName: name, quantity, unitPrice, taxRate }) => {
      const money = [note.currencyCode, note.exchangeRate, taxRate * 100] as const;
      // The tax is put on top of the note's price: 100 at a rate of 0.18 becomes 118.
      const [day, price] = [note.issueDate, unitPrice * (1 + taxRate)];
      // With three parts this key can never equal the four-part key of a sale, so a credit stays a
      // record of its own.
      const key = JSON.stringify([note.invoiceId, name, price]);
      return { name, qty: -quantity, count: 0, unitPrice: price, day, money, key };
    });
  });
}

/** Sales of one product, day and price are one in it. */
export function saleSums(context: MemberContext): ActionRecord[] {
  const { db, tenantId } = context;
  // An empty answer means no limit by branch, and the condition falls back to 'true' with nothing
  // more to bind.
  const [[inScope, ...branchIds] = ['true']] = tradeInScope(context);
  const found = db.all<{ facts: string; createdAt: string; count: number }>(
    `SELECT ${ALIKE} AS facts, ${DAY} AS createdAt, count(*) AS count
     FROM records INDEXED BY alike_sales WHERE ${IS_SALE} AND tenant_id = ? AND trashed = 0 AND ${inScope} GROUP BY 1, 2`,
    tenantId,
    ...branchIds,
  );
  const sold = found.map(({ facts, createdAt, count }) => {
    const values: unknown[] = JSON.parse(facts);
    const details: Details = Object.fromEntries(FACTS.map((name, place) => [name, values[place]]));
    const { name, qty, unitPrice } = soldRow(details);
    const day = dayOfRecord({ details, createdAt });
    const money = [
      detailText(details, 'Currency'),
      detailNumber(details, 'Exchange rate'),
      detailNumber(details, VAT_KEY),
    ] as const;
    // Each record of a group has the same quantity: 3 records of 2 make 6.
    return { name, qty: qty * count, count, unitPrice, day, money, key: JSON.stringify([name, unitPrice, day, money]) };
  });
  // The key leaves the quantity out, so 3 sales of 2 and 1 sale of 5, split by the query, become
  // 11 with a count of 4.
  return [...Map.groupBy([...sold, ...creditedSales(context)], ({ key }) => key).values()].flatMap((alike, place) =>
    alike.slice(0, 1).map(({ name, unitPrice, day, money: [currency, rate, vat] }) => ({
      actionId: `sum-${place}`,
      actionType: SALE,
      details: {
        [SALE_KEYS.name[0]]: name,
        [SALE_KEYS.qty[0]]: roundQuantity(sumBy(alike, ({ qty }) => qty)),
        [SALE_KEYS.unitPrice[0]]: unitPrice,
        Currency: currency,
        'Exchange rate': rate,
        [VAT_KEY]: vat,
        Date: day,
      },
      summedCount: sumBy(alike, ({ count }) => count),
      createdAt: day,
      isVoided: false,
      branchId: '',
    })),
  );
}
