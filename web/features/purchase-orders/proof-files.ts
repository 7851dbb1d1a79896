/*
 * Stores, lists and opens the files that prove a payment. An upload is checked for type and size
 * before anything is sent, and a failure is shown to the member here, so callers only need to test
 * for a missing result. Files are filed under the id given as invoiceId, and fetchProofs finds
 * them only when it is asked with the same id.
 */
import { fetchFile } from '#core/files/fetch-file.ts';
import { MEGABYTE } from '#core/files/file-size.ts';
import { openUploadedFile } from '#core/files/open-uploaded-file.ts';
import { lang } from '#core/language.ts';
import { type Failure, failureText, mapResult } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { tenantId } from '#core/session/session-store.ts';
import { toast } from '#ui/feedback/toast.tsx';

export const PROOF_TYPES = 'image/jpeg,image/png,image/gif,image/webp,image/avif,application/pdf';

export interface ProofFile {
  url: string;
  fileName?: string | undefined;
}

/**
 * An empty fileName falls back to name just as a missing one does.
 */
export async function fetchProofs(invoiceId: string) {
  const files = await companyData.rows('GET /accounting/attachments', 'attachments?', { query: { invoiceId } });
  return mapResult(files, (all) =>
    all.map(({ url, fileName, name }): ProofFile => ({ url, fileName: fileName || name })),
  );
}

/**
 * Needed besides PROOF_TYPES, because a file picker's accept list is only a hint. This check is
 * the wider of the two: it lets through every type that starts with image/.
 */
function proofProblem({ type, size }: File): string | false {
  if (!type.startsWith('image/') && type !== 'application/pdf') {
    return lang('Only images or PDF are allowed', 'Picha au PDF pekee zinaruhusiwa');
  }
  // A file of exactly 10 megabytes still passes.
  return size > 10 * MEGABYTE && lang('File must be under 10MB', 'Faili lazima liwe chini ya MB 10');
}

function uploadFailure(failure: Failure): string {
  return failureText(failure, {
    opening: lang('Upload failed: ', 'Imeshindwa kupakia: '),
    fallback: lang('unknown', 'haijulikani'),
    unreachable: lang('Upload failed (network)', 'Imeshindwa kupakia (mtandao)'),
  });
}

/** Resolves with the stored file, or with nothing after saying why it was not stored. */
export async function uploadProof(invoiceId: string, file: File): Promise<ProofFile | undefined> {
  const problem = proofProblem(file);
  if (problem) {
    toast(problem, 'error');
    return undefined;
  }
  // A file without a name is wrapped in a new one called payment-proof, with its type kept, so
  // that the form never carries an empty file name.
  const result = await companyData.call('POST /accounting/attachments/upload', {
    query: { tenantId: tenantId(), invoiceId },
    form: { file: file.name ? file : new File([file], 'payment-proof', { type: file.type }) },
    bare: true,
  });
  if (!result.ok) {
    toast(uploadFailure(result), 'error');
    return undefined;
  }
  // The url is an empty string when the reply has none, so a caller that needs the address must
  // test it, as the pay sheet does.
  const { url = '', fileId } = result.data;
  return { url, fileName: file.name || fileId || lang('receipt', 'risiti') };
}

/** Lets the member pick a file and keeps it. No amount moves. */
export function attachPurchaseInvoiceProof(proofId: string, onAttached?: () => unknown): void {
  async function attach(file: File | undefined) {
    // Stops silently, because either nothing was picked or uploadProof has already shown the
    // reason.
    if (!file || !(await uploadProof(proofId, file))) return;
    toast(
      lang(
        'Payment proof attached. The amount paid is unchanged.',
        'Uthibitisho wa malipo umeambatishwa. Kiasi kilicholipwa hakijabadilika.',
      ),
    );
    onAttached?.();
  }

  // The input is never added to the page; it exists only to open the browser's file picker. If the
  // member cancels, no change event comes and nothing happens.
  const chooser = Object.assign(document.createElement('input'), { type: 'file', accept: PROOF_TYPES });
  chooser.addEventListener('change', () => void attach(chooser.files?.[0]));
  chooser.click();
}

/**
 * Fetches the content first and opens it only if that worked, so a failure ends in a message.
 */
export async function openProof({ url, fileName = 'proof' }: ProofFile): Promise<void> {
  const file = await fetchFile(url);
  if (file.ok) await openUploadedFile(file.data, fileName);
  else toast(lang('Could not load proof.', 'Imeshindwa kupakia uthibitisho.'), 'error');
}
