/**
 * Describes a social media post from its content to the outcome of its publishing, and adds up the
 * figures that the networks report. A `Post` joins what was written (`PostContent`) with how its
 * sending went (`PublishJob`), for one account. Snapshots carry the metrics of an account or a
 * post, and `metricTotal` sums chosen ones across them, which `engagementsIn` uses for its three.
 */
export interface TikTokPost {
  privacyLevel: string;
  disableComment: boolean;
  disableDuet: boolean;
  disableStitch: boolean;
  brandOrganic: boolean;
  brandContent: boolean;
}

/** What TikTok lets one account do. */
export interface TikTokCreator {
  privacyLevels: string[];
  commentDisabled?: boolean;
  duetDisabled?: boolean;
  stitchDisabled?: boolean;
  canPost: boolean;
  blockReason?: string;
  maxVideoSeconds?: number;
}

export interface PostContent {
  body: string;
  utmCampaign?: string | undefined;
  mediaUrls?: string[] | undefined;
  thumbnailUrl?: string | undefined;
  tiktokPost?: TikTokPost | undefined;
  /** As `2026-03-05T09:00:00+03:00`. */
  scheduledFor?: string | undefined;
}

/** The network's refusal comes as a job that has `failed`, under a status of success. */
export interface PublishJob {
  status: string;
  provider?: string;
  failureReason?: string | undefined;
  /**
   * The reason may come under either spelling, so a reader has to look at both.
   */
  failure_reason?: string;
}

/** One message for one account. */
export interface Post extends PostContent, PublishJob {
  postId: string;
  connectionId: string;
  /**
   * Required here, though a `PublishJob` alone may lack it.
   */
  provider: string;
  createdAt: string;
}

export const PENDING_STATUSES = ['scheduled', 'queued'];

/**
 * The ending must close the address or stand before a query or fragment: `clip.MP4?v=1` is a
 * video, `clip.mp4.jpg` is not.
 */
export const isVideoUrl = (url: string) => /\.(mp4|mov|avi|webm|mkv)([?#]|$)/i.test(url);

export const METRICS = [
  'impressions',
  'reach',
  'clicks',
  'likes',
  'comments',
  'shares',
  'saves',
  'followerDelta',
  'leadsGenerated',
] as const;

export type Metric = (typeof METRICS)[number];

/** The metrics of one account or one post over one period. */
export interface Snapshot extends Partial<Record<Metric, number | string>> {
  provider: string;
  postId?: string | undefined;
  periodStart?: string;
  periodEnd?: string;
  capturedAt?: string;
}

/**
 * A metric may be absent or come as text: "12" adds 12, while a missing or unreadable one adds 0.
 * Without that fallback a single gap would turn the whole total into NaN. No snapshots give 0.
 */
export function metricTotal(snapshots: readonly Snapshot[], ...metrics: Metric[]): number {
  let total = 0;
  for (const snapshot of snapshots) for (const metric of metrics) total += Number(snapshot[metric]) || 0;
  return total;
}

/**
 * Saves and clicks are left out of this sum.
 */
export const engagementsIn = (snapshots: readonly Snapshot[]) => metricTotal(snapshots, 'likes', 'comments', 'shares');

export interface AccountStats extends Partial<
  Record<'followers' | 'impressions' | 'engagement' | 'likes' | 'comments' | 'shares', number>
> {
  provider: string;
  displayName?: string | undefined;
  accountHandle?: string | undefined;
  profilePicture?: string;
}
