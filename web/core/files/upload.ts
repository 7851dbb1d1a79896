/*
 * Sends a form by `XMLHttpRequest` and turns whatever comes of it into a `Result`. The request's
 * events settle one promise: a reply goes through `resultOf`, and a failure without a reply gets
 * status 0 and a named error. `whileSaving` wraps that promise, so the upload counts as a save
 * until it settles.
 */
import { MINUTE_MS } from '#contract/durations.ts';
import type { Address, BodyOf, ReplyOf } from '#contract/requests.ts';
import { addressOf, type Place, toFormData } from '../requests/call.ts';
import { outliveEndingPage } from '../requests/ending-page.ts';
import type { Result } from '../requests/request.ts';
import { whileSaving } from '../saves/underway.ts';
import { getHeaders } from '../session/fetch/request-headers.ts';

const TIME_LIMIT_MS = 30 * MINUTE_MS;

export interface UploadProgress {
  sent: number;
  total: number;
}

type Upload<At extends Address> = Place<At> & {
  form: BodyOf<At> & object;
  onProgress?: ((progress: UploadProgress) => void) | undefined;
};

function resultOf<Data>({ status, responseText }: XMLHttpRequest): Result<Data> {
  try {
    // Spreading makes an object of any valid JSON: a reply of `null` becomes `{}`.
    return { ok: status >= 200 && status < 300, status, data: { ...JSON.parse(responseText) } };
  } catch {
    return { ok: false, status, data: { error: 'unreadable_response', text: responseText.slice(0, 100) } };
  }
}

/**
 * Posts a form and tells how much of it has gone, which `fetch` cannot. It never rejects: a failure has the error
 * `network_error`, `upload_timeout`, or `unreadable_response` with the start of the reply as `text`.
 */
export function uploadWithProgress<At extends Address & `POST ${string}`>(
  address: At,
  upload: Upload<At>,
): Promise<Result<ReplyOf<At>>> {
  const request = new XMLHttpRequest();
  request.open('POST', addressOf(address, upload));
  request.timeout = TIME_LIMIT_MS;
  for (const [name, value] of Object.entries(getHeaders())) {
    // The browser has to set this header itself, as it alone knows the boundary between the form's
    // parts.
    if (name !== 'Content-Type') request.setRequestHeader(name, value);
  }
  // Listens on `request.upload`, since progress on the request itself tells of the reply coming
  // in.
  request.upload.addEventListener('progress', ({ lengthComputable, loaded, total }) => {
    if (lengthComputable) upload.onProgress?.({ sent: loaded, total });
  });

  const reply = new Promise<Result<ReplyOf<At>>>((resolve) => {
    const failWith = (error: string) => async () => {
      // The failure is held back until `outliveEndingPage` settles.
      await outliveEndingPage();
      resolve({ ok: false, status: 0, data: { error } });
    };
    // `load` fires for a reply of any status, so a 404 arrives here and gets `ok: false` from
    // `resultOf`.
    request.addEventListener('load', () => resolve(resultOf(request)));
    request.addEventListener('error', failWith('network_error'));
    request.addEventListener('abort', failWith('network_error'));
    request.addEventListener('timeout', failWith('upload_timeout'));
    request.send(toFormData(upload.form));
  });
  return whileSaving(() => reply);
}
