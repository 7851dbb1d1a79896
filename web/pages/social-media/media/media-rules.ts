import type { Post } from '#contract/social-media/post.ts';
import { deployment } from '#core/deployment.ts';

const KEY = /\/social-media\/media\/(social-media\/.*)$|^\/api\/social-media\/media\/(.*)$/;

/** Brings the two older forms of a stored file's address to today's. Any other address stays as it is. */
export function fixMediaUrl(url: string): string {
  const [, key, olderKey] = KEY.exec(url) ?? [];
  const found = key ?? olderKey;
  return found ? `${deployment.publicMediaUrl || '/media/'}${found}` : url;
}

/** Nothing for a file that lies elsewhere. */
export const mediaKey = (url: string) => /\/media\/(social-media\/[^?#]+)/.exec(fixMediaUrl(url))?.[1];

/** The library is whatever the posts carry, each file once. */
export const libraryOf = (posts: readonly Post[]) => [
  ...new Set(posts.flatMap(({ mediaUrls }) => mediaUrls ?? []).map(fixMediaUrl)),
];

const MEASURE_LIMIT_MS = 8000;

/** Reads only the metadata. Null when the length cannot be learnt in time. */
export function smVideoDurationSeconds(url: string): Promise<number | null> {
  return new Promise((resolve) => {
    const video = Object.assign(document.createElement('video'), { muted: true, preload: 'metadata', src: url });
    const timer = setTimeout(finish, MEASURE_LIMIT_MS);
    function finish() {
      resolve(Number.isFinite(video.duration) ? video.duration : null);
      clearTimeout(timer);
      video.removeAttribute('src');
      video.load();
    }
    video.addEventListener('loadedmetadata', finish, { once: true });
    video.addEventListener('error', finish, { once: true });
  });
}
