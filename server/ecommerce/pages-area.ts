/*
 * Serves the store's content pages: a collection that owners edit by hand, and a route that has
 * the language model write a page. A new page from either way goes through newPage, which gives it
 * a slug that no other page of the tenant holds. pageInput is the shape both must meet, so a page
 * from the model is checked like a typed one before it is stored.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { optionalLongText, requiredName, shortText } from '#contract/field-shapes.ts';
import { askModel } from '#server/outside/language-model.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { contentPages, freeSlug, STORE_AREA, storeNameOf } from './store-records.ts';
import { writePage } from './writer-rules.ts';

const pageInput = v.object({
  title: requiredName(inBoth(['Enter a page title first', 'Weka kwanza kichwa cha ukurasa'])),
  content: v.optional(v.pipe(v.string(), v.maxLength(200_000)), ''),
  is_published: v.optional(v.boolean(), false),
  showInFooter: v.optional(v.boolean(), false),
});

const pageRequest = v.object({ pageType: requiredName(), title: v.optional(shortText), prompt: optionalLongText });

function newPage(context: TenantContext, page: v.InferOutput<typeof pageInput>) {
  return { ...page, slug: freeSlug(page.title, (slug) => contentPages.findBy(context, { slug })) };
}

export const contentPagesArea = defineArea({
  ...STORE_AREA,
  routes: [
    serveCollection(contentPages, {
      path: '/ecommerce/pages',
      listKey: 'pages',
      omit: ['read'],
      body: pageInput,
      // An edited page keeps its first slug even under a new title, so its address stays the same.
      prepare: (context, page, previous) => (previous ? { ...page, slug: previous.slug } : newPage(context, page)),
      present: (_context, { pageId, title, slug, content, is_published, showInFooter }) => ({
        page_id: pageId,
        title,
        slug,
        content,
        is_published,
        show_in_footer: showInFooter,
      }),
    }),
    serve('POST /ecommerce/generate-page', { body: pageRequest }, (context) => {
      const written = askModel(context, { ...context.body, storeName: storeNameOf(context) }, writePage);
      // With a title in the request the text is only returned; without one the page is stored as
      // well. Parsing drops unknown fields and fills defaults, such as is_published false.
      if (!context.body.title) contentPages.insert(context, newPage(context, v.parse(pageInput, written)));
      return written;
    }),
  ],
});
