/*
 * Runs the blog of a firm's website from writing to publication. savePost stores a post under a
 * slug of its own, with cleaned article text and a schedule time in one fixed format.
 * publishDuePosts relies on that format when it runs as due work and turns scheduled posts into
 * published ones. The generate route only hands a draft back to the editor, so it reaches the blog
 * through a later save.
 */
import * as v from 'valibot';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { POST_STATUSES, POST_TEXTS, type PostBody } from '#contract/attorneys/website/blog-post.ts';
import { slugify } from '#contract/attorneys/website/site.ts';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { optionalText, requiredLongText, requiredName, shortText } from '#contract/field-shapes.ts';
import { askModel } from '#server/outside/language-model.ts';
import { defineArea } from '#server/platform/area.ts';
import { can } from '#server/platform/company/rights.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { safeArticle } from '#server/platform/safe-article.ts';
import { serve } from '#server/platform/serve.ts';
import { FIRM_AREA } from '../firm-records.ts';
import { pictureInput } from './site-input.ts';
import { blogPosts, storeAsset } from './site-records.ts';
import { paintCover, writePost } from './writer-rules.ts';

const article = v.pipe(v.string(), v.maxLength(500_000));

/**
 * Every name in POST_TEXTS gets the same optional shape, so a text that is left out of a save is
 * stored as an empty string. The entries that follow replace any of the same name, which is how
 * title becomes required.
 */
const postInput = v.object({
  ...v.entriesFromList(POST_TEXTS, v.optional(article, '')),
  postId: optionalText,
  title: requiredName(inBoth(['Title is required', 'Kichwa kinahitajika'])),
  tags: v.optional(v.pipe(v.array(shortText), v.maxLength(50)), []),
  status: v.picklist(POST_STATUSES),
  scheduledAt: v.optional(
    v.pipe(v.string(), v.isoTimestamp(inBoth(['Pick a schedule time', 'Chagua muda wa kuchapisha']))),
  ),
});

const writerOrder = v.object({
  prompt: requiredLongText,
  mode: v.picklist(['generate', 'improve']),
  existingTitle: shortText,
  existingHtml: article,
  generateCover: v.boolean(),
});

function savePost(context: TenantContext, { postId, scheduledAt, ...input }: PostBody) {
  // Reading the post first gives savePost the earlier publishedAt and settles whether it updates
  // or inserts.
  const stored = postId ? blogPosts.get(context, postId) : undefined;
  const slug = slugify(input.slug || input.title);
  // A post that is being edited may keep its own slug; a new one has no postId, so any match
  // refuses it.
  if (blogPosts.list(context, { slug }).some((other) => other.postId !== postId))
    refuse(409, 'slug_taken', [
      'Another post has this address. Change the slug.',
      'Makala nyingine ina anwani hii. Badilisha anwani.',
    ]);
  // The schedule is turned into UTC, so 2027-02-01T10:00:00+03:00 is stored as
  // 2027-02-01T07:00:00.000Z and can be compared as text. The first publishedAt is kept for good:
  // a post published on 1 March, withdrawn and published again on 10 March still shows 1 March.
  const post = {
    ...input,
    slug,
    bodyHtml: safeArticle(input.bodyHtml),
    bodyHtmlSw: safeArticle(input.bodyHtmlSw),
    scheduledAt: scheduledAt ? new Date(scheduledAt).toISOString() : '',
    publishedAt: stored?.publishedAt ?? (input.status === 'published' ? now().toISOString() : undefined),
  };
  return stored ? blogPosts.update(context, stored.postId, post) : blogPosts.insert(context, post);
}

function publishDuePosts(context: TenantContext): void {
  for (const { postId, scheduledAt } of blogPosts.list(context, { status: 'scheduled' })) {
    // Both sides have the same ISO form in UTC, so comparing the strings compares the times. An
    // empty schedule is never due. The post is dated by its schedule and not by this run: one set
    // for 07:00 and picked up at 07:04 shows 07:00.
    if (scheduledAt && scheduledAt <= now().toISOString())
      blogPosts.update(context, postId, { status: 'published', publishedAt: scheduledAt });
  }
}

/**
 * Besides guarding the writing routes, this decides what the list shows: without it a member gets
 * published posts only.
 */
const permission = firmRoles.right('diy.write');

export const blogArea = defineArea({
  ...FIRM_AREA,
  dueWork: [publishDuePosts],
  routes: [
    serve('GET /attorneys/blog-posts', (context) => ({
      posts: blogPosts.list(context, can(context, permission) ? {} : { status: 'published' }, { descending: true }),
    })),
    serve('POST /attorneys/blog-posts', { body: postInput, permission }, (context) => savePost(context, context.body)),
    serve('DELETE /attorneys/blog-posts/:postId', { permission }, (context) => {
      blogPosts.remove(context, blogPosts.get(context, context.params.postId).postId);
      return { ok: true };
    }),
    serve('POST /attorneys/blog-posts/:postId/cover', { body: pictureInput, permission }, (context) =>
      blogPosts.update(context, context.params.postId, { coverImageUrl: storeAsset(context, context.body) }),
    ),
    // The answer is always a draft, so that nothing typed is replaced unseen.
    serve('POST /attorneys/blog-posts/generate', { body: writerOrder, permission }, (context) => {
      const { draft, sandboxNote } = askModel(context, context.body, writePost);
      // One picture serves as both the cover and the image for sharing, and both stay undefined
      // when no cover was asked for.
      const coverImageUrl = context.body.generateCover ? paintCover(context) : undefined;
      return { draft: { ...draft, coverImageUrl, ogImageUrl: coverImageUrl }, sandboxNote };
    }),
  ],
});
