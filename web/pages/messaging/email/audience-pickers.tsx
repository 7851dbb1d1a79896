/*
 * Lets the user pick email recipients by contact group or by searching for people. Ticks collect
 * in two module-level signals, one for group keys and one for people, and nothing reaches the mail
 * until an add button passes them to addRecipients. That function returns how many were new, which
 * decides between a success message and a notice that they were already listed. Groups are loaded
 * once for the picker, and searches run against a separate people lookup.
 */
import { signal, useSignal } from '@preact/signals';
import { isEmailAddress } from '#contract/email-address.ts';
import { type AudienceGroup, peopleOf, phoneOf } from '#contract/messaging/audience.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { AudienceChoice, AudiencePicker } from '#features/audience/audience-picker.tsx';
import { firstOfEach, searchPeople } from '#features/audience/people-search.ts';
import { messagingData } from '#features/messaging-data.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import type { Recipient } from './recipient-rules.ts';
import { addRecipients } from './recipients.ts';

const allGroups = follow(
  messagingData.list('GET /messaging/contact-groups', 'groups?', { query: { channel: 'email' } }),
  '/crm',
);
/**
 * Both tick signals live outside the components because switching tabs unmounts the half that is
 * left. Held inside it, the ticks would be lost on each switch.
 */
const tickedGroups = signal<string[]>([]);
const tickedPeople = signal<Recipient[]>([]);

/**
 * Works on copies, so the loaded groups keep their full contacts. A group of three with one
 * address is offered with one contact, and a group with none is dropped.
 */
function withAddresses(groups: AudienceGroup[]): AudienceGroup[] {
  return groups
    .map((group) => ({ ...group, contacts: (group.contacts ?? []).filter(({ email }) => email) }))
    .filter(({ contacts }) => contacts.length > 0);
}

const emailGroups = partOf(allGroups, withAddresses);
const addedText = (count: number) => lang(`Added ${counted(count, 'recipient')}`, `Wapokeaji ${count} wameongezwa`);

function groupSelectionText(): string {
  const groups = tickedGroups.value.length;
  if (groups === 0) return lang('No groups selected', 'Hakuna kundi lililochaguliwa');
  // Counts addresses rather than people. Lower case merges spellings that differ only in case, and
  // the empty array makes flatMap skip anyone without an address, so a person in two ticked groups
  // counts once.
  const addresses = new Set(
    peopleOf(allGroups.data ?? [], tickedGroups.value).flatMap(({ email }) => email?.toLowerCase() || []),
  ).size;
  return lang(
    `${counted(groups, 'group')} · ${counted(addresses, 'unique address', 'unique addresses')}`,
    `Makundi ${groups} · anwani ${addresses} tofauti`,
  );
}

export function addEmailGroupRecipients(groups: AudienceGroup[]): void {
  if (groups.length === 0)
    return toast(lang('Tick at least one group first', 'Chagua angalau kundi moja kwanza'), 'error');
  // Someone who belongs to two of the groups appears twice in this list. The number reported below
  // is therefore the one addRecipients returns, not the length of the list.
  const people = groups.flatMap(({ contacts }) => contacts);
  // The groups passed by GroupsHalf are not filtered by address, so a contact may arrive here
  // without one and is handed on with an empty email.
  const added = addRecipients(
    people.map((person) => ({ email: person.email ?? '', name: person.name, phone: phoneOf(person) })),
  );
  if (added === 0)
    return toast(
      lang('Everyone in those groups is already on the list', 'Wote wa makundi hayo tayari wako kwenye orodha'),
      'error',
    );
  toast(addedText(added) + lang(' from ', ' kutoka ') + groups.map(({ label }) => label).join(', '));
}

function GroupsHalf() {
  const noMatch = lang(
    'No group matches that search, or none of them hold email addresses.',
    'Hakuna kundi linalolingana, au hayana anwani za barua pepe.',
  );
  const noGroups = lang(
    'No contact groups have email addresses yet. Add emails to customers in Accounting, or import contacts in CRM.',
    'Bado hakuna kundi lenye barua pepe. Ongeza barua pepe za wateja kwenye Uhasibu, au ingiza anwani kwenye CRM.',
  );
  // Ticks are stored as keys and turned back into groups at render time. A key whose group is no
  // longer loaded drops out, so the button acts on current data.
  const ticked = (allGroups.data ?? []).filter(({ key }) => tickedGroups.value.includes(key));
  return (
    <>
      <AudiencePicker
        groups={emailGroups}
        field={tickedGroups}
        empty={allGroups.data?.length ? noMatch : noGroups}
        noMatch={noMatch}
        loading={lang('Loading contact groups…', 'Inapakia makundi…')}
        failed={lang('Could not load contact groups.', 'Imeshindwa kupakia makundi.')}
        summary={groupSelectionText()}
      />
      <Button onClick={() => addEmailGroupRecipients(ticked)}>
        {lang('Add to recipients', 'Ongeza kwa wapokeaji')}
      </Button>
    </>
  );
}

