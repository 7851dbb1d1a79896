/*
 * Turns failed requests into sentences for the purchase order screens. `procErrText` picks the
 * wording, and the other functions put a prefix before it or fit it to what a form's `submit`
 * returns.
 */
import { inWords } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { type Failure, isNetworkFailure, type Result } from '#core/requests/request.ts';

/** One sentence for a failed request, with the server's code for support to go by. */
export function procErrText(failure: Failure): string {
  const { message, error } = failure.data;
  // A network failure that carries a status of 400 or more goes on to the checks below, so an
  // unreadable 502 reply is reported by its status.
  if (isNetworkFailure(failure) && failure.status < 400) return lang('Network error', 'Hitilafu ya mtandao');
  // The code is left out where it only repeats the message.
  if (message) return error && error !== message ? `${message} (${error})` : message;
  if (error === 'internal_error') {
    return lang(
      'Something failed on the server and nothing was saved. Please try again, and tell support if it repeats. (internal_error)',
      'Hitilafu imetokea kwenye seva na hakuna kilichohifadhiwa. Jaribu tena, na uwajulishe wasaidizi ikijirudia. (internal_error)',
    );
  }
  // A network failure's code describes the connection and is not worth showing, so it falls
  // through to the status.
  if (error && !isNetworkFailure(failure)) return `${inWords(error)} (${error})`;
  if (!failure.status) return lang('Unknown error', 'Hitilafu isiyojulikana');
  return lang(`Request failed with status ${failure.status}`, `Ombi limeshindwa kwa hali ${failure.status}`);
}

/**
 * "Network error" says enough by itself, so only other failures get the prefix.
 */
export function failedText(failure: Failure): string {
  return (isNetworkFailure(failure) ? '' : lang('Failed: ', 'Imeshindwa: ')) + procErrText(failure);
}

export const orderUnread = (failure: Failure) =>
  lang('Could not load purchase order: ', 'Imeshindwa kupakia oda: ') + procErrText(failure);

/** For a form's `submit`, which takes a result or the words of its failure. */
export function orFailedText<Data>(result: Result<Data>): Result<Data> | string {
  return result.ok ? result : failedText(result);
}
