/*
 * Lets a picture through for a seal or signature when its background is transparent, and otherwise
 * explains the refusal in a dialog. The file becomes a data URL, which is judged first by its
 * format, then by whether it loads, and last by its pixels. The caller gets the data URL or null.
 * The same functions are also offered on the global object.
 */
import { deployment } from '#core/deployment.ts';
import { loadPicture, readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { hasClearBackground } from './clear-background.ts';

/** The two formats with transparency, for a file chooser's `accept`. */
export const ACCEPT_MIME = 'image/png,image/webp';

/**
 * Each side is capped by itself, so 1600 by 400 is sampled as 160 by 160. The distortion does no
 * harm, as the check compares shares of clear pixels.
 */
const SAMPLE_MAX = 160;

type Refusal = 'format' | 'unreadable' | 'opaque';
type Verdict = { ok: true; reason?: 'unverifiable' } | { ok: false; reason: Refusal };

function samplePixels(picture: HTMLImageElement): ImageData | undefined {
  // A picture may report no size of its own, and reading an area of zero pixels throws.
  const side = (natural: number) => Math.min(natural || 1, SAMPLE_MAX);
  const [width, height] = [side(picture.naturalWidth), side(picture.naturalHeight)];
  try {
    const context = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d');
    context?.drawImage(picture, 0, 0, width, height);
    return context?.getImageData(0, 0, width, height);
  } catch {
    // The browser refuses to hand out the pixels of a canvas that holds a picture from another
    // origin.
    return undefined;
  }
}

async function check(dataUrl: string): Promise<Verdict> {
  // Goes by the type that the data URL declares, so a JPEG is turned away without being decoded.
  if (/^data:image\/jpe?g/i.test(dataUrl)) return { ok: false, reason: 'format' };
  // An empty text, as from a file that gave nothing, is not loaded and counts as unreadable.
  const picture = dataUrl && (await loadPicture(dataUrl));
  if (!picture) return { ok: false, reason: 'unreadable' };
  const pixels = samplePixels(picture);
  // Nobody is blocked because the pixels are out of our reach.
  if (!pixels) return { ok: true, reason: 'unverifiable' };
  return hasClearBackground(pixels) ? { ok: true } : { ok: false, reason: 'opaque' };
}

function RemovalLink() {
  const address = deployment.backgroundRemovalUrl;
  const service = new URL(address).hostname.replace(/^www\./, '');
  return (
    <a href={address} target="_blank" rel="noopener noreferrer">
      {lang('Remove it free at', 'Iondoe bure kwenye')} {service} ↗
    </a>
  );
}

/** To place under the upload field of a seal or a signature. */
export function TransparencyHint() {
  return (
    <small class="muted">
      {lang(
        'Background must be transparent. Got a photo or a scan?',
        'Picha isiwe na mandharinyuma. Una picha au skani?',
      )}{' '}
      <RemovalLink />
    </small>
  );
}

/**
 * A new kind of refusal needs its sentence in `reasons`, or the lookup below no longer passes the
 * type check.
 */
function showHelp(label: string, reason: Refusal): Promise<void> {
  const reasons = {
    format: lang(
      'A JPEG cannot have a transparent background. Use a PNG or WebP.',
      'JPEG haiwezi kukosa mandharinyuma. Tumia PNG au WebP.',
    ),
    unreadable: lang('The file is not a readable image.', 'Faili hili si picha inayosomeka.'),
    opaque: lang(
      'Its background is not transparent, so it would cover the text beneath it.',
      'Picha hii ina mandharinyuma, hivyo ingefunika maandishi yaliyo chini yake.',
    ),
  };
  return openDialog(() => (
    <Dialog
      size="small"
      title={lang(`${label} was not accepted`, `${label}: picha haikukubaliwa`)}
      footer={<CancelButton>{lang('OK', 'Sawa')}</CancelButton>}
    >
      <p>{reasons[reason]}</p>
      <TransparencyHint />
    </Dialog>
  ));
}

/**
 * The gate for seals and signatures. Resolves with the data URL, or with null once the refusal is
 * on show, so callers say nothing of their own.
 */
export async function readTransparentImage(file: Blob | undefined, label: string): Promise<string | null> {
  // Having chosen no file is not a refusal, so no dialog opens.
  if (!file) return null;
  const dataUrl = (await readDataUrl(file)) ?? '';
  const verdict = await check(dataUrl);
  if (verdict.ok) return dataUrl;
  // Not awaited: the caller gets its null while the dialog is still open.
  void showHelp(label, verdict.reason);
  return null;
}

Object.assign(globalThis, {
  VexlaTransparentImage: {
    ACCEPT_MIME,
    BG_REMOVAL_URL: deployment.backgroundRemovalUrl,
    check,
    readFile: readTransparentImage,
    showHelp,
  },
});
