/*
 * Serves the routes that create, list, change, queue and delete social posts, and registers
 * publishDuePosts as the area's due work. A new post is stored as a draft even when it carries a
 * time. The queue route then publishes it at once or marks it scheduled, and the due work
 * publishes it when its time has come. Creating, updating and deleting leave an audit entry
 * through auditPost.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { optionalText, trimmedText } from '#contract/field-shapes.ts';
import { PENDING_STATUSES, type Post } from '#contract/social-media/post.ts';
import type { ClientScope } from '#contract/social-media/social-requests.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { channelInScope, ofChannelsInScope } from './connections.ts';
import { isDue, posts, publishDuePosts, publishPost } from './posts.ts';

const MOST_PENDING = 30;

const body = v.pipe(trimmedText, v.maxLength(10_000));
const mediaUrl = v.pipe(
  v.string(),
  v.regex(
    /^(https?:\/\/|\/(api\/)?media\/)/i,
    inBoth(['A media address must be a web address.', 'Anwani ya picha au video lazima iwe anwani ya tovuti.']),
  ),
);
/**
 * This 30 limits the files of one post and has nothing to do with MOST_PENDING.
 */
const mediaUrls = v.optional(v.pipe(v.array(mediaUrl), v.maxLength(30)));
const scheduledFor = v.optional(
  v.pipe(v.string(), v.isoTimestamp(inBoth(['The scheduled time is not valid.', 'Muda uliopangwa si sahihi.']))),
);

const newPost = v.object({
  clientId: optionalText,
  connectionId: v.string(),
  body,
  utmCampaign: optionalText,
  mediaUrls,
  thumbnailUrl: v.optional(mediaUrl),
  scheduledFor,
  tiktokPost: v.optional(
    v.object({
      privacyLevel: v.string(),
      disableComment: v.boolean(),
      disableDuet: v.boolean(),
      disableStitch: v.boolean(),
      brandOrganic: v.boolean(),
      brandContent: v.boolean(),
    }),
  ),
});
/**
 * connectionId is not among the changes, so a post stays with its account and the provider stored
 * beside it stays right.
 */
const postChanges = v.object({ clientId: optionalText, body: v.optional(body), scheduledFor, mediaUrls });

/**
 * The account is checked only when a client is named. Without one, posts of disabled accounts can
 * still be opened, in line with the unnarrowed list that shows them.
 */
function postInScope(context: TenantContext, postId: string, scope: ClientScope): Post {
  const post = posts.get(context, postId);
  if (scope.clientId) channelInScope(context, post.connectionId, scope);
  return post;
}

/**
 * Counts what is pending before the new post joins: with 29 pending one more is let in, with 30 it
 * is refused.
 */
function requireRoomToSchedule(context: TenantContext): void {
  if (posts.count(context, { status: { in: PENDING_STATUSES } }) >= MOST_PENDING) {
    refuse(409, 'scheduling_limit_reached', [
      `At most ${MOST_PENDING} posts may be pending.`,
      `Machapisho yanayosubiri hayawezi kuzidi ${MOST_PENDING}.`,
    ]);
  }
}

function requireUnpublished({ status }: Post): void {
  if (status === 'published')
    refuse(409, 'post_already_published', ['This post has been published already.', 'Chapisho hili limeshachapishwa.']);
}

/** A post has no name, so it goes by its first words. */
function auditPost(context: TenantContext, action: string, post: Post): Post {
  // Hands the post back, so a route can wrap its store call and return the result. A text of 60
  // characters is kept whole; one of 61 is cut to the first 60, loses trailing spaces and gains an
  // ellipsis.
  const { postId, body: text } = post;
  const summary = text.length > 60 ? `${text.slice(0, 60).trimEnd()}…` : text;
  recordAudit(context, { entityType: 'post', entityId: postId, action, summary });
  return post;
}

export const socialPostsArea = defineArea({
  modules: ['social_media'],
  dueWork: [publishDuePosts],
  routes: [
    serve('GET /social-media/posts', (context) => ({
      posts: posts.list(context, ofChannelsInScope(context, context.query)).toReversed(),
    })),

    serve('GET /social-media/posts/:postId', (context) => postInScope(context, context.params.postId, context.query)),

    serve('POST /social-media/posts', { body: newPost }, (context) => {
      // clientId only sets the scope of the request, so it is split off and not stored with the
      // post.
      const { clientId, ...post } = context.body;
      // The provider is copied from the account and not taken from the caller, so the two cannot
      // disagree.
      const { provider } = channelInScope(context, post.connectionId, { clientId });
      if (!post.body && !post.mediaUrls?.length)
        refuse(400, 'post_empty', ['A post needs a text or media.', 'Chapisho linahitaji maandishi, picha au video.']);
      if (post.scheduledFor) requireRoomToSchedule(context);
      return auditPost(context, 'created', posts.insert(context, { ...post, provider, status: 'draft' }));
    }),

    serve(
      'POST /social-media/posts/:postId/queue',
      { body: v.object({ clientId: optionalText, scheduledFor }) },
      (context) => {
        const stored = postInScope(context, context.params.postId, context.body);
        requireUnpublished(stored);
        // The time is stored first because isDue reads it from the updated post. Without a new
        // time the stored one holds; with neither, the post counts as due and is published at
        // once.
        const post = posts.update(context, stored.postId, {
          scheduledFor: context.body.scheduledFor ?? stored.scheduledFor,
        });
        if (isDue(post)) return publishPost(context, post);
        // A scheduled post already has its place, so moving its time must not fail because the
        // limit is reached.
        if (post.status !== 'scheduled') requireRoomToSchedule(context);
        // Clearing the reason lets a post that failed before go back into the schedule without its
        // old error.
        return posts.update(context, post.postId, { status: 'scheduled', failureReason: undefined });
      },
    ),

    serve('PUT /social-media/posts/:postId', { body: postChanges }, (context) => {
      const { clientId, ...changes } = context.body;
      const post = postInScope(context, context.params.postId, { clientId });
      // A deleted file is taken off published posts too.
      if (changes.body !== undefined || changes.scheduledFor) requireUnpublished(post);
      return auditPost(context, 'updated', posts.update(context, post.postId, changes));
    }),

    serve('DELETE /social-media/posts/:postId', (context) => {
      // Loaded before the removal, because the audit entry needs the words of the post that is
      // then gone.
      const post = posts.get(context, context.params.postId);
      posts.remove(context, post.postId);
      auditPost(context, 'deleted', post);
      return { ok: true };
    }),
  ],
});
