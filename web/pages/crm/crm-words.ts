/*
 * Holds wording shared by the CRM pages and builds the failure texts for their requests. The
 * entries are functions so that the language is looked up at each call, not once when the module
 * loads.
 */
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { type Failure, failureText } from '#core/requests/request.ts';

export const CRM_WORDS = {
  company: () => lang('Company', 'Kampuni'),
  source: () => lang('Source', 'Chanzo'),
  stage: () => lang('Stage', 'Hatua'),
  lead: () => lang('Lead', 'Mtarajiwa'),
  followUp: () => lang('Next follow-up', 'Ufuatiliaji ujao'),
  toTrash: () => lang('Move to Trash', 'Hamishia Tupioni'),
  movedToTrash: () => lang('Moved to Trash', 'Imehamishiwa Tupioni'),
  deleteFailed: () => lang('Delete failed', 'Imeshindwa kufuta'),
  sendSms: () => lang('Send SMS', 'Tuma SMS'),
  sendEmail: () => lang('Send email', 'Tuma barua pepe'),
  contacts: (count: number) => lang(counted(count, 'contact'), `Anwani ${count}`),
};

/** This text for any refusal, whatever reason the server gives. */
export function refusedAs(text: string) {
  // Both texts are fixed when refusedAs is called, so call it as the request is made, as
  // deleteLead does, and not once at module level.
  const unreachable = lang('Network error', 'Hitilafu ya mtandao');
  return (failure: Failure) => failureText(failure, { fallback: text, order: [], unreachable });
}
