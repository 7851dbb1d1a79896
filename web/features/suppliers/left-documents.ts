/*
 * Extends the text of a successful save with a sentence about documents that carry another name,
 * when the reply reports any. Without such a report the saved text comes back unchanged; otherwise
 * `isKept` picks between two sentences, both in English and Swahili.
 */
import type { LeftDocuments } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';

/** After a save that has corrected a name. A server need not say what it did with the documents. */
export function withLeftDocuments(saved: string, reply: unknown, kind: 'customer' | 'supplier'): string {
  // A null or undefined reply becomes an empty object here, since destructuring either would
  // throw.
  const { leftTo } = (reply ?? {}) as { leftTo?: LeftDocuments };
  if (!leftTo) return saved;
  const { count, name, isKept } = leftTo;
  const [english, swahili] = kind === 'customer' ? ['customer', 'mteja'] : ['supplier', 'msambazaji'];
  if (isKept)
    return `${saved.replace(/\.$/, '')}. ${lang(
      `${count} documents that named ${name} stay with this ${english}. If any is somebody else’s, change the ${english} on it.`,
      `Hati ${count} zilizokuwa na jina ${name} zinabaki kwa ${swahili} huyu. Kama kuna ya mtu mwingine, badilisha ${swahili} kwenye hati hiyo.`,
    )}`;
  const [stay, them] = count === 1 ? ['document stays', 'it'] : ['documents stay', 'them'];
  // The closing full stop is cut before ". " is added, so "Saved." does not turn into "Saved..",
  // and a text without one gains it.
  return `${saved.replace(/\.$/, '')}. ${lang(
    `${count} ${stay} with ${name}, as written. To move ${them} here, choose this ${english} on ${them}.`,
    count === 1
      ? `Hati 1 imebaki kwa ${name}, kama ilivyoandikwa. Kuihamishia hapa, chagua ${swahili} huyu kwenye hati hiyo.`
      : `Hati ${count} zimebaki kwa ${name}, kama zilivyoandikwa. Kuzihamishia hapa, chagua ${swahili} huyu kwenye hati hizo.`,
  )}`;
}
