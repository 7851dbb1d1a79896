import { useEffect, useState } from 'preact/hooks';
import { fetchFile } from '#core/files/fetch-file.ts';
import { showableFile } from '#core/files/open-uploaded-file.ts';
import { safeImageUrl } from '#documents/letterhead/safe-image-url.ts';

/** A file under `/api` is private: it comes only with a token, which no link or `<img>` sends. */
export const privatePath = (url: string) => /^\/api(\/mf\/[\w./-]+)$/.exec(url)?.[1];

export async function fetchPicture(path: string): Promise<Blob | undefined> {
  const file = await fetchFile(path);
  const shown = file.ok ? await showableFile(file.data) : null;
  return shown?.blob.type.startsWith('image/') ? shown.blob : undefined;
}

/** What an `<img>` can show of a stored address. Empty until it is there, and for what is no picture. */
export function usePicture(url: string | null | undefined): string {
  const path = privatePath(url ?? '');
  const [fetched, setFetched] = useState('');

  useEffect(() => {
    if (!path) return undefined;
    const address = fetchPicture(path).then((picture) => (picture ? URL.createObjectURL(picture) : ''));
    let isWanted = true;
    void address.then((source) => isWanted && setFetched(source));
    return () => {
      isWanted = false;
      void address.then((source) => URL.revokeObjectURL(source));
    };
  }, [path]);

  return path ? fetched : safeImageUrl(url);
}
