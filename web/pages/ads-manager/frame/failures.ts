/*
 * Puts failed requests into words a user can act on, and wraps requests so that those words reach
 * the screen. `friendlyError` does the wording; `runAds` and `answerOf` show it as a toast, while
 * `worded` writes it into the failure for a form or picker to display.
 */
import { platformLabel } from '#contract/ads-manager/account.ts';
import { lang } from '#core/language.ts';
import { type Failure, failureText, isNetworkFailure, type Result } from '#core/requests/request.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';

/**
 * Reply fields are of unknown type, so anything but a string or a number becomes empty text
 * instead of "[object Object]".
 */
const textOf = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : '');

export const generalError = () => lang('Something went wrong. Please try again.', 'Hitilafu imetokea. Jaribu tena.');
export const savedText = () => lang('Saved', 'Imehifadhiwa');
export const notLiveText = () => lang('This platform is not available yet.', 'Jukwaa hili bado halipatikani.');

function whyUnavailable({ error, platform, missingEnv }: Failure['data']): string {
  if (error === 'ads_ai_not_configured') {
    return lang(
      'AI is not set up yet. Add an AI key in Settings.',
      'AI bado haijawekwa. Weka ufunguo wa AI kwenye Mipangilio.',
    );
  }
  // Only this error names the platform and any missing settings; other codes get the general line.
  if (error !== 'ads_platform_not_configured') return notLiveText();
  const name = platformLabel(textOf(platform));
  const missing = Array.isArray(missingEnv) && missingEnv.length > 0 ? ` (${missingEnv.join(', ')})` : '';
  return lang(`${name} is not set up on the server`, `${name} haijawekwa kwenye seva`) + missing;
}

/**
 * The first match wins, so order matters: a client mismatch is tested before 404, and would
 * otherwise read as "Nothing here yet" if it came with that status.
 */
export function friendlyError(failure: Failure): string {
  const { status, data } = failure;
  if (isNetworkFailure(failure)) return generalError();
  if (status === 501) return lang('This feature is not live yet.', 'Huduma hii bado haijaanza.');
  if (status === 503) return whyUnavailable(data);
  if (data.error === 'ads_client_scope_mismatch')
    return lang('That belongs to another client.', 'Hicho ni cha mteja mwingine.');
  if (status === 404) return lang('Nothing here yet.', 'Bado hakuna kitu hapa.');
  if (status !== 422) return failureText(failure, { order: ['detail', 'message', 'error'] });
  const reference = data.requestId ? `, ref ${textOf(data.requestId)}` : '';
  // The reference shows only beside a code: detail "Budget too low", code 100 and request id "abc"
  // give "Budget too low (100, ref abc)".
  return (textOf(data.detail) || generalError()) + (data.code ? ` (${textOf(data.code)}${reference})` : '');
}

/** Sends a write and toasts how it went. */
export function runAds<Data>(
  request: () => Promise<Result<Data>>,
  success: string | ((data: Data) => string) = savedText(),
) {
  return runRequest({ request, success, failure: friendlyError });
}

/** For a form's `submit`: a refusal comes back in the console's words. */
export async function worded<Data>(reply: Promise<Result<Data>>): Promise<Result<Data>> {
  const result = await reply;
  // Network failures pass through unchanged. Other failures are copied with a new `message`,
  // leaving the original reply as it was.
  return result.ok || isNetworkFailure(result)
    ? result
    : { ...result, data: { ...result.data, message: friendlyError(result) } };
}

/** The reply's data; a failure, or a reply without the `needed` field, is toasted and gives nothing. */
export async function answerOf<Data extends object>(
  reply: Promise<Result<Data>>,
  needed?: keyof Data,
): Promise<Data | undefined> {
  const result = await reply;
  // `needed` is tested for truth, so a field holding 0, false or an empty string counts as missing
  // too.
  if (result.ok && (needed === undefined || result.data[needed])) return result.data;
  toast(result.ok ? generalError() : friendlyError(result), 'error');
  return undefined;
}
