import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { parseDayFirst } from '../calendar-day.ts';
import { optionalText, requiredName, unitAmount } from '../field-shapes.ts';

/** What a writer may set on an item. */
export const itemInput = v.object({
  name: requiredName(inBoth(['Item name is required.', 'Jina la bidhaa linahitajika.'])),
  sku: optionalText,
  barcode: optionalText,
  brand: optionalText,
  category: optionalText,
  description: optionalText,
  itemType: v.optional(v.picklist(['goods', 'service', 'package'])),
  trackingMode: optionalText,
  unitOfMeasure: optionalText,
  sellingPrice: v.optional(unitAmount, 0),
  standardCost: v.optional(unitAmount, 0),
  currencyCode: v.optional(v.pipe(v.string(), v.toUpperCase(), v.regex(/^[A-Z]{3}$/)), 'TZS'),
  reorderLevel: v.optional(unitAmount, 0),
  taxCode: optionalText,
  taxRate: v.optional(v.pipe(unitAmount, v.maxValue(1))),
  vendorId: optionalText,
  vendorName: optionalText,
  tracksExpiry: v.optional(v.boolean(), false),
  expiryDate: v.optional(
    v.pipe(
      v.string(),
      v.check(
        (day) => parseDayFirst(day) === day,
        inBoth(['The expiry date is not a real day.', 'Mwisho wa matumizi si tarehe halisi.']),
      ),
    ),
  ),
  images: v.optional(v.pipe(v.array(v.string()), v.maxLength(10))),
  imageUrl: optionalText,
  packageComponents: v.optional(v.array(v.object({ itemId: v.string(), quantity: v.pipe(unitAmount, v.gtValue(0)) }))),
  status: v.optional(v.picklist(['active', 'inactive', 'archived']), 'active'),
});

/** A change may correct what the opening stock cost, and what was sold before any stock was known. */
export const changedItemInput = v.object({
  ...itemInput.entries,
  /** The unit cost that those goods had all along. Production: our own field. */
  openingRate: v.optional(unitAmount),
});

/** A create may bring the item's opening stock. */
export const newItemInput = v.object({
  ...itemInput.entries,
  quantity: v.optional(v.pipe(v.number(), v.finite()), 0),
  /** The unit cost of the opening stock; the cost price when absent. Production: our own field. */
  openingRate: v.optional(unitAmount),
  warehouseId: optionalText,
  branchId: optionalText,
});

export type ItemInput = v.InferOutput<typeof itemInput>;
export type ItemChanges = Partial<v.InferOutput<typeof changedItemInput>>;
export type NewItem = v.InferInput<typeof newItemInput>;

export interface PackageComponent {
  itemId: string;
  quantity: number;
  itemName?: string;
  sellingPrice?: number;
  standardCost?: number;
  currencyCode?: string;
  taxRate?: number;
}

/** Goods, a service or a package. Its prices and costs are in its own currency. */
export interface Item extends ItemInput {
  itemId: string;
  sku: string;
  packageComponents?: PackageComponent[];
  /** What it was called before it was renamed, since other records still say so. Production: may be absent. */
  earlierNames?: string[];
  createdAt: string;
  /** In replies: the stock in the branches in view, and the cost that it is carried at. */
  quantityOnHand?: number;
  averageUnitCost?: number;
  /** In replies, of stock in another currency: shillings for one unit of it, as the books carry it. Production: may be absent. */
  bookRate?: number;
  /**
   * In the reply for one item: what a unit of its opening stock cost, as long as nothing was bought since or its cost price
   * is still that, and without any stock the cost price at which it was sold. Production: may be absent.
   */
  openingRate?: number;
}

export interface ImportRowError {
  /** The position in the list that was sent. */
  index?: number;
  /** The row of the sheet, when the sender gave it. */
  row?: number;
  name?: string;
  error: string;
}

export interface ImportOutcome {
  imported: number;
  stockedExisting: number;
  /** Items in the catalogue that got only their first prices. Production: may be absent. */
  pricedExisting?: number;
  failed: number;
  errors: ImportRowError[];
}
