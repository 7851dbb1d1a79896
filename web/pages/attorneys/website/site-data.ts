/*
 * Holds what the website screens share for reading the site, building preview addresses and
 * storing pictures. An upload passes through `readPicture`, which checks and encodes the file,
 * then `uploadAsset`, which sends it and reduces the reply to an address. Failures travel as
 * `Result` values, so `whenOk` can attach a follow-up step without hiding them from the caller.
 */
import type { PublicSite } from '#contract/attorneys/website/site.ts';
import type { Picture } from '#contract/attorneys/website/website-requests.ts';
import { readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { fail, type Result, succeed } from '#core/requests/request.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { firm } from '../firm-data.ts';

export const publicSite = firm.resource('GET /attorneys/public-sites');

export const siteStatuses = vocabulary<string>({ draft: ['Draft', 'Rasimu'], live: ['Live', 'Hewani', 'success'] });

export const PICTURE_TYPES = 'image/png,image/jpeg,image/webp,image/gif';

/**
 * Later spreads win, so the site's token replaces a `previewToken` given in `values`. Without a
 * token that spread adds nothing.
 */
export function previewQuery(site: PublicSite | null | undefined, values: Record<string, string> = {}): string {
  return new URLSearchParams({
    preview: '1',
    ...values,
    ...(site?.previewToken && { previewToken: site.previewToken }),
  }).toString();
}

export async function readPicture(file: File): Promise<Result<Picture>> {
  // A file whose type the browser leaves empty is refused here too, before it is read.
  if (!/^image\/(png|jpe?g|webp|gif)$/i.test(file.type))
    return fail(lang('Choose a PNG, JPEG, WebP, or GIF', 'Chagua PNG, JPEG, WebP au GIF'));
  const dataBase64 = await readDataUrl(file);
  return dataBase64
    ? succeed({ dataBase64, filename: file.name, mimeType: file.type })
    : fail(lang('Could not read file', 'Imeshindwa kusoma faili'));
}

/** Stores a picture among the site's assets, and answers its address. */
export async function uploadAsset(file: File): Promise<Result<string>> {
  const picture = await readPicture(file);
  if (!picture.ok) return picture;
  const stored = await firm.call('POST /attorneys/firm-site-assets', { body: picture.data });
  // This is false after a failed call and empty or undefined when the reply names no address; both
  // end in the same failure below.
  const address = stored.ok && (stored.data.url || stored.data.assetUrl);
  return address ? succeed(address) : fail(lang('Could not upload image', 'Imeshindwa kupakia picha'));
}

/** Hands the data of a successful result on, and answers the result. */
export async function whenOk<Data>(
  pending: Promise<Result<Data>>,
  use: (data: Data) => unknown,
): Promise<Result<Data>> {
  const result = await pending;
  // `use` runs before the result is answered, but what it returns is not awaited.
  if (result.ok) use(result.data);
  return result;
}
