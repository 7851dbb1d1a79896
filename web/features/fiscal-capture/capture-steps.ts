/*
 * Gets a tax receipt onto a task and then closes the task. `fetchByCode` and `uploadFile` take
 * what the member entered and return a step, while `completeTask` is a step itself, so a dialog
 * can run all three alike with a task id and a callback. Input is checked before `onWork` is
 * called or anything is sent, and failed requests come back as a status with a danger tone. A
 * receipt has to be attached before completing, or the server can refuse with
 * `efd_task_requires_attachment`.
 */
import { MOST_CAPTURE_BYTES, receiptTime } from '#contract/fiscal/capture.ts';
import { blobToBase64 } from '#core/files/base64.ts';
import { lang } from '#core/language.ts';
import { type Failure, failureText, isNetworkFailure } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';

/** The dialog's status line: grey while working, green after a success and red after a failure. */
export interface CaptureStatus {
  /**
   * The steps here end in 'success' or 'danger'; progress reaches `onWork` as bare text without a
   * tone.
   */
  tone: 'neutral' | 'success' | 'danger';
  text: string;
}

/** Each step tells `onWork` what it is waiting for, and resolves with how it ended. */
export type CaptureStep = (taskId: string, onWork: (text: string) => void) => Promise<CaptureStatus>;

export const done = (text: string): CaptureStatus => ({ tone: 'success', text });
export const refused = (text: string): CaptureStatus => ({ tone: 'danger', text });

/**
 * Takes the server's `detail` before its `message` and `error`, and the fallback when none of them
 * is there.
 */
const reasonOf = (failure: Failure, fallback: string) =>
  failureText(failure, { fallback, order: ['detail', 'message', 'error'] });

/**
 * Without a signed-in actor the upload is put under the fixed id 'tra-vfd', so the field is always
 * filled.
 */
const uploader = () => ({ uploadedByUserId: actor.peek()?.userId ?? 'tra-vfd' });

/**
 * The wording is a callback because a network failure has no server reason to put into it. A reply
 * of status 422 without any text gives the reason "HTTP 422".
 */
function failed(failure: Failure, wording: (reason: string) => string): string {
  return isNetworkFailure(failure)
    ? lang('Network error — try again.', 'Hitilafu ya mtandao — jaribu tena.')
    : wording(reasonOf(failure, `HTTP ${failure.status}`));
}

function notFetched(failure: Failure): string {
  return failed(failure, (reason) =>
    lang(
      `Could not fetch: ${reason}. Check the code & time, or upload manually.`,
      `Imeshindwa kuleta: ${reason}. Kagua namba na muda, au pakia mwenyewe.`,
    ),
  );
}

/**
 * Returns the raw result and not a `CaptureStatus`, so each caller words success and failure
 * itself.
 */
export function attachToTask(taskId: string, file: { filename: string; contentType: string; fileData: string }) {
  return saveOnce(() =>
    companyData.call('POST /teamwork/tasks/:taskId/attachments', {
      params: { taskId },
      body: { ...file, ...uploader() },
      bare: true,
    }),
  );
}

/**
 * A caller may pass its own `wordFailure`. It receives every failed result, network failures
 * included, so it has to tell those apart itself, as `notFetched` does through `failed`.
 */
export const fetchByCode =
  (code: string, typedTime: string, wordFailure = notFetched): CaptureStep =>
  async (taskId, onWork) => {
    // Typed " ab12 " is sent as "AB12".
    const verificationCode = code.trim().toUpperCase();
    if (!verificationCode || !typedTime.trim()) {
      return refused(lang('Enter both the verification code and the time.', 'Weka namba ya uthibitisho na muda.'));
    }
    // An unreadable time gives a falsy value and ends here, before the slow portal request starts.
    const time = receiptTime(typedTime);
    if (!time) {
      return refused(
        lang(
          'Time must be HH:MM:SS (e.g. 18:23:17) or HHMMSS (e.g. 182317).',
          'Muda uwe HH:MM:SS (mf. 18:23:17) au HHMMSS (mf. 182317).',
        ),
      );
    }

    onWork(lang('Fetching from TRA portal… (can take ~10s)', 'Inaleta kutoka tovuti ya TRA… (hadi sekunde 10)'));
    const result = await saveOnce(() =>
      companyData.call('POST /teamwork/tasks/:taskId/fetch-tra-receipt', {
        params: { taskId },
        body: { verificationCode, time, ...uploader() },
        bare: true,
      }),
    );
    if (result.ok) {
      return done(
        lang('✓ Official TRA receipt fetched & attached.', '✓ Risiti rasmi ya TRA imeletwa na kuambatishwa.'),
      );
    }
    return refused(wordFailure(result));
  };

export const uploadFile =
  (file: File): CaptureStep =>
  async (taskId, onWork) => {
    // Checked before the file is read into memory as base64. A file of exactly the limit still
    // passes.
    if (file.size > MOST_CAPTURE_BYTES)
      return refused(lang('File too large (max 7 MB).', 'Faili ni kubwa mno (mwisho MB 7).'));

    onWork(lang('Uploading…', 'Inapakia…'));
    // A read error becomes undefined, so the step resolves with a refusal and does not reject.
    const fileData = await blobToBase64(file).catch(() => undefined);
    if (fileData === undefined) return refused(lang('Could not read file.', 'Imeshindwa kusoma faili.'));

    // A browser leaves `type` empty when it cannot tell the kind of file; it is then sent as a
    // PDF.
    const named = { filename: file.name || 'tra-receipt.pdf', contentType: file.type || 'application/pdf' };
    const result = await attachToTask(taskId, { ...named, fileData });
    if (result.ok) return done(lang('✓ Uploaded & attached.', '✓ Imepakiwa na kuambatishwa.'));
    if (isNetworkFailure(result))
      return refused(lang('Upload error — try again.', 'Hitilafu ya kupakia — jaribu tena.'));
    return refused(lang('Upload failed: ', 'Imeshindwa kupakia: ') + reasonOf(result, lang('error', 'hitilafu')));
  };

export const completeTask: CaptureStep = async (taskId, onWork) => {
  onWork(lang('Marking done & sending to customer…', 'Inakamilisha na kumtumia mteja…'));
  const result = await saveOnce(() =>
    companyData.call('POST /teamwork/tasks/:taskId/complete', { params: { taskId }, body: {}, bare: true }),
  );
  if (result.ok) {
    return done(
      lang('Receipt sent to customer — invoice fiscalized.', 'Mteja ametumiwa risiti — ankara ina risiti ya kodi.'),
    );
  }
  // The server's code for a missing attachment is swapped for an instruction the member can
  // follow; other reasons are shown as they came.
  const isBare = result.data.error === 'efd_task_requires_attachment';
  return refused(
    failed(
      result,
      (reason) =>
        lang('Could not complete: ', 'Imeshindwa kukamilisha: ') +
        (isBare ? lang('Attach a receipt first.', 'Ambatisha risiti kwanza.') : reason),
    ),
  );
};
