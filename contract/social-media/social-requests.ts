/*
 * Adds the requests of the social media pages to the shared table: connecting accounts, writing
 * and queueing posts, reading figures, answering the inbox, and keeping an agency's clients and
 * packages. Most of them carry the company and, where one is chosen, the client brand, which
 * `Scoped` joins. A post is created first, and the id in the reply is then used to queue, change
 * or delete it. Inbox actions name both the account and the message.
 */
import type { AgencyClient, AgencyPackage, AsListed, ClientBill, ClientInput } from '../agency/agency.ts';
import type { OfTenant } from '../requests.ts';
import type { ChannelGroup, SocialConnection } from './connection.ts';
import type { InboxMessage } from './inbox.ts';
import type { AccountStats, Post, PostContent, PublishJob, Snapshot, TikTokCreator } from './post.ts';

/** The client brand in scope, when there is one. */
export interface ClientScope {
  clientId?: string | undefined;
}

/** One account or one network, never both. */
export interface ChannelFilter {
  connectionId?: string | undefined;
  provider?: string | undefined;
}

/**
 * Both ends are required. A request that can do without them takes a `Partial` of this.
 */
export interface TimeWindow {
  periodStart: string;
  periodEnd: string;
}

/**
 * There is no connection id in it, so a result can be matched to an account only by its network
 * and names.
 */
export interface HealthResult {
  provider: string;
  displayName?: string | undefined;
  accountHandle?: string | undefined;
  healthy?: boolean;
  error?: string | undefined;
}

/**
 * Each field is optional, so that a reply may be a text, a file or both.
 */
export interface ReplyContent {
  text?: string | undefined;
  mediaUrl?: string | undefined;
  quotedMessageId?: string | undefined;
}

type Scoped = OfTenant & ClientScope;
/**
 * An item of the inbox is addressed by its account and its own id together.
 */
type OfItem = Scoped & { connectionId: string; messageId: string };
/**
 * A reply can carry an `error` under a status of success, so the status alone does not tell that
 * the action was done.
 */
type Done = { success?: boolean; error?: string };
/**
 * The id may be absent, so a caller cannot count on a linked customer after saving.
 */
type SavedClient = { crmCustomerId?: string };

/**
 * The entries merge with those of the other areas. The same address declared twice with different
 * types does not compile.
 */
declare module '#contract/requests.ts' {
  interface Requests {
    'GET /social-media/connections': { query: Scoped; reply: { connections?: SocialConnection[] } };
    'GET /social-media/connections/check': { query: Scoped; reply: { results?: HealthResult[] } };
    'GET /social-media/connections/stats': { query: Scoped & ChannelFilter; reply: { stats?: AccountStats[] } };
    'POST /social-media/connection-intents': {
      body: OfTenant & { provider: string; createdByUserId: string; appRedirectUrl: string };
      /**
       * Every level is optional. Look for `authorizationUrl` before sending the user on, since a
       * reply may list missing setup instead.
       */
      reply: { authorization?: { readyForOAuth?: boolean; authorizationUrl?: string; requiredVexlaSetup?: string[] } };
    };
    'POST /social-media/connections/assign-client': {
      /**
       * Null, not an absent field, leaves the account without a client, as the agency's own
       * channels are.
       */
      body: OfTenant & { connectionId: string; clientId: string | null };
    };
    'POST /social-media/connections/:connectionId/disconnect': { body: Scoped };
    /** Settings disconnects the company's WhatsApp number. */
    'POST /social-media/connections/:connectionId/disable': { body: OfTenant & { disabledByUserId: string } };
    'GET /social-media/connections/:connectionId/tiktok-creator': { query: Scoped; reply: TikTokCreator; own: true };

    'GET /social-media/preferences': {
      /**
       * The literal key ties the value to channel groups. Another preference needs a type of its
       * own here and in the PUT below.
       */
      query: OfTenant & { key: 'channel_groups' };
      reply: { value?: ChannelGroup[] | null };
    };
    'PUT /social-media/preferences': { body: OfTenant & { key: 'channel_groups'; value: ChannelGroup[] } };

