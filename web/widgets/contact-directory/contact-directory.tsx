/*
 * Renders a contact directory whose state lives in the `directory` object handed in: searching,
 * filtering, paging and trashing all call its methods, and the signals they change bring the new
 * picture back. The toolbar writes the view, `Loaded` draws the page that was read for it, and the
 * table shares its selection with the bar below through `directory.picked`. The component itself
 * sends no requests.
 */
import { useSignal } from '@preact/signals';
import { RotateCw, Send, Trash2 } from 'lucide-preact';
import type { DirectoryContact, DirectoryFilter } from '#contract/crm/contact.ts';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Row, Toolbar } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { type Column, phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { Pager } from '#ui/table/pager.tsx';
import { Table } from '#ui/table/table.tsx';
import { groupOptions } from './contact-groups.ts';
import { PAGE_SIZE, type Directory } from './directory-state.ts';
import '#ui/display/card.css';
import '#ui/table/record-list.css';

interface ContactDirectoryProps {
  /** From `createContactDirectory`. */
  directory: Directory;
  /**
   * Starts the ids of the elements drawn here, so two directories on one page need different
   * prefixes.
   */
  idPrefix?: string;
  /**
   * Called by a click on a row.
   */
  onOpen?: (contact: DirectoryContact) => void;
  /**
   * The send action is offered in a row just when this is given.
   */
  onMessage?: (contact: DirectoryContact) => void;
}

/**
 * The full name wins over first and last name, and a dash stands in when all are empty. The
 * company follows in brackets unless it repeats the name in any case: `Asha` at `Acme` reads `Asha
 * (Acme)`, but `ACME` at `Acme` stays `ACME`. A contact with nothing but a company reads `—
 * (Acme)`.
 */
function displayName({ fullName, firstName, lastName, companyName }: DirectoryContact): string {
  const name = fullName || [firstName, lastName].filter(Boolean).join(' ') || '—';
  return companyName && companyName.toLowerCase() !== name.toLowerCase() ? `${name} (${companyName})` : name;
}

/**
 * A source without a label here is shown as it is stored.
 */
function sourceLabel({ source }: DirectoryContact): string {
  const labels: Record<string, string> = {
    manual: lang('Added by hand', 'Imeandikwa kwa mkono'),
    csv_import: lang('File import', 'Kutoka faili'),
    google_contacts: 'Google Contacts',
  };
  return labels[source] ?? source;
}

/**
 * A contact whose `groups` is missing is treated like one with an empty list.
 */
function groupTags({ groups = [] }: DirectoryContact) {
  if (groups.length === 0) return <span class="muted">{lang('No group', 'Bila kundi')}</span>;
  return (
    <Row gap="tight">
      {groups.map(({ groupName }) => (
        <Badge tone="accent">{groupName}</Badge>
      ))}
    </Row>
  );
}

/**
 * Built anew on each draw, so the headings are worded by `lang` at that time.
 */
function contactColumns(): Column<DirectoryContact>[] {
  return [
    textColumn(WORDS.name(), displayName, { strong: true }),
    phoneColumn((contact) => contact.phoneNumber),
    textColumn(WORDS.email(), (contact) => contact.emailAddress, { phone: 'hidden' }),
    { header: lang('Groups', 'Makundi'), cell: groupTags },
    textColumn(lang('Source', 'Chanzo'), sourceLabel, { nowrap: true }),
  ];
}

/**
 * The order matters: a search or a group can empty the list under either filter, so that is
 * checked before claiming that every contact is in a group. The last text is left for a list that
 * nothing narrows.
 */
function emptyText({ filter, groupId, q }: Directory['view']['value']): string {
  if (q || groupId) return lang('No contact matches.', 'Hakuna anwani inayolingana.');
  if (filter === 'ungrouped') return lang('Every contact is in a group.', 'Kila anwani iko kwenye kundi.');
  return lang('No contacts yet.', 'Bado hakuna anwani.');
}

/**
 * Stays mounted while nothing is picked and just draws nothing, so the group chosen here is
 * remembered until the next selection. `useSignal` has to run before the early return, because
 * hooks must be called in the same order on every render.
 */
function PickedBar({ directory, idPrefix }: ContactDirectoryProps) {
  const groupId = useSignal('');
  // Copied to an array because `directory.trash` takes one, and its length is the count shown.
  const ids = [...directory.picked.value];
  if (ids.length === 0) return null;
  return (
    <div id={`${idPrefix}-pick`} class="bulk-bar">
      <strong id={`${idPrefix}-pick-info`}>{lang(`${ids.length} selected`, `${ids.length} zimechaguliwa`)}</strong>
      <Row>
        <FilterSelect
          id={`${idPrefix}-assign`}
          label={lang('Add to group', 'Weka kwenye kundi')}
          options={groupOptions(lang('Add to group…', 'Weka kwenye kundi…'))}
          value={groupId.value}
          onChange={(next) => (groupId.value = next)}
        />
        <Button onClick={() => directory.assign(groupId.value)}>{lang('Add', 'Weka')}</Button>
        <Button icon={Trash2} onClick={() => directory.trash(ids)}>
          {lang('Trash', 'Hamishia Tupioni')}
        </Button>
        <Button onClick={() => (directory.picked.value = new Set())}>{lang('Clear', 'Ondoa')}</Button>
      </Row>
    </div>
  );
}

/** The company's address book, paged, searched and counted by the server. */
export function ContactDirectory({ directory, idPrefix = 'vcd', onOpen, onMessage }: ContactDirectoryProps) {
  // Reading the signal here makes the component render again when the view changes. The view keeps
  // an offset while the pager counts pages from 1: offset 50 is 50 / 25 + 1 = page 3, and choosing
  // page 3 sets (3 - 1) * 25 = 50.
  const view = directory.view.value;
  // Until counts have arrived the label stands alone. A count of 0 is still shown, which is why
  // the test is for `undefined`.
  const chip = (value: DirectoryFilter, label: string) => {
    const count = directory.counts.value?.[value];
    return { value, label: count === undefined ? label : `${label} (${count})` };
  };

  return (
    <div class="card record-list">
      <Toolbar>
        <SearchBox
          placeholder={lang('Search name, phone or email', 'Tafuta jina, simu au barua pepe')}
          value={directory.typed.value}
          onInput={(text) => (directory.typed.value = text)}
          onSearch={directory.search}
        />
        <IconButton icon={RotateCw} label={lang('Refresh', 'Onyesha upya')} onClick={directory.reload} />
        <Segmented
          label={lang('Show', 'Onyesha')}
          options={[chip('all', lang('All', 'Zote')), chip('ungrouped', lang('Ungrouped', 'Bila kundi'))]}
          value={view.filter}
          onChange={(filter) => directory.show({ filter })}
        />
        <FilterSelect
          id={`${idPrefix}-group`}
          label={lang('Group filter', 'Chuja kwa kundi')}
          options={groupOptions(lang('Any group', 'Kundi lolote'))}
          value={view.groupId}
          onChange={(groupId) => directory.show({ groupId })}
        />
      </Toolbar>
      <Loaded resource={directory.page} failed={lang('Could not load the contacts.', 'Imeshindwa kupakia anwani.')}>
        {({ contacts, total = 0 }) => (
          <>
            <Table
              cards
              id={`${idPrefix}-body`}
              label={lang('Contacts', 'Anwani')}
              rows={contacts}
              rowKey={(contact) => contact.contactId}
              columns={contactColumns()}
              selection={directory.picked}
              empty={emptyText(view)}
              onRowClick={onOpen}
              rowActions={(contact) => [
                onMessage && { label: WORDS.send(), icon: Send, run: () => onMessage(contact) },
                {
                  label: lang('Trash', 'Hamishia Tupioni'),
                  icon: Trash2,
                  danger: true,
                  // Trashes this row alone, whatever else is ticked.
                  run: () => directory.trash([contact.contactId]),
                },
              ]}
            />
            <Pager
              total={total}
              page={view.offset / PAGE_SIZE + 1}
              pageSize={PAGE_SIZE}
              onPage={(page) => directory.show({ offset: (page - 1) * PAGE_SIZE })}
            />
          </>
        )}
      </Loaded>
      <PickedBar directory={directory} idPrefix={idPrefix} />
    </div>
  );
}
