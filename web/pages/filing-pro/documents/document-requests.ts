/*
 * Saves, prints, downloads and deletes business documents through filingData. The function from
 * createDocumentSave decides between creating and updating, and returns the document's id as a
 * Result, so its caller words the outcome. Downloading and showing share one path that fetches the
 * PDF first, then hands it to a callback or reports the failure in a toast. Deleting one document
 * goes through runRequest, while deleting several asks a single question and counts the results.
 */
import type { BusinessDocument, DocumentInput } from '#contract/filing-pro/business-document.ts';
import { counted } from '#contract/wording.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { failureText, mapResult, type Result } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { createTypedSave } from '#ui/form/form-save.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { filingData } from '../filings/filing-data.ts';
import { FILING_WORDS } from '../words.ts';

interface Content {
  documentType: string;
  templateDesign: string;
  input: DocumentInput;
}

interface DocumentSave extends Content {
  /** Absent until the document has been saved once. */
  documentId: string | undefined;
  regenerateText: boolean;
}

/** One dialog's way to save its document: creates or updates it, and gives its id. */
export function createDocumentSave() {
  const create = createTypedSave((content: Content) =>
    filingData.call('POST /filing-pro/documents', { body: { ...content, createdBy: actingUserId() } }),
  );
  /** Stored by a try whose reply was lost, without what was changed since. */
  let outdatedId: string | undefined;
  async function save({ regenerateText, ...given }: DocumentSave): Promise<Result<string>> {
    // The caller's id wins. The remembered one steps in when documentId is undefined, so a save
    // after a half-finished create updates that document instead of making a second one.
    const { documentId = outdatedId, ...content } = given;
    if (documentId) {
      const updated = await filingData.call('PUT /filing-pro/documents/:documentId', {
        bare: true,
        params: { documentId },
        body: { ...content, regenerateText },
      });
      // After a failed update the remembered id stays, and the next save without an id tries the
      // update again.
      if (updated.ok) outdatedId = undefined;
      return mapResult(updated, () => documentId);
    }
    const { result, warning } = await create(content);
    // A create that succeeds with a warning may have stored older content, so the present content
    // is sent at once as an update. The id is remembered first because that update can fail too.
    // The inner call takes the update branch, so the recursion ends there.
    if (result.ok && warning) {
      outdatedId = result.data.documentId;
      return save({ ...content, documentId: outdatedId, regenerateText });
    }
    return mapResult(result, (reply) => reply.documentId);
  }
  return save;
}

export const fetchPdf = (documentId: string) =>
  filingData.call('GET /filing-pro/documents/:documentId/pdf', { bare: true, params: { documentId }, as: 'file' });

/**
 * On a failed fetch `use` is not called. An error thrown inside `use` is not caught here and
 * reaches the caller.
 */
async function withPdf(documentId: string, opening: string, use: (pdf: Blob) => Promise<unknown>) {
  const pdf = await fetchPdf(documentId);
  if (pdf.ok) await use(pdf.data);
  else
    toast(
      failureText(pdf, {
        opening,
        fallback: lang(`PDF generation failed (${pdf.status})`, `PDF haikutengenezwa (${pdf.status})`),
      }),
      'error',
    );
}

/**
 * Without a name the file is called after the first eight characters of the id: 'a1b2c3d4e5' gives
 * document-a1b2c3d4.pdf.
 */
export function downloadPdf(
  documentId: string,
  name = `document-${documentId.slice(0, 8)}`,
  done = lang('PDF downloaded!', 'PDF imepakuliwa!'),
) {
  return withPdf(documentId, lang('PDF download failed: ', 'Imeshindwa kupakua PDF: '), async (pdf) => {
    await saveFile(pdf, `${name}.pdf`);
    toast(done);
  });
}

export function showPdf(documentId: string, title: string, mode: 'preview' | 'print') {
  const opening =
    mode === 'print'
      ? lang('Print failed: ', 'Imeshindwa kuchapisha: ')
      : lang('Preview failed: ', 'Imeshindwa kuonyesha: ');
  return withPdf(documentId, opening, async (pdf) => {
    // The viewer is imported and opened after the PDF has arrived, so a failed fetch leaves a
    // toast and no empty view.
    const view = (await import('#documents/viewer/view.tsx')).openView({ title });
    await view.showPdf(pdf, `${title}.pdf`);
    // Printing has to wait until showPdf has finished with the file.
    if (mode === 'print') await view.print();
  });
}

const sendDelete = ({ documentId }: BusinessDocument) =>
  filingData.call('DELETE /filing-pro/documents/:documentId', { bare: true, params: { documentId } });

export function deleteDocument(document: BusinessDocument) {
  return runRequest({
    confirm: lang('Delete this document? This cannot be undone.', 'Futa hati hii? Hili haliwezi kutenduliwa.'),
    request: () => sendDelete(document),
    success: FILING_WORDS.documentDeleted(),
    failure: { opening: lang('Cannot delete: ', 'Haiwezi kufutwa: '), fallback: lang('Failed', 'Imeshindwa') },
  });
}

export async function deleteDocuments(ticked: BusinessDocument[]) {
  const question = lang(
    `Delete ${counted(ticked.length, 'document')}? This cannot be undone.`,
    `Futa hati ${ticked.length}? Hili haliwezi kutenduliwa.`,
  );
  if (!(await vxConfirm(question))) return;
  // The deletes run side by side, and their ok flags are counted afterwards. With 5 ticked and 2
  // refused, the toast is a warning that says "3 deleted (2 failed)".
  const results = await writeInBulk(() => Promise.all(ticked.map(sendDelete)));
  const failed = results.filter(({ ok }) => !ok).length;
  const deleted = lang(`${ticked.length - failed} deleted`, `${ticked.length - failed} zimefutwa`);
  if (failed > 0) toast(`${deleted} ${lang(`(${failed} failed)`, `(${failed} zimeshindwa)`)}`, 'warning');
  else toast(deleted);
}
