/*
 * Adds files to a list one by one, within a cap on their number and on their summed size, and
 * hands back the grown list with the text of the last refusal.
 */
import { MEGABYTE } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';

const MOST_FILES = 10;
const MOST_MEGABYTES = 7;

/** Takes each chosen file that still fits, so a small one can follow one that was refused. */
export function addAttachments<Item extends { name: string; size: number }>(attached: Item[], chosen: Item[]) {
  const files = [...attached];
  let refusal = '';
  for (const file of chosen) {
    // The total includes files taken earlier in this same call: with 5 MB attached, 3 MB is
    // refused at 8, and 2 MB then still fits at exactly 7.
    const bytes = files.reduce((total, { size }) => total + size, file.size);
    if (files.length >= MOST_FILES) {
      refusal = lang(`Attach at most ${MOST_FILES} files.`, `Ambatisha mafaili yasiyozidi ${MOST_FILES}.`);
    } else if (bytes > MOST_MEGABYTES * MEGABYTE) {
      refusal = lang(
        `"${file.name}" is too large — attachments can total ${MOST_MEGABYTES} MB.`,
        `"${file.name}" ni kubwa mno — viambatisho vyote visizidi MB ${MOST_MEGABYTES}.`,
      );
    } else {
      files.push(file);
    }
  }
  return { files, refusal };
}
