/**
 * Names the statuses and text fields of a blog post once, as constant lists, and derives the types
 * from them. Code that loops over the fields and code that is type-checked thus follow the same
 * list.
 */
export const POST_STATUSES = ['draft', 'scheduled', 'published', 'archived'] as const;

export const POST_TEXTS = [
  'title',
  'titleSw',
  'slug',
  'excerpt',
  'excerptSw',
  'bodyHtml',
  'bodyHtmlSw',
  'coverImageUrl',
  'ogImageUrl',
  'authorName',
  'category',
  'seoTitle',
  'seoDescription',
] as const;
export type PostTexts = Record<(typeof POST_TEXTS)[number], string>;

/**
 * Each text is required here, so one that nobody has written must be an empty string, not left
 * out.
 */
export interface PostBody extends PostTexts {
  postId?: string | undefined;
  tags: string[];
  status: (typeof POST_STATUSES)[number];
  scheduledAt?: string | undefined;
}

/**
 * `Partial` makes the whole body optional; `postId` is declared again because a stored post must
 * have one.
 */
export interface BlogPost extends Partial<PostBody> {
  postId: string;
  publishedAt?: string | undefined;
  updatedAt?: string;
}

/**
 * The tags may come as one string instead of a list, so they need splitting before they fit
 * `PostBody`.
 */
export type AiPostDraft = Partial<PostTexts> & { tags?: string[] | string };