    'GET /social-media/posts': { query: Scoped; reply: { posts?: Post[] } };
    'GET /social-media/posts/:postId': { query: ClientScope; reply: Post };
    'POST /social-media/posts': {
      /**
       * It takes one `connectionId`, so one message for three accounts is three requests and makes
       * three posts.
       */
      body: Scoped & PostContent & { branchId: string; connectionId: string; createdByUserId: string };
      reply: { postId: string };
    };
    'POST /social-media/posts/:postId/queue': {
      /**
       * The post already has an account and perhaps a time, so both may be left out here.
       */
      body: Scoped & { queuedByUserId: string; connectionId?: string; scheduledFor?: string | undefined };
      /**
       * Check the job's `status` even when the request succeeds, as a refusal by the network
       * arrives in it.
       */
      reply: PublishJob;
    };
    /** Production: refuse a new text for one that is out with the code `post_already_published`. */
    'PUT /social-media/posts/:postId': {
      /**
       * Only these three can change, and any of them may be left out. The account and the TikTok
       * choices stay as they were created.
       */
      body: Scoped & Partial<Pick<PostContent, 'body' | 'scheduledFor' | 'mediaUrls'>>;
    };
    'DELETE /social-media/posts/:postId': { query: OfTenant };
    'POST /social-media/media/delete': { body: OfTenant & { key: string } };

    'GET /social-media/analytics/snapshots': {
      /**
       * The period may be left out or given by one end, while the summary below requires both.
       */
      query: Scoped & ChannelFilter & Partial<TimeWindow>;
      reply: { snapshots?: Snapshot[] };
    };
    'GET /social-media/analytics/summary': { query: Scoped & ChannelFilter & TimeWindow };

    /** `force` rebuilds the inbox from the networks, which is slow. */
    'GET /social-media/inbox': {
      /**
       * There is no `false`: the field is left out for an ordinary read.
       */
      query: Scoped & { force?: true | undefined };
      reply: { messages?: InboxMessage[] };
      own: true;
    };
    'POST /social-media/inbox/reply': {
      body: OfItem & ReplyContent;
      reply: Done & { replyId?: string; hint?: string };
      own: true;
    };
    'POST /social-media/inbox/like': { body: OfItem & { liked: boolean }; reply: Done; own: true };
    'POST /social-media/inbox/mark-read': { body: Scoped & { messageId: string }; own: true };
    'POST /social-media/inbox/mark-unread': { body: Scoped & { messageId: string } };
    'POST /social-media/inbox/assign': {
      /**
       * All three are required strings, so the type has no null with which to clear an assignment.
       */
      body: OfTenant & Record<'conversationKey' | 'assignedToUserId' | 'assignedToName', string>;
      reply: { ok?: boolean; error?: string };
    };
    'POST /social-media/inbox/edit': { body: OfItem & { text: string }; reply: Done };
    'POST /social-media/inbox/hide': { body: OfItem & { hidden: boolean }; reply: Done };
    'POST /social-media/inbox/repost': { body: OfItem; reply: Done };
    'POST /social-media/inbox/unrepost': { body: OfItem; reply: Done };
    'DELETE /social-media/inbox/delete': {
      body: OfItem & { provider: string; type: string };
      /**
       * This reply has neither `success` nor `error`, unlike those of the other actions on an
       * item.
       */
      reply: { hidden?: boolean; localOnly?: boolean };
    };

    'GET /social-media/clients': { query: OfTenant; reply: { clients?: AsListed<AgencyClient, 'clientId'>[] } };
    /**
     * Production: whoever is new to the customer book by this has the invoices that were typed to their name. A corrected
     * name follows as a firm client's does.
     */
    'POST /social-media/clients': { body: OfTenant & ClientInput & { createdByUserId: string }; reply: SavedClient };
    'PATCH /social-media/clients/:clientId': { body: OfTenant & ClientInput; reply: SavedClient };
    'DELETE /social-media/clients/:clientId': { query: OfTenant; own: true };
    'GET /social-media/clients/:clientId/bills': { query: OfTenant; reply: { bills?: ClientBill[] } };
    'POST /social-media/clients/:clientId/bill': {
      body: OfTenant & { packageId?: string | undefined };
      /**
       * The address may be absent, so a caller needs a path for a bill without a checkout page.
       */
      reply: { checkoutUrl?: string | undefined };
    };
    'GET /social-media/packages': { query: OfTenant; reply: { packages?: AsListed<AgencyPackage, 'packageId'>[] } };
    'POST /social-media/packages': { body: OfTenant & { name: string; billingCycle: string; priceTzs: number } };
    'PATCH /social-media/packages/:packageId': { body: OfTenant & { name: string; priceTzs: number } };
    'DELETE /social-media/packages/:packageId': { query: OfTenant };
  }
}
