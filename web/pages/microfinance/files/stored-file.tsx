/*
 * Shows and opens files that lie either behind the app's own requests or at some other address.
 * privatePath decides the route: an address that gives a path is fetched through the app, and one
 * that doesn't goes to openExternal or safeImageUrl. DocumentStrip gathers a record's files into
 * thumbnails, and a thumbnail enlarges the picture it holds or hands its address to
 * openStoredFile. pictureData takes the same fork but ends in a string.
 */
import { fileExtension } from '#contract/files/file-name.ts';
import type { FileOwner } from '#contract/microfinance/office/filed-document.ts';
import { fetchFile } from '#core/files/fetch-file.ts';
import { openUploadedFile } from '#core/files/open-uploaded-file.ts';
import { readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { failureText } from '#core/requests/request.ts';
import { safeImageUrl } from '#documents/letterhead/safe-image-url.ts';
import { fetchPicture, privatePath, usePicture } from '#features/microfinance/use-picture.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { lendingData } from '../lending-data.ts';
import './stored-file.css';

export async function openStoredFile(url: string, name: string): Promise<void> {
  const path = privatePath(url);
  if (!path) return void openExternal(url);
  const file = await fetchFile(path);
  // A failed fetch ends in a toast and the promise still resolves, so a caller can't tell from it
  // whether the file opened.
  if (file.ok) await openUploadedFile(file.data, name);
  else toast(failureText(file, lang('The file could not be opened.', 'Faili halikuweza kufunguliwa.')), 'error');
}

/** A stored picture as an address that lasts, for paper. Empty when there is none. */
export async function pictureData(url: string | null | undefined): Promise<string> {
  const path = privatePath(url ?? '');
  if (!path) return safeImageUrl(url);
  const picture = await fetchPicture(path);
  // A fetch or a read that gives nothing becomes an empty string, so the caller has no failure to
  // handle.
  return (picture && (await readDataUrl(picture))) ?? '';
}

export function StoredAvatar({ url, name }: { url: string | null | undefined; name: string }) {
  return <Avatar name={name} src={usePicture(url)} size="large" />;
}

interface ThumbnailProps {
  url: string;
  name: string;
  /** Without it, the address tells whether this is a picture. */
  mimeType?: string | undefined;
  size?: 'small' | 'large';
}

function showLarge(source: string, name: string) {
  return openDialog(() => (
    <Dialog title={name} size="large">
      <img class="stored-picture" src={source} alt={name} />
    </Dialog>
  ));
}

/** A picture, which opens large; or the kind of any other file, which opens it. */
export function Thumbnail({ url, name, mimeType, size = 'small' }: ThumbnailProps) {
  // A given type settles the question, whatever the address looks like. Without one,
  // `scan.PNG?v=2` counts as a picture because a query may follow the extension, while
  // `scan.png.pdf` does not.
  const isPicture = mimeType
    ? mimeType.startsWith('image')
    : /^data:image|\.(png|jpe?g|webp|gif|bmp|svg)([?#]|$)/i.test(url);
  // A hook has to run on every render, so for other files it is called with undefined instead of
  // being skipped.
  const source = usePicture(isPicture ? url : undefined);
  // While a picture has no source, a click takes the same way as for any other file.
  const open = () => void (source ? showLarge(source, name) : openStoredFile(url, name));
  return (
    <button type="button" class="stored-thumbnail" data-size={size} title={name} aria-label={name} onClick={open}>
      {source ? <img src={source} alt="" /> : (fileExtension(name) || name).slice(0, 4).toUpperCase()}
    </button>
  );
}

/** The files of one guarantor or item of collateral. `urls` are further ones that the record itself names. */
export function DocumentStrip({ urls = [], ...query }: FileOwner & { urls?: readonly string[] | undefined }) {
  const filed = lendingData.useList('GET /mf/documents', 'documents?', { bare: true, query }).data ?? [];
  // An address that the register already lists would otherwise appear twice. Numbering runs on
  // from the filed documents: after two of them, the first of the others is `Doc 3`.
  const others = urls.filter((url) => !filed.some(({ fileUrl }) => fileUrl === url));
  if (filed.length + others.length === 0) return null;
  return (
    <Row>
      {filed.map(({ fileUrl, fileName, mimeType }, index) => (
        <Thumbnail key={fileUrl} url={fileUrl} name={fileName || `Doc ${index + 1}`} mimeType={mimeType} />
      ))}
      {others.map((url, index) => (
        <Thumbnail key={url} url={url} name={`Doc ${filed.length + index + 1}.${fileExtension(url)}`} />
      ))}
    </Row>
  );
}
