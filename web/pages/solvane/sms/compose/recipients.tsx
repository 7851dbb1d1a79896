/*
 * Shows the chosen audience as chips and opens a picker that adds to it. Chips and picker both
 * read the shared draft and write through changeDraft, so a choice made in one shows in the other.
 * The picker filters groups in the browser but asks the server for people, and it also turns typed
 * phone numbers into lines of the draft.
 */
import { useSignal } from '@preact/signals';
import { Phone, Plus, Users } from 'lucide-preact';
import { formatPhone } from '#contract/phone-number.ts';
import { holdsTyped } from '#contract/search-text.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { bulkData, groupsData } from '../bulk-data.ts';
import { BULK_WORDS, contactName } from '../words.ts';
import { audienceOf, changeDraft, draft, isEmptyAudience } from './draft.ts';
import { extractNumbers } from './message-rules.ts';

const MOST_CHIPS = 12;
const MOST_PEOPLE = 20;

/**
 * Builds a new list in both directions and leaves the one held by the draft untouched.
 */
const toggled = (ids: string[], id: string) => (ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id]);
const toggleGroup = (id: string) => changeDraft({ groupIds: toggled(draft.value.groupIds, id) });
/**
 * The count is left blank until the groups have loaded.
 */
const phonebookLabel = () => dotted(BULK_WORDS.allContacts(), String(groupsData.data?.activeContacts ?? ''));

/**
 * The name is kept beside the id, so a chip can still show it when the person is not among the
 * people now listed. A chip's own removal passes no name, which clears the stored one.
 */
function toggleContact(id: string, name?: string): void {
  const { contactIds, contactNames } = draft.value;
  changeDraft({ contactIds: toggled(contactIds, id), contactNames: { ...contactNames, [id]: name } });
}

/**
 * Until the groups have loaded, or when the id is not among them, the start of the id stands in.
 */
function groupLabel(id: string): string {
  const group = groupsData.data?.groups.find((one) => one.id === id);
  return group ? `${group.name} · ${group.activeCount}` : id.slice(0, 6);
}

function Chips() {
  const { allContacts, groupIds, contactIds, phones } = audienceOf(draft.value);
  // Fifteen contacts give twelve chips and a badge for 3 more.
  const others = (all: string[], named: (more: number) => string) =>
    all.length > MOST_CHIPS && <Badge>{named(all.length - MOST_CHIPS)}</Badge>;
  // A phone chip is removed by its place in the trimmed list, and the text is rebuilt from that
  // list. An equal number on another line therefore stays, while blank lines vanish.
  return (
    <>
      {allContacts && (
        <Badge tone="accent" icon={Users} onRemove={() => changeDraft({ allContacts: false })}>
          {phonebookLabel()}
        </Badge>
      )}
      {groupIds.map((id) => (
        <Badge key={id} tone="accent" onRemove={() => toggleGroup(id)}>
          {groupLabel(id)}
        </Badge>
      ))}
      {contactIds.slice(0, MOST_CHIPS).map((id) => (
        <Badge key={id} onRemove={() => toggleContact(id)}>
          {draft.value.contactNames[id] ?? id.slice(0, 6)}
        </Badge>
      ))}
      {others(contactIds, (more) => lang(`+${more} people`, `+ watu ${more}`))}
      {phones.slice(0, MOST_CHIPS).map((phone, place) => (
        <Badge icon={Phone} onRemove={() => changeDraft({ phones: phones.toSpliced(place, 1).join('\n') })}>
          {formatPhone(phone) || phone}
        </Badge>
      ))}
      {others(phones, (more) => lang(`+${more} numbers`, `+ namba ${more}`))}
    </>
  );
}

/** A touch keyboard would cover what there is to pick. */
function showPicker(picker: HTMLElement | null): void {
  // As a ref this is the same function at each render, so it runs on mount and again with null on
  // unmount. It does not pull the focus back while someone types.
  picker?.scrollIntoView({ block: 'nearest' });
  if (matchMedia('(pointer: fine)').matches) picker?.querySelector('input')?.focus({ preventScroll: true });
}

function Picker({ close }: { close: () => void }) {
  // The first follows each keystroke and filters the groups at once. The second changes when the
  // search box reports a search, and it drives the request for people.
  const [typed, asked] = [useSignal(''), useSignal('')];
  const people = bulkData.useList('GET /solvane/bulk/contacts', 'contacts?', {
    query: { limit: MOST_PEOPLE, offset: 0, q: asked.value },
  });
  const { allContacts, groupIds, contactIds } = draft.value;
  const groups = (groupsData.data?.groups ?? []).filter(({ name }) => holdsTyped(name, typed.value));

  // Runs in the capture phase, so Enter and Escape are stopped before they reach the search box or
  // a checkbox. Enter is swallowed even when the text holds no number.
  function takeKey(pressed: KeyboardEvent) {
    if (pressed.key !== 'Enter' && pressed.key !== 'Escape') return;
    pressed.preventDefault();
    pressed.stopPropagation();
    const { numbers, rest } = extractNumbers(typed.value);
    // Escape closes the picker without adding the numbers still in the box.
    if (pressed.key === 'Escape') close();
    else if (numbers.length > 0) {
      // Earlier lines keep their place, new numbers follow, and identical strings are kept once.
      changeDraft({ phones: [...new Set([...audienceOf(draft.value).phones, ...numbers])].join('\n') });
      // The remainder is searched for straight away: "Asha, 0754000001" adds the number and then
      // looks for Asha.
      asked.value = typed.value = rest;
    }
  }

  return (
    <div ref={showPicker} class="recipient-picker" onKeyDownCapture={takeKey}>
      <SearchBox
        value={typed.value}
        onInput={(text) => (typed.value = text)}
        onSearch={(text) => (asked.value = text)}
        placeholder={lang('Search, or type numbers and press Enter', 'Tafuta, au andika namba kisha Enter')}
      />
      <Stack gap="tight">
        <CheckboxField
          label={phonebookLabel()}
          value={allContacts}
          onChange={(isOn) => changeDraft({ allContacts: isOn })}
        />
        {groups.map(({ id }) => (
          <CheckboxField
            key={id}
            label={groupLabel(id)}
            value={groupIds.includes(id)}
            onChange={() => toggleGroup(id)}
          />
        ))}
        <Loaded resource={people}>
          {(found) =>
            found.map((contact) => (
              <CheckboxField
                key={contact.id}
                label={dotted(contact.name, formatPhone(contact.phone))}
                value={contactIds.includes(contact.id)}
                onChange={() => toggleContact(contact.id, contactName(contact))}
              />
            ))
          }
        </Loaded>
      </Stack>
    </div>
  );
}

export function Recipients() {
  // Closing unmounts the picker, so its search text is lost while the choices stay in the draft.
  const isOpen = useSignal(false);
  return (
    <Stack gap="small">
      <Row>
        <Chips />
        <Button size="small" icon={Plus} aria-expanded={isOpen.value} onClick={() => (isOpen.value = !isOpen.value)}>
          {isEmptyAudience(audienceOf(draft.value))
            ? lang('Choose recipients', 'Chagua wapokeaji')
            : lang('Add', 'Ongeza')}
        </Button>
      </Row>
      {isOpen.value && <Picker close={() => (isOpen.value = false)} />}
    </Stack>
  );
}
