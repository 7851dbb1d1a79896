import { SECTION_STARTS_ID, type SectionStarts } from '#contract/app/section-starts.ts';

/** Written in by the build; it differs whenever any file of the site does. */
declare const __BUILD_ID__: string;

export const SHELL_CACHE = `vexla-shell-${__BUILD_ID__}`;

/** The same name always means the same content. */
export const isHashedFile = (url: URL) => /^\/assets\/.+-[\w-]{8}\.\w+$/.test(url.pathname);

export const isServerAddress = (url: URL) => /^\/(api|media|downloads\/files)\//.test(url.pathname);

/** One copy serves every `?tab=` of a page, and no token in an address is ever stored. */
export const pageKey = (url: URL) => url.pathname.replace(/index\.html$/, '');

export const isPage = (reply: Response) => reply.headers.get('content-type')?.startsWith('text/html') ?? false;

/** A browser refuses to show a page from a reply that was redirected. */
export const isWorthKeeping = (reply: Response) => reply.status === 200 && !reply.redirected;

export function findCopy(key: RequestInfo): Promise<Response | undefined> {
  return caches.match(key, { ignoreVary: true });
}

const FILES_NAMED = /(?<=")\/assets\/[^"]+/g;
const SECTION_TABLE = new RegExp(`id="${SECTION_STARTS_ID}">(.*?)</script>`);

/** A kept page that can start: the files that it names are kept too, and those of at least one of its sections. */
export async function findWholePage(key: string): Promise<Response | undefined> {
  const page = await findCopy(key);
  const html = (await page?.clone().text()) ?? '';
  const kept = new Set((await (await caches.open(SHELL_CACHE)).keys()).map(({ url }) => new URL(url).pathname));
  const [, table] = SECTION_TABLE.exec(html) ?? [];
  const { files, sections }: SectionStarts = table ? JSON.parse(table) : { files: [], sections: [] };
  const hasSection = sections.some((section) => section.files.every((place) => kept.has(`/${files[place]}`)));
  const isWhole = (html.match(FILES_NAMED) ?? []).every((file) => kept.has(file)) && (!table || hasSection);
  return isWhole ? page : undefined;
}

/** Fetches a file of the site into the cache; a page brings along the files that it names. Never rejects. */
export async function keepFile(address: string, freshness: RequestCache = 'default'): Promise<void> {
  try {
    const url = new URL(address, location.origin);
    if (url.origin !== location.origin || isServerAddress(url) || (await isKept(url))) return;
    const reply = await fetch(url, { cache: freshness, credentials: 'same-origin' });
    if (!isWorthKeeping(reply)) return;

    const html = isPage(reply) ? await reply.clone().text() : '';
    await Promise.all(html.match(FILES_NAMED)?.map((file) => keepFile(file)) ?? []);
    await (await caches.open(SHELL_CACHE)).put(html ? pageKey(url) : url, reply);
  } catch {
    // The file is fetched when it is next needed.
  }
}

async function isKept(url: URL): Promise<boolean> {
  return (await caches.match(url, { cacheName: SHELL_CACHE, ignoreVary: true })) !== undefined;
}
