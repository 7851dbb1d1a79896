/*
 * Serves the catalogue over HTTP: reading, making, changing and deleting items, bulk work,
 * categories, settings and pictures. Handlers check rights and input, hand the work to the
 * catalogue and stock functions, and pass items through the member's view before replying, so
 * costs are cleared even in the answer to someone who has just saved one. Making, changing or
 * deleting a single item also leaves an audit entry. The bulk delete and bulk category routes run
 * each id in its own transaction and report how many were refused.
 */
import * as v from 'valibot';
import { requiredText } from '#contract/field-shapes.ts';
import { changedItemInput, newItemInput } from '#contract/inventory/item.ts';
import { isSameName } from '#contract/name-key.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { Caller } from '#server/platform/company/module-roles.ts';
import { holdsModule, requireModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { fewAtATime } from '#server/platform/few-at-a-time.ts';
import { pictureReply, storePicture, uploadedFile } from '#server/platform/files.ts';
import { Refusal, refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { validate } from '#server/platform/validate.ts';
import { items } from '#server/stock/items.ts';
import { catalogSettings, openCatalog } from './catalog.ts';
import { deleteItem, packagedItemIds } from './delete-items.ts';
import { isForSale } from './for-sale.ts';
import { addsItemsInForms, CATALOG_MODULES, COST_READERS, INVENTORY_ONLY, ITEM_MAKERS } from './inventory-modules.ts';
import { itemsAsCsv, itemViewFor, listItems, presentItem } from './item-list.ts';
import { createItem, importItems, tellName } from './new-items.ts';
import { followCostPrice, openingRateOf } from './opening-stock.ts';
import { settleCounts } from './settle-counts.ts';

/**
 * Spread into the routes that people outside Inventory may also need, such as adding an item while
 * filling in a form.
 */
const MAKING = {
  admits: (context: Caller) => holdsModule(context, ITEM_MAKERS) || addsItemsInForms(context),
};

/**
 * This is 5,242,880 bytes, and a picture of exactly that size is accepted.
 */
const MAX_PICTURE_BYTES = 5 * 1024 * 1024;

/**
 * Items hold their category as a plain name, not as an id from here. This collection lets a
 * category exist before an item uses it.
 */
const categories = defineCollection<{ categoryId: string; name: string }, 'categoryId'>({
  name: 'inventory-categories',
  module: 'inventory',
  noun: 'category',
  idField: 'categoryId',
});

const itemIds = v.pipe(v.array(v.string()), v.maxLength(500));
const categoryName = requiredText();
const settingsInput = v.object({
  codeMode: v.picklist(['sku', 'part_number']),
  allowDuplicateNames: v.boolean(),
  wholesalePricing: v.boolean(),
});

/**
 * The name is copied into the entry, so it can still be read there once the item is gone.
 */
function audit(context: MemberContext, action: string, item: { itemId: string; name: string }): void {
  recordAudit(context, { entityType: 'item', entityId: item.itemId, action, summary: item.name });
}

/** Does the work for each id by itself, and counts those that were not refused. */
function countDone(context: MemberContext, ids: string[], work: (id: string) => unknown): number {
  // The filter runs the work and keeps the ids that succeeded. Nothing here awaits the work, so it
  // must be synchronous: a promise that fails later would still count as done.
  return ids.filter((id) => {
    try {
      context.db.transaction(() => work(id));
      return true;
    } catch (failure) {
      // Only a refusal counts as a failed id. Other errors go on up and stop the remaining ids.
      if (failure instanceof Refusal) return false;
      throw failure;
    }
  }).length;
}

export const itemsArea = defineArea({
  modules: CATALOG_MODULES,
  readModules: [...COST_READERS, 'teamwork'],
  routes: [
    serve('GET /inventory/items', (context) => {
      // The CSV needs no item view, because it adds its cost column only for members who may see
      // costs.
      if (context.query.format === 'csv') return itemsAsCsv(context);
      const page = listItems(context);
      return { ...page, items: page.items.map(itemViewFor(context)) };
    }),
    serve('GET /inventory/items/:itemId', (context) => {
      const item = items.get(context, context.params.itemId);
      // The opening rate is added before the view is applied, so that the view can clear it along
      // with the other costs.
      return itemViewFor(context)({ ...presentItem(context, item), openingRate: openingRateOf(context, item) });
    }),

    serve('POST /inventory/items', { ...MAKING, body: newItemInput }, (context) => {
      const item = createItem(context, context.body);
      audit(context, 'created', item);
      return reply(201, itemViewFor(context)(presentItem(context, item)));
    }),

    serve('PUT /inventory/items/:itemId', { ...MAKING, body: v.looseObject({}) }, (context) => {
      // An order or an invoice keeps a line's text for next time. Prices and codes change in Inventory alone.
      if (Object.keys(context.body).some((field) => field !== 'description')) requireModule(context, ['inventory']);
      // The stored item is kept for the steps after saving, which compare it with the new one.
      const previous = items.get(context, context.params.itemId);
      // The changes are laid over the stored item and the whole is validated, so a body with one
      // field is enough. The opening rate is split off because it is handled by followCostPrice,
      // not saved with the fields.
      const { openingRate, ...fields } = validate(changedItemInput, { ...previous, ...context.body });
      const item = openCatalog(context).save(fields, previous);
      followCostPrice(context, previous, item, openingRate);
      // This looks at the item as it was before the change: one that was already for sale skips
      // the settling.
      if (!isForSale(context, previous)) settleCounts(context, item.itemId);
      tellName(context, item, previous);
      audit(context, 'updated', item);
      return itemViewFor(context)(presentItem(context, item));
    }),

    serve('DELETE /inventory/items/:itemId', INVENTORY_ONLY, (context) => {
      const { itemId } = context.params;
      // The audit comes first because it reads the name from the stored item, which has to exist
      // at that point.
      audit(context, 'deleted', items.get(context, itemId));
      deleteItem(context, itemId, packagedItemIds(context, [itemId]));
      return { deleted: true };
    }),

    serve(
      'POST /inventory/items/bulk',
      { ...INVENTORY_ONLY, body: v.object({ items: v.array(v.looseObject({})) }) },
      (context) => fewAtATime(context.body.items, (few, start) => importItems(context, few, start)),
    ),

    serve('POST /inventory/items/bulk-delete', { ...INVENTORY_ONLY, body: v.object({ itemIds }) }, (context) => {
      const ids = context.body.itemIds;
      // Worked out once for the whole request and shared by each deletion.
      const packaged = packagedItemIds(context, ids);
      const deleted = countDone(context, ids, (id) => {
        // The entry and the deletion share a transaction, so a refused deletion does not leave an
        // entry saying the item was deleted.
        audit(context, 'deleted', items.get(context, id));
        deleteItem(context, id, packaged);
      });
      // With 10 ids and 2 refusals this answers 8 deleted and 2 failed.
      return { deleted, failed: ids.length - deleted };
    }),

    serve(
      'POST /inventory/items/bulk-category',
      { ...INVENTORY_ONLY, body: v.object({ itemIds, category: categoryName }) },
      (context) => {
        const { itemIds: ids, category } = context.body;
        // The name does not have to be in the categories collection, since the category list below
        // also gathers names from items.
        const updated = countDone(context, ids, (id) => items.update(context, id, { category }));
        return { updated, failed: ids.length - updated };
      },
    ),

    serve('GET /inventory/categories', (context) => {
      const names = [
        ...categories.list(context).map(({ name }) => name),
        ...items.list(context).map(({ category }) => category),
      ];
      // The Set joins names that are spelled exactly alike, and flatMap drops empty ones: Steel,
      // Steel and undefined give one entry.
      return { categories: [...new Set(names)].flatMap((name) => (name ? [{ name }] : [])) };
    }),

    serve('POST /inventory/categories', { ...MAKING, body: v.object({ name: categoryName }) }, (context) => {
      const { name } = context.body;
      const isTaken = categories.list(context).some((category) => isSameName(category.name, name));
      // Both sources are checked because the list above merges them: a name that only an item
      // carries is taken too.
      if (isTaken || items.findBy(context, { category: name }))
        refuse(409, 'category_already_exists', ['Category already exists', 'Kundi hili tayari lipo']);
      return reply(201, categories.insert(context, { name }));
    }),

    serve('GET /inventory/catalog-settings', (context) => catalogSettings.read(context)),
    serve('PUT /inventory/catalog-settings', { ...INVENTORY_ONLY, body: settingsInput }, (context) =>
      catalogSettings.merge(context, context.body),
    ),

    serve('POST /inventory/item-images/upload', { ...MAKING, body: v.object({ file: uploadedFile }) }, (context) => {
      const { file } = context.body;
      // Size is checked before storing, so a picture that is too large is not kept.
      if (file.bytes.length > MAX_PICTURE_BYTES)
        refuse(413, 'file_too_large', ['Image too large (max 5 MB).', 'Picha ni kubwa mno (isizidi MB 5).']);
      // The path returned is the one that the public route below answers.
      return reply(201, { url: `/inventory/item-images/${storePicture(context, file).fileName}` });
    }),
    servePublic('GET /inventory/item-images/:fileName', (context) => pictureReply(context, context.params.fileName)),
  ],
});
