/*
 * Serves the store's products and categories. A product is a shop-side record tied to one
 * Inventory item: prepareProduct makes that tie and fills gaps from the item, while listProducts
 * joins each product with the item's present price and stock. That is why the product collection
 * leaves out its own list and a separate route answers it. Other routes have the language model
 * write a product's texts, store pictures, and copy category names from Inventory.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { MAX_PICTURE_BYTES, type StoreProduct } from '#contract/ecommerce/records.ts';
import { longText, requiredName, shortText } from '#contract/field-shapes.ts';
import { nameKey } from '#contract/name-key.ts';
import { askModel } from '#server/outside/language-model.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { storePicture, uploadedFile } from '#server/platform/files.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { items } from '#server/stock/items.ts';
import { allOffers } from './shelf.ts';
import { categories, freeSlug, type Product, products, STORE_AREA, storeNameOf } from './store-records.ts';
import { describeProduct } from './writer-rules.ts';

const text = v.optional(longText, '');

/**
 * images has no default, so that a missing list can be told from an empty one: the first falls
 * back to the item's pictures, the second means none.
 */
const productInput = v.object({
  inventoryItemId: v.string(),
  ecomTitle: v.optional(shortText, ''),
  categoryId: v.nullish(v.string(), null),
  shortDescription: text,
  fullDescription: text,
  seoTitle: text,
  seoDescription: text,
  images: v.optional(v.array(longText)),
  isVisible: v.optional(v.boolean(), true),
  isFeatured: v.optional(v.boolean(), false),
});

/**
 * Runs for new products and for edits; previous is given only for an edit.
 */
function prepareProduct(context: TenantContext, input: v.InferOutput<typeof productInput>, previous?: Product) {
  // The tie to an item is fixed at creation: on an edit the previous id wins over whatever the
  // input holds.
  const item = items.get(context, previous?.inventoryItemId ?? input.inventoryItemId);
  // An item can be in the store only once. Edits skip the check, as they would find the product
  // itself.
  if (!previous && products.findBy(context, { inventoryItemId: item.itemId })) {
    refuse(409, 'product_already_exists', [`${item.name} is already in the store.`, `${item.name} tayari ipo dukani.`]);
  }
  // The result is not used; the call is there so that an unknown category stops the save. No
  // category at all is allowed.
  if (input.categoryId) categories.get(context, input.categoryId);
  // An empty title also takes the item's name, which ?? would not do.
  const ecomTitle = input.ecomTitle || item.name;
  return {
    ...input,
    ecomTitle,
    inventoryItemId: item.itemId,
    images: input.images ?? item.images ?? (item.imageUrl ? [item.imageUrl] : []),
    slug: previous?.slug ?? freeSlug(ecomTitle, (slug) => products.findBy(context, { slug })),
  };
}

function presentProduct(product: Product): StoreProduct {
  return {
    product_id: product.productId,
    inventory_item_id: product.inventoryItemId,
    ecom_title: product.ecomTitle,
    slug: product.slug,
    category_id: product.categoryId,
    short_description: product.shortDescription,
    full_description: product.fullDescription,
    seo_title: product.seoTitle,
    seo_description: product.seoDescription,
    images: product.images,
    is_visible: product.isVisible,
    is_featured: product.isFeatured,
  };
}

/**
 * Unlike the storefront's list, this one includes hidden products and inactive items. A product
 * whose item was deleted is left out, and a service has no quantity.
 */
function listProducts(context: TenantContext): StoreProduct[] {
  const categoryNames = new Map(categories.list(context).map(({ categoryId, name }) => [categoryId, name]));
  return allOffers(context).map(({ product, item, price, stock }) => ({
    ...presentProduct(product),
    sku: item.sku,
    categoryName: categoryNames.get(product.categoryId ?? ''),
    sellingPrice: price,
    quantity: stock,
  }));
}

/**
 * Names are compared by nameKey both in the sync and when a category is typed, so the two ways
 * agree on what counts as the same name.
 */
const categoryKeys = (context: TenantContext) => new Set(categories.list(context).map(({ name }) => nameKey(name)));

function newCategory(context: TenantContext, name: string) {
  return { name, slug: freeSlug(name, (slug) => categories.findBy(context, { slug })) };
}

/**
 * Adds a category for each item category that the store lacks. Existing ones are neither changed
 * nor removed, so it can be run again at will.
 */
function syncCategories(context: TenantContext) {
  const known = categoryKeys(context);
  const before = known.size;
  for (const { category } of items.list(context)) {
    if (!category || known.has(nameKey(category))) continue;
    // Items often share a category; without this the second such item would insert it again.
    known.add(nameKey(category));
    categories.insert(context, newCategory(context, category));
  }
  // The set grows by one with each insert: 3 names before and 5 after means 2 created.
  return { created: known.size - before };
}

export const productsArea = defineArea({
  ...STORE_AREA,
  routes: [
    serve('GET /ecommerce/products', (context) => ({ products: listProducts(context) })),
    serveCollection(products, {
      path: '/ecommerce/products',
      listKey: 'products',
      omit: ['list', 'read', 'delete'],
      body: productInput,
      prepare: prepareProduct,
      present: (_context, product) => presentProduct(product),
    }),
    serve('POST /ecommerce/products/:productId/enrich', (context) => {
      const { productId, ecomTitle: title, categoryId } = products.get(context, context.params.productId);
      // A product without a category holds null, which is turned into undefined for the lookup;
      // the prompt then gets an empty category name.
      const category = categories.find(context, categoryId ?? undefined)?.name ?? '';
      const prompt = { title, category, storeName: storeNameOf(context) };
      // The note is split off so that it goes back to the caller without being saved among the
      // product's texts.
      const { sandboxNote, ...texts } = askModel(context, prompt, describeProduct);
      return { product: presentProduct(products.update(context, productId, texts)), sandboxNote };
    }),
    serve('POST /ecommerce/product-images/upload', { body: v.object({ file: uploadedFile }) }, (context) => {
      const { file } = context.body;
      // Checked before storePicture, so a file that is too large is never stored.
      if (file.bytes.length > MAX_PICTURE_BYTES)
        refuse(413, 'file_too_large', ['File too large (max 10MB)', 'Faili ni kubwa mno (isizidi 10MB)']);
      return { url: storePicture(context, file).url };
    }),
    serve('POST /ecommerce/categories/sync-from-inventory', syncCategories),
    serveCollection(categories, {
      path: '/ecommerce/categories',
      listKey: 'categories',
      omit: ['read', 'update', 'delete'],
      sort: (first, second) => first.name.localeCompare(second.name),
      body: v.object({ name: requiredName(inBoth(['Category name is required.', 'Jina la kundi linahitajika.'])) }),
      // Updates are omitted above, so this runs for new categories only and need not allow for a
      // category meeting its own name.
      prepare(context, { name }) {
        if (categoryKeys(context).has(nameKey(name)))
          refuse(409, 'already_exists', [`${name} is already a category.`, `${name} tayari ni kundi.`]);
        return newCategory(context, name);
      },
      // The count is taken anew whenever a category is shown, and includes hidden products.
      present: (context, { categoryId, name, slug }) => ({
        category_id: categoryId,
        name,
        slug,
        productCount: products.count(context, { categoryId }),
        is_visible: true,
      }),
    }),
  ],
});
