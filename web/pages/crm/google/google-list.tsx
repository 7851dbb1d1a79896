/*
 * Shows the contacts brought in from Google as a searchable table with filters, row actions and
 * bulk actions. The rows come from the shared googleContacts resource, while quality, category and
 * suggested tags are looked up per contact through verdictOn and tagsOf, so a new analysis changes
 * badges, tags and filter results without the rows being fetched again. Filter choices live in the
 * shared chosen signals, and GoogleList empties its selection when one of them changes.
 */
import { useSignal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import type { Verdict } from '#contract/crm/group-requests.ts';
import type { ListedContact } from '#contract/crm/people-requests.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { badgeColumn, phoneColumn, textColumn } from '#ui/table/columns.tsx';
import type { ListFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { openContact } from '../contacts/people-actions.ts';
import { CRM_WORDS } from '../crm-words.ts';
import { personTexts } from '../records.ts';
import { bulkDeactivate, bulkDelete, bulkGroup, bulkTag, trashContact } from './bulk-actions.ts';
import { analysis, chosen, googleContacts, tagsOf, verdictOn } from './google-state.ts';

const qualities = vocabulary({
  high: ['High', 'Juu', 'success'],
  medium: ['Medium', 'Wastani', 'warning'],
  low: ['Low', 'Chini', 'danger'],
});
const categories = vocabulary({ business: ['Business', 'Biashara'], personal: ['Personal', 'Binafsi'] });

const specials = vocabulary({
  'first-name-only': ['First name only', 'Jina moja tu'],
  'no-phone': ['No phone', 'Bila simu'],
  'no-email': ['No email', 'Bila barua pepe'],
  'no-company': ['No company', 'Bila kampuni'],
  'has-all': ['Complete', 'Kamili'],
  'likely-relative': ['Likely relative', 'Huenda ni ndugu'],
  'likely-business': ['Likely business', 'Huenda ni biashara'],
});

/**
 * The keys must match those of specials, since the chosen option is looked up here. A name counts
 * as first-name-only when no whitespace is left inside it after trimming: "Asha " passes, "Asha
 * Juma" passes only if the verdict says so, and a missing name passes too. The two likely tests
 * rest on the verdict alone, so they match nothing until an analysis has run.
 */
const SPECIAL_TESTS: Partial<Record<string, (contact: ListedContact, verdict: Verdict) => unknown>> = {
  'first-name-only': ({ fullName = '' }, { isFirstNameOnly }) => isFirstNameOnly || !/\s/.test(fullName.trim()),
  'no-phone': ({ phoneNumber }) => !phoneNumber,
  'no-email': ({ emailAddress }) => !emailAddress,
  'no-company': ({ companyName }) => !companyName,
  'has-all': ({ phoneNumber, emailAddress, companyName }) => phoneNumber && emailAddress && companyName,
  'likely-relative': (_contact, { isLikelyRelative }) => isLikelyRelative,
  'likely-business': (_contact, { isLikelyBusiness }) => isLikelyBusiness,
};

function tagOptions() {
  // tagsOf already drops repeats within a contact, so the length of a tag's group is the number of
  // contacts with it, not the number of mentions. Two contacts tagged "vip" give the label "vip
  // (2)".
  const counts = Map.groupBy((googleContacts.data ?? []).flatMap(tagsOf), (tag) => tag);
  // The default sort compares character codes, so capitals come before small letters: "Zanzibar"
  // precedes "arusha".
  return [...counts.keys()].toSorted().map((tag) => ({ value: tag, label: `${tag} (${counts.get(tag)?.length})` }));
}

/**
 * Built anew on each render, so the labels follow the language and the tag options follow the
 * loaded contacts and the last analysis.
 */
function filters(): ListFilter<ListedContact>[] {
  return [
    {
      id: 'gc-filter-quality',
      label: lang('Quality', 'Ubora'),
      all: lang('All Quality', 'Ubora Wote'),
      options: qualities.options(),
      chosen: chosen.quality,
      // Undefined for a contact without a verdict, because verdictOn then returns an empty object.
      value: (contact) => verdictOn(contact).quality,
    },
    {
      id: 'gc-filter-category',
      label: WORDS.category(),
      all: lang('All Categories', 'Aina Zote'),
      options: categories.options(),
      chosen: chosen.category,
      value: (contact) => verdictOn(contact).category,
    },
    {
      id: 'gc-filter-tag',
      label: lang('Tag', 'Lebo'),
      all: lang('All Tags', 'Lebo Zote'),
      options: tagOptions(),
      chosen: chosen.tag,
      // A contact can carry several tags, so this filter tests membership instead of comparing one
      // value.
      matches: (contact, tag) => tagsOf(contact).includes(tag),
    },
    {
      id: 'gc-filter-special',
      label: lang('Completeness', 'Ukamilifu'),
      all: lang('All Contacts', 'Anwani Zote'),
      options: specials.options(),
      chosen: chosen.special,
      // The tests may return text, as has-all returns the company name, hence the Boolean. A key
      // without a test gives undefined and so matches no contact.
      matches: (contact, special) => Boolean(SPECIAL_TESTS[special]?.(contact, verdictOn(contact))),
    },
  ];
}

/**
 * Inactive status wins over the verdict, so a deactivated contact shows as inactive even when it
 * was rated high.
 */
function qualityOf(contact: ListedContact) {
  if (contact.status === 'inactive') return { label: lang('Inactive', 'Imezimwa') };
  const { quality } = verdictOn(contact);
  return quality && qualities.look(quality);
}

export function GoogleList() {
  useFresh(googleContacts);
  const selection = useSignal<ReadonlySet<string>>(new Set());
  // Reading each value here subscribes the component to the filters. The text form lets the effect
  // compare by content, as in ["high","","vip",""]; an array would be a new object on each render
  // and would clear the ticks every time.
  const choices = JSON.stringify(Object.values(chosen).map(({ value }) => value));
  // A bulk action must not reach contacts that a filter has put out of sight.
  useEffect(() => {
    selection.value = new Set();
  }, [choices]);
  // Deactivating and trashing untick the rows only when the bulk call resolves to a truthy result,
  // so the selection stays for another try otherwise. Tagging and grouping leave the ticks alone.
  return (
    <RecordList<ListedContact>
      id="gc-contacts-list"
      searchId="gc-search"
      source={googleContacts}
      rowKey={(contact) => contact.contactId}
      searchText={personTexts}
      failed={lang('Failed to load contacts', 'Imeshindwa kupakia anwani')}
      empty={lang('Nothing has been brought in from Google yet.', 'Bado hakuna kilicholetwa kutoka Google.')}
      filters={filters()}
      columns={[
        textColumn(WORDS.name(), (contact) => contact.fullName, {
          strong: true,
          detail: (contact) => contact.companyName,
        }),
        phoneColumn((contact) => contact.phoneNumber, { phone: 'double' }),
        textColumn(WORDS.email(), (contact) => contact.emailAddress, { phone: 'hidden' }),
        textColumn(lang('Tags', 'Lebo'), (contact) => tagsOf(contact).join(', '), { phone: 'hidden' }),
        badgeColumn(analysis.value ? lang('Quality', 'Ubora') : WORDS.status(), qualityOf),
      ]}
      onRowClick={openContact}
      rowActions={(contact) => [
        { label: WORDS.open(), run: () => openContact(contact) },
        { label: CRM_WORDS.toTrash(), danger: true, run: () => trashContact(contact) },
      ]}
      selection={selection}
      selectAllLabel={lang('Select all', 'Chagua zote')}
      bulkActions={(ticked, untick) => [
        { label: lang('Add tag', 'Weka lebo'), run: () => bulkTag(ticked) },
        { label: lang('Create group', 'Unda kundi'), run: () => bulkGroup(ticked) },
        { label: lang('Deactivate', 'Zima'), run: async () => (await bulkDeactivate(ticked)) && untick() },
        { label: CRM_WORDS.toTrash(), danger: true, run: async () => (await bulkDelete(ticked)) && untick() },
      ]}
    />
  );
}
