import { calendarDay, EAST_AFRICA_OFFSET_MS } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { isVideoUrl, PENDING_STATUSES, type Post } from '#contract/social-media/post.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const postStatuses = vocabulary({
  draft: ['Draft', 'Rasimu'],
  scheduled: ['Scheduled', 'Limepangwa', 'info'],
  queued: ['Queued', 'Foleni', 'info'],
  published: ['Published', 'Limechapishwa', 'success'],
  failed: ['Failed', 'Limeshindwa', 'danger'],
});

export const effectiveDate = ({ scheduledFor, createdAt }: Post) => scheduledFor || createdAt;

/** A post may hold nothing but pictures. */
export const postTitle = ({ body }: Post) => (body ?? '').slice(0, 80) || lang('📎 Media', '📎 Picha au video');

export const postDay = (post: Post) => calendarDay(effectiveDate(post));

export const earliestFirst = (one: Post, other: Post) =>
  Date.parse(effectiveDate(one)) - Date.parse(effectiveDate(other));

/** From `2026-03-05T09:00`, which is meant in East Africa whatever the device's zone. */
export const scheduledTime = (dateTime: string) => `${dateTime}:00+03:00`;

/** A post for a time that has gone by would be public at once. Refuses it; the present minute will do. */
export function passedTimeText(dateTime: string): string {
  if (Date.parse(scheduledTime(dateTime)) > now().getTime() - MINUTE_MS) return '';
  return lang('That time has already passed. Pick a later one.', 'Muda huo umeshapita. Chagua muda wa baadaye.');
}

/** What the network takes no post without. A draft may wait for it. */
export function missingMedia(provider: string, urls: readonly string[]): string {
  if (provider === 'tiktok' && !urls.some(isVideoUrl))
    return lang('TikTok Direct Post needs a video.', 'TikTok inahitaji video.');
  return provider === 'instagram' && urls.length === 0
    ? lang('Instagram needs a picture or a video.', 'Instagram inahitaji picha au video.')
    : '';
}

/** The way back, from a moment given in any zone. */
export function wallClock(moment: string | undefined): string {
  const time = Date.parse(moment ?? '');
  return Number.isNaN(time) ? '' : new Date(time + EAST_AFRICA_OFFSET_MS).toISOString().slice(0, 16);
}

/** One text that went to several channels counts once. */
export const distinctTexts = (posts: readonly Post[], length = 60) =>
  new Set(posts.map(({ body }) => (body ?? '').trim().slice(0, length))).size;

export const providersOf = (rows: readonly { provider: string }[]) => [
  ...new Set(rows.map(({ provider }) => provider)),
];

/** The same post for the same minute on other channels, still to go out. */
export function copiesOf(post: Post, posts: readonly Post[]): Post[] {
  const isPending = ({ status }: Post) => PENDING_STATUSES.includes(status);
  if (!isPending(post)) return [];
  return posts.filter(
    (other) =>
      other.postId !== post.postId &&
      isPending(other) &&
      (other.body ?? '').trim() === (post.body ?? '').trim() &&
      wallClock(effectiveDate(other)) === wallClock(effectiveDate(post)),
  );
}

/** The pending posts, earliest first, with the copies of one text for one minute folded together. */
export function pendingEntries(posts: readonly Post[]): { post: Post; providers: string[] }[] {
  const pending = posts.filter(({ status }) => PENDING_STATUSES.includes(status));
  const copies = Map.groupBy(
    pending,
    (post) => `${(post.body ?? '').trim().slice(0, 60)}|${effectiveDate(post).slice(0, 16)}`,
  );
  return [...copies.values()]
    .flatMap((group) => group.slice(0, 1).map((post) => ({ post, providers: providersOf(group) })))
    .toSorted((one, other) => earliestFirst(one.post, other.post));
}
