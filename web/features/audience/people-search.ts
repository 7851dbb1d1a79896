import type { Person } from '#contract/crm/contact.ts';
import type { OlderNames } from '#contract/crm/lead.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { withPresentNames } from '#features/crm-data.ts';
import { messagingData } from '#features/messaging-data.ts';
import { toast } from '#ui/feedback/toast.tsx';

export interface FoundPerson extends Person {
  kind: 'lead' | 'contact';
  /** A lead's stage, or where a contact came from. */
  label: string;
}

/** Searches leads and contacts side by side; leads come first. It fails only when neither could be searched, and tells of a half result. */
export async function searchPeople(q: string, limit: number, segment?: string): Promise<Result<FoundPerson[]>> {
  const [leads, contacts] = await Promise.all([
    messagingData.rows('GET /crm/leads', 'leads?', {
      query: { q, limit, segment: segment === 'all' ? undefined : segment },
    }),
    messagingData.rows('GET /crm/contacts', 'contacts?', { query: { q, limit } }),
  ]);
  if (!leads.ok && !contacts.ok) return leads;
  if (!leads.ok) {
    toast(
      lang('Leads could not be searched: these are contacts only.', 'Watarajiwa hawakutafutwa: hizi ni anwani tu.'),
      'warning',
    );
  }
  if (!contacts.ok) {
    toast(
      lang('Contacts could not be searched: these are leads only.', 'Anwani hazikutafutwa: hawa ni watarajiwa tu.'),
      'warning',
    );
  }

  const found = (person: Person & OlderNames, kind: FoundPerson['kind'], label?: string): FoundPerson => ({
    ...withPresentNames(person),
    kind,
    label: label || kind,
  });
  return succeed([
    ...(leads.ok ? leads.data : []).map((lead) => found(lead, 'lead', lead.status)),
    ...(contacts.ok ? contacts.data : []).map((contact) => found(contact, 'contact', contact.source)),
  ]);
}

/** The first person of each key. One without a key is left out. */
export function firstOfEach(people: FoundPerson[], keyOf: (person: FoundPerson) => string | undefined): FoundPerson[] {
  return [...Map.groupBy(people, keyOf)].flatMap(([key, [first]]) => (key && first ? [first] : []));
}
