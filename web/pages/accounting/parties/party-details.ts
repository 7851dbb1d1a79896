/*
 * Holds what the customer and supplier pages share about a party: its type, its statuses, the
 * badge and facts to display, and the action that opens a message to it. `partyStatuses` is the
 * one list of status labels; the badge looks its label up there, and the facts take theirs from
 * the badge.
 */
import type { PartyInput } from '#contract/accounting/party.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { openPerson } from '#documents/document-mail.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import type { Fact } from '#ui/display/facts.tsx';

/** A customer or a supplier. Older customers keep their contacts under other names. */
export type Party = PartyInput & { contactEmail?: string; contactPhone?: string };

export function partyStatuses() {
  return [
    { value: 'active', label: lang('Active', 'Hai') },
    { value: 'inactive', label: lang('Inactive', 'Si hai') },
  ] as const;
}

/**
 * A party without a status counts as active. The lookup ignores case, and a status it does not
 * know is shown as its own text.
 */
export function partyBadge({ status = 'active' }: Party): BadgeLook {
  const label = partyStatuses().find(({ value }) => value === status.toLowerCase())?.label ?? status;
  return { label, tone: status === 'active' ? 'success' : 'warning' };
}

export function partyFacts(party: Party): Fact[] {
  return [
    { label: lang('Display Name', 'Jina'), value: party.displayName },
    { label: lang('Company', 'Kampuni'), value: party.companyName },
    { label: lang('Contact Person', 'Mhusika'), value: party.contactPerson },
    { label: WORDS.email(), value: party.email },
    { label: WORDS.phone(), value: formatPhone(party.phone) },
    { label: 'TIN', value: party.tin },
    { label: 'VRN', value: party.vrn },
    { label: WORDS.address(), value: party.address },
    { label: lang('City', 'Mji'), value: party.city },
    { label: lang('Country', 'Nchi'), value: party.country },
    { label: WORDS.status(), value: partyBadge(party).label },
  ];
}

/**
 * `||` passes over empty text as well as absent values, so a blank email or phone gives way to the
 * older contact field, and a blank display name to the company's.
 */
export function messageAction(party: Party, messageGroup: string): Action {
  const person = {
    name: party.displayName || party.companyName,
    email: party.email || party.contactEmail,
    phone: party.phone || party.contactPhone,
    messageGroup,
  };
  return { label: lang('Send SMS/Mail', 'Tuma SMS/Barua'), run: () => void openPerson(person) };
}
