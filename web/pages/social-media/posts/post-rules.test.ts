/*
 * Pins down what `copiesOf` counts as a copy, with one listed post for each way to miss.
 */
import { expect, test } from 'vitest';
import type { Post } from '#contract/social-media/post.ts';
import { copiesOf } from './post-rules.ts';

/**
 * The connection id repeats the post id, so each post sits on a channel of its own.
 */
const post = (postId: string, changes: Partial<Post> = {}): Post => ({
  postId,
  provider: 'x',
  connectionId: postId,
  body: 'Mabati 2,800',
  status: 'scheduled',
  scheduledFor: '2026-03-05T09:00:00+03:00',
  createdAt: '2026-03-01T09:00:00Z',
  ...changes,
});

test('a copy is the same whole text, for the same minute, still to go out', () => {
  const listed = [
    post('x'),
    post('facebook', { scheduledFor: '2026-03-05T06:00:20Z' }),
    post('other text', { body: 'Mabati 2,800 kila moja' }),
    post('later', { scheduledFor: '2026-03-05T09:01:00+03:00' }),
    post('gone out', { status: 'published' }),
  ];
  // `06:00:20Z` is 09:00:20 in East Africa, the same minute as `09:00:00+03:00`. The post itself
  // is passed over by its id.
  expect(copiesOf(post('x'), listed).map(({ postId }) => postId)).toEqual(['facebook']);
  expect(copiesOf(post('gone out', { status: 'published' }), listed)).toEqual([]);
});
