/*
 * Holds what the blog screens share: the list of posts, the wording of their statuses and the way
 * into the composer, whose code is imported only when a post is opened.
 */
import type { BlogPost, PostBody } from '#contract/attorneys/website/blog-post.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { firm } from '../firm-data.ts';

export const blogPosts = firm.list('GET /attorneys/blog-posts', 'posts?');

export const postStatuses = vocabulary<PostBody['status']>({
  draft: ['Draft', 'Rasimu'],
  scheduled: ['Scheduled', 'Imepangwa', 'info'],
  published: ['Published', 'Imechapishwa', 'success'],
  archived: ['Archived', 'Imehifadhiwa kando'],
});

/**
 * Without a post the composer starts a new one. If `forDialog` gives nothing back, nothing is
 * opened.
 */
export const openPost = async (post?: BlogPost, withAi = false) =>
  void (await forDialog(import('./composer.tsx')))?.openComposer(post, withAi);
