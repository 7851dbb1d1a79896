/*
 * Keeps the state of one letter while it is being written: its address and subject fields in a
 * draft signal, its body in the editor box, one alert, and a count of files still being read.
 * Fields and body live apart and meet only in `snapshot`, which lays the editor's HTML over the
 * current draft. `fillEditor` puts the first draft's body into the box and sees to its signature.
 */
import { signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { sanitizeDraftHtml } from '#core/outside-text/sanitise-mail.ts';
import { fieldsOf } from '#ui/form/field.ts';
import { createEditableBox } from '#ui/form/rich-text/editable-box.ts';
import { friendlyError } from '../session/error-texts.ts';
import { applySignature, keepWrittenInto, removeSignatures } from '../signatures/signature-block.ts';
import { signatureForMailbox, signaturesUnread } from '../signatures/signature-list.ts';
import type { ComposeDraft } from './compose-draft.ts';

export interface Alert {
  text: string;
  action?: { id: string; label: string; run: () => unknown } | false;
}

export type Writing = ReturnType<typeof startWriting>;

/**
 * Lost files come before unread signatures, since there is room for one alert. An empty list joins
 * to an empty string and so falls through to the second check.
 */
function firstAlert({ lostFiles = [] }: ComposeDraft): Alert | undefined {
  const files = lostFiles.join(', ');
  if (files) return { text: lang(`Attach these files again: ${files}.`, `Ambatisha tena mafaili haya: ${files}.`) };
  return signaturesUnread.peek() ? { text: friendlyError('signatures_unread') } : undefined;
}

/** One letter in the compose sheet. Its markup lives in the editor alone, so a keystroke costs nothing however long it is. */
export function startWriting(first: ComposeDraft) {
  const draft = signal(first);
  const readings = signal(0);
  const editor = createEditableBox(sanitizeDraftHtml);
  const alert = signal(firstAlert(first));

  function snapshot(): ComposeDraft {
    const { to, cc, bcc, subject, includeSignature } = draft.peek();
    const tidy = (field: string) => field.trim().replace(/[,;]$/, '');
    return {
      ...draft.peek(),
      to: tidy(to),
      cc: tidy(cc),
      bcc: tidy(bcc),
      subject: subject.trim(),
      html: editor.read(),
      // A letter that was left without one is continued without one.
      includeSignature: includeSignature && !!editor.box.current?.querySelector('.vx-sig'),
    };
  }

  /** Gives the letter its mailbox's signature, or none. */
  function renewSignature() {
    // Read with `peek`, so an effect that calls this does not run again at each change of the
    // fields.
    const { from, includeSignature } = draft.peek();
    const html = includeSignature && signatureForMailbox(from)?.html;
    const letter = editor.box.current;
    if (html) return applySignature(editor, html);
    if (!letter) return;
    // Must come before the removal, while the signature blocks are still in the letter.
    keepWrittenInto(letter);
    removeSignatures(letter);
  }

  function fillEditor() {
    editor.fill(first.html);
    // Checked after the fill, on the new content: a draft that already carries a signature block
    // keeps that one.
    if (!editor.box.current?.querySelector('.vx-sig')) renewSignature();
  }

  /** The letter cannot leave while a file is on its way into it. */
  async function whileReading(work: Promise<unknown>) {
    // A count and not a flag, because readings may overlap: two of them give 1, 2, 1, 0, and
    // `isReading` turns false only at the last. A failed reading is counted down too, and its
    // rejection still reaches the caller.
    readings.value += 1;
    await work.finally(() => (readings.value -= 1));
  }

  const isReading = () => readings.value > 0;
  const fail = (text: string) => void (alert.value = { text });
  const clearFail = () => void (alert.value = undefined);

  return {
    fields: fieldsOf(draft),
    editor,
    alert,
    fail,
    clearFail,
    snapshot,
    renewSignature,
    fillEditor,
    whileReading,
    isReading,
  };
}
