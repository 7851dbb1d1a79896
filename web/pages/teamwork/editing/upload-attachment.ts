/*
 * Turns a chosen or pasted file into base64 and attaches it to a task, as a step that reports
 * progress and ends in either done or refused. Pictures are first redrawn at a limited size, and
 * the size limit is checked on what will really be sent. A large photo can therefore pass once it
 * has been reduced, while other files are measured as they came.
 */
import { MOST_CAPTURE_BYTES } from '#contract/fiscal/capture.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { loadPicture, readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { attachToTask, type CaptureStep, done, refused } from '#features/fiscal-capture/capture-steps.ts';
import { toDataUrl } from '#widgets/photo-capture/downscale.ts';

const LONGEST_SIDE = 2000;

/**
 * Drops everything up to the first comma of a data URL. Without a comma, indexOf gives -1 and the
 * whole string is kept.
 */
const base64Of = (dataUrl: string) => dataUrl.slice(dataUrl.indexOf(',') + 1);

/** A picture is made smaller. Any other file, and a picture that cannot be decoded, goes as it is. */
async function prepare(file: File) {
  const original = await readDataUrl(file);
  if (original === undefined) return undefined;
  const picture = file.type.startsWith('image/') ? await loadPicture(original) : undefined;
  // PNG stays PNG; every other picture type is redrawn as JPEG, so scan.webp is sent as scan.jpg
  // with type image/jpeg.
  const [type, extension] = file.type.includes('png') ? ['image/png', 'png'] : ['image/jpeg', 'jpg'];
  const smaller =
    picture && toDataUrl(picture, picture.naturalWidth, picture.naturalHeight, { longestSide: LONGEST_SIDE, type });
  if (!smaller) {
    return {
      filename: file.name || 'attachment',
      contentType: file.type || 'application/octet-stream',
      fileData: base64Of(original),
    };
  }
  // Only the last extension is cut, so plan.v2.png keeps the stem plan.v2 and the new extension
  // matches the new content type.
  const stem = (file.name || 'pasted-image').replace(/\.[^.]*$/u, '');
  return { filename: `${stem}.${extension}`, contentType: type, fileData: base64Of(smaller) };
}

function interrupted(reason: string): string {
  return lang(`Could not upload — ${reason}. Please retry.`, `Imeshindwa kupakia — ${reason}. Jaribu tena.`);
}

/**
 * Takes the file first and returns the step, which receives the task and the progress callback
 * when it is run.
 */
export const uploadTaskAttachment =
  (file: File): CaptureStep =>
  async (taskId, onWork) => {
    onWork(lang('Uploading…', 'Inapakia…'));
    const prepared = await prepare(file);
    if (!prepared) return refused(interrupted(lang('could not read file', 'faili halisomeki')));

    // Four base64 characters carry three bytes, so 4000 characters count as 3000 bytes. Padding
    // can make this up to two bytes too high.
    const bytes = Math.floor(prepared.fileData.length * 0.75);
    if (bytes > MOST_CAPTURE_BYTES) {
      const [size, most] = [bytes, MOST_CAPTURE_BYTES].map((count) => formatFileSize(count));
      return refused(
        lang(`File is too large (${size}). Max ${most}.`, `Faili ni kubwa mno (${size}). Mwisho ${most}.`),
      );
    }

    const result = await attachToTask(taskId, prepared);
    if (result.ok) return done(lang('✓ Uploaded: ', '✓ Imepakiwa: ') + prepared.filename);
    return refused(
      failureText(result, {
        opening: lang('Upload failed: ', 'Imeshindwa kupakia: '),
        fallback: `HTTP ${result.status}`,
        unreachable: interrupted(lang('connection error', 'hitilafu ya mtandao')),
        codes: {
          413: lang(
            'File too large for upload. Try a smaller PDF or image.',
            'Faili ni kubwa mno. Jaribu PDF au picha ndogo zaidi.',
          ),
        },
      }),
    );
  };