async function findAddresses(text: string) {
  return mapResult(await searchPeople(text, 25), (people) => {
    // Sorting must come before the duplicates are removed. A contact sorts ahead of a lead, so
    // when both share an address the contact is the one kept.
    const contactsFirst = people.toSorted((first, second) => first.kind.localeCompare(second.kind));
    // People without a valid address are removed before duplicates are dropped, so what remains
    // can be keyed by address.
    const reachable = contactsFirst.filter(({ emailAddress = '' }) => isEmailAddress(emailAddress));
    return firstOfEach(reachable, ({ emailAddress }) => emailAddress?.toLowerCase()).map((person) => ({
      email: person.emailAddress ?? '',
      name: person.fullName || person.emailAddress,
      phone: person.phoneNumber,
      sub: person.companyName || (person.kind === 'lead' ? lang('Lead', 'Mtarajiwa') : lang('Contact', 'Anwani')),
    }));
  });
}

function FoundPeople({ text }: { text: string }) {
  // The text is the dependency, so a new search term starts a new lookup, while ticking a person
  // only rerenders the results already found.
  const found = useResource(() => findAddresses(text), [text]);
  const ticked = tickedPeople.value;
  // Gives the ticked people without this one, and serves both directions. If three are ticked and
  // this leaves two, the person was ticked, and those two are also the new value when the tick is
  // removed. Comparing in lower case keeps a tick recognised when a later search returns another
  // spelling.
  const others = ({ email }: Recipient) => ticked.filter((other) => other.email.toLowerCase() !== email.toLowerCase());
  return (
    <Loaded
      resource={found}
      loading={lang('Searching…', 'Inatafuta…')}
      failed={lang('Search failed.', 'Imeshindwa kutafuta.')}
    >
      {(people) =>
        people.length === 0 ? (
          <p class="muted">
            {lang(
              `No contacts with an email address matched "${text}".`,
              `Hakuna mwenye barua pepe anayelingana na "${text}".`,
            )}
          </p>
        ) : (
          people.map((person) => (
            <AudienceChoice
              key={person.email}
              aside={person.sub}
              ticked={others(person).length < ticked.length}
              onTick={(isOn) => (tickedPeople.value = isOn ? [...ticked, person] : others(person))}
            >
              <strong>{person.name}</strong> {person.email}
            </AudienceChoice>
          ))
        )
      }
    </Loaded>
  );
}

function addEmailContactRecipients(): void {
  if (tickedPeople.value.length === 0)
    return toast(lang('Tick at least one contact first', 'Chagua angalau mtu mmoja kwanza'), 'error');
  // The people must be added before the ticks are cleared, since both use the same signal. The
  // ticks go even if nobody was new, so the next search starts with none.
  const added = addRecipients(tickedPeople.value);
  tickedPeople.value = [];
  if (added > 0) toast(addedText(added));
  else toast(lang('Already on the list', 'Tayari yuko kwenye orodha'), 'error');
}

function ContactsHalf() {
  // Typing changes only this value, while the lookup follows the searched one, so keystrokes alone
  // do not start a search. The searched text is trimmed first: a letter with spaces around it has
  // length 1 and still shows the hint.
  const typed = useSignal('');
  const searched = useSignal('');
  // Counts everyone ticked across all searches, including people not among the results now shown.
  const count = tickedPeople.value.length;
  return (
    <>
      <SearchBox
        value={typed.value}
        onInput={(text) => (typed.value = text)}
        onSearch={(text) => (searched.value = text.trim())}
      />
      <div class="audience-choices">
        {searched.value.length < 2 ? (
          <p class="muted">{lang('Type at least 2 characters to search.', 'Andika angalau herufi 2 kutafuta.')}</p>
        ) : (
          <FoundPeople text={searched.value} />
        )}
      </div>
      <p class="muted" role="status">
        {lang(`${counted(count, 'contact')} selected`, `${count} wamechaguliwa`)}
      </p>
      <Button onClick={addEmailContactRecipients}>{lang('Add to recipients', 'Ongeza kwa wapokeaji')}</Button>
    </>
  );
}

export function AudiencePickers() {
  // The chosen tab is local, so a newly mounted picker starts on groups even though earlier ticks
  // remain.
  const half = useSignal<'groups' | 'contacts'>('groups');
  const title = lang('Audience', 'Walengwa');
  return (
    <Card title={title}>
      <Stack gap="small">
        <Tabs
          label={title}
          value={half.value}
          onChange={(next) => (half.value = next)}
          options={[
            { value: 'groups', label: lang('Groups', 'Makundi') },
            { value: 'contacts', label: lang('Contacts', 'Mawasiliano') },
          ]}
        />
        {half.value === 'groups' ? <GroupsHalf /> : <ContactsHalf />}
      </Stack>
    </Card>
  );
}
