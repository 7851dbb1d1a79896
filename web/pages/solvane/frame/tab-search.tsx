import { type Signal, signal } from '@preact/signals';
import { typedPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { activeSection, showSection } from '#core/page-navigation.ts';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { selectedEventId } from '../event-data.ts';

export const guestSearch = signal('');
export const paySearch = signal('');
export const callSearch = signal('');
export const claimSearch = signal('');
export const inviteSearch = signal('');

selectedEventId.subscribe(() => {
  for (const search of [guestSearch, paySearch, callSearch, claimSearch, inviteSearch]) search.value = '';
});

const nameOrPhone = () => lang('Search name or phone…', 'Tafuta jina au simu…');

interface Search {
  id: string;
  text: Signal<string>;
  placeholder: () => string;
}

const SEARCHES: Partial<Record<string, Search>> = {
  dashboard: { id: 'dashSearch', text: guestSearch, placeholder: () => lang('Find a guest…', 'Tafuta mwalikwa…') },
  guests: { id: 'guestSearch', text: guestSearch, placeholder: nameOrPhone },
  payments: { id: 'paySearch', text: paySearch, placeholder: () => lang('Search payments…', 'Tafuta malipo…') },
  calls: { id: 'callSearch', text: callSearch, placeholder: nameOrPhone },
  invites: {
    id: 'inviteSearch',
    text: inviteSearch,
    placeholder: () => lang('Name, phone or card number (e.g. 45)…', 'Jina, simu au namba ya kadi (mf. 45)…'),
  },
  claims: { id: 'claimSearch', text: claimSearch, placeholder: () => lang('Search claims…', 'Tafuta madai…') },
};

export interface Searchable {
  text: string;
  digits: string;
}

export const searchable = (text: string): Searchable => ({ text: text.toLowerCase(), digits: text.replace(/\D/g, '') });

/** A guest is found by the number as it is stored, and as it is dialled here: 0712… */
export const phoneSpellings = (phone = '') => `${phone} ${typedPhone(phone)}`;

/** Finds the text itself, or else its digits among the digits. A long list prepares its texts with `searchable`. */
export function searchTest(typed: string): (haystack: string | Searchable) => boolean {
  const query = searchable(typed.trim());
  if (!query.text) return () => true;
  return (haystack) => {
    const { text, digits } = typeof haystack === 'string' ? searchable(haystack) : haystack;
    return text.includes(query.text) || (query.digits !== '' && digits.includes(query.digits));
  };
}

function jumpToGuests(text: string): void {
  if (text && activeSection.peek() === 'dashboard') showSection('guests');
}

/**
 * The search of the tab on show: in the event bar, or at the foot of a phone. It outlives a change of tab, so a name
 * begun on the dashboard is finished over the guest list.
 */
export function TabSearch() {
  const search = SEARCHES[activeSection.value];
  if (!search) return null;
  const { id, text, placeholder } = search;
  return (
    <div class="tab-search">
      <SearchBox
        id={id}
        value={text.value}
        placeholder={placeholder()}
        onInput={(typed) => (text.value = typed)}
        onSearch={jumpToGuests}
      />
    </div>
  );
}
