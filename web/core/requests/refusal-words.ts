/*
 * Sorts the codes of refused requests for `request.ts`: some say nothing worth showing, some have
 * common words in two languages, and the rest are left to the caller.
 */
import { lang } from '../language.ts';

/**
 * The anchors demand the whole code: `module_access_denied` fits, but a sentence that contains it
 * does not.
 */
const NO_RIGHT = /^(forbidden|denied|(module_)?access_denied|permission_(denied|required)|role_required)$/;

/** Codes that tell the user no more than that the request failed. */
const UNINFORMATIVE = /^(internal(_server)?_error|incomplete_reply|unreadable_response)$/;

export function isUninformative(code: string): boolean {
  return UNINFORMATIVE.test(code);
}

/** Words for the codes with which any area may refuse. */
export function commonRefusal(code: string): string | undefined {
  if (NO_RIGHT.test(code)) return lang('You do not have permission to do this.', 'Huna ruhusa ya kufanya hili.');
  switch (code) {
    case 'admin_required':
      return lang('Only an administrator can do this.', 'Msimamizi pekee ndiye anayeweza kufanya hili.');
    case 'unauthorized':
      return lang('Your session has ended. Please sign in again.', 'Muda wako umeisha. Tafadhali ingia tena.');
    case 'not_found':
      return lang('It was not found. It may have been deleted.', 'Haikupatikana. Huenda imefutwa.');
    case 'rate_limited':
    case 'too_many_requests':
      return lang('Too many attempts. Please wait a moment.', 'Majaribio ni mengi mno. Tafadhali subiri kidogo.');
    default:
      // The caller then makes words of the code itself, as `period_closed` becomes "Period
      // closed".
      return undefined;
  }
}
