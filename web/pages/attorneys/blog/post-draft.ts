/*
 * Turns a blog post into the plain texts that a form can edit, turns those back into what the
 * server takes, and merges an AI draft into them. Missing values become empty texts on the way in;
 * an empty id or time becomes undefined on the way out.
 */
import type { AiPostDraft, BlogPost, PostBody, PostTexts } from '#contract/attorneys/website/blog-post.ts';
import { slugify } from '#contract/attorneys/website/site.ts';
import { dayAndTimeOf, instantOf } from '#contract/calendar-day.ts';

/** Its tags are one text, and its time is East Africa Time. */
export interface PostDraft extends PostTexts, Pick<PostBody, 'status'> {
  postId: string;
  tags: string;
  scheduledAt: string;
}

/**
 * The default applies only when no post is given, so a new post starts in `Insights` while a
 * stored one without a category stays without.
 */
export function draftFromPost(post: Partial<BlogPost> = { category: 'Insights' }): PostDraft {
  return {
    postId: post.postId ?? '',
    title: post.title ?? '',
    titleSw: post.titleSw ?? '',
    slug: post.slug ?? '',
    excerpt: post.excerpt ?? '',
    excerptSw: post.excerptSw ?? '',
    bodyHtml: post.bodyHtml ?? '',
    bodyHtmlSw: post.bodyHtmlSw ?? '',
    coverImageUrl: post.coverImageUrl ?? '',
    ogImageUrl: post.ogImageUrl ?? '',
    authorName: post.authorName ?? '',
    category: post.category ?? '',
    seoTitle: post.seoTitle ?? '',
    seoDescription: post.seoDescription ?? '',
    status: post.status ?? 'draft',
    tags: post.tags?.join(', ') ?? '',
    scheduledAt: post.scheduledAt ? dayAndTimeOf(post.scheduledAt) : '',
  };
}

/**
 * A status passed in wins over the draft's own, and any other than `scheduled` drops the time.
 * Tags are trimmed and empty ones removed: `land, , tax` gives `land` and `tax`.
 */
export function payloadFromDraft({ postId, tags, scheduledAt, ...draft }: PostDraft, status = draft.status): PostBody {
  return {
    ...draft,
    status,
    postId: postId || undefined,
    slug: draft.slug || slugify(draft.title),
    tags: tags
      .split(',')
      .map((tag) => tag.trim())
      .filter(Boolean),
    scheduledAt: status === 'scheduled' && scheduledAt ? instantOf(scheduledAt) : undefined,
  };
}

/**
 * What the AI wrote wins, but for an address or an author that the post has already, and for what was typed since the
 * AI was `asked`.
 */
export function applyAiDraft(
  draft: PostDraft,
  { slug = '', authorName = '', tags = '', ...texts }: AiPostDraft,
  asked = draft,
): PostDraft {
  const before = new Map<string, string>(Object.entries(asked));
  // A field is untouched if its text is the same as when the AI was asked. Without `asked` the
  // draft is compared with itself, so every field is.
  const untouched = Object.entries(draft).flatMap(([key, text]) => (text === before.get(key) ? key : []));
  const written = { ...texts, tags: Array.isArray(tags) ? tags.join(', ') : tags };
  // Empty AI texts are filtered out and erase nothing. The id and the status are barred, so an
  // answer can neither point the draft at another post nor publish it.
  return {
    ...draft,
    ...Object.fromEntries(
      Object.entries(written).filter(
        ([key, text]) => text && untouched.includes(key) && !['postId', 'status'].includes(key),
      ),
    ),
    slug: draft.slug || slug,
    authorName: draft.authorName || authorName,
  };
}
