/*
 * Draws the guests of the selected event as counters above a table that can be filtered, searched
 * and acted on. The filter signals are shared: the counters read them directly, while the table
 * hands them to the record list together with their tests. Search is done here over prepared
 * texts, not by the list itself. Bulk actions are loaded when one is used, and the page's own
 * loading must find the event before its guests.
 */
import { Download, MessageCircle } from 'lucide-preact';
import { useEffect, useMemo } from 'preact/hooks';
import { sumBy } from '#contract/money.ts';
import { addedIn } from '#contract/solvane/added-window.ts';
import { type Guest, isFamily, paidOf, pledgeOf } from '#contract/solvane/guest.ts';
import { forEachInSlices } from '#core/in-slices.ts';
import { lang, language } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { eventList, selectedEventId, workspace } from '../event-data.ts';
import { eventView, type InEvent } from '../frame/event-view.tsx';
import { guestSearch, phoneSpellings, type Searchable, searchable, searchTest } from '../frame/tab-search.tsx';
import { EVENT_WORDS, groupOptions, statusGroups, TAB_NAMES } from '../words.ts';
import { editGuest, guestActions, guestColumns } from './guest-columns.tsx';
import { exportMenu } from './guest-export.ts';
import { addedChoice, addedWindows, groupChoice, hasStatus, inGroup, statusChoice } from './guest-filters.ts';

/**
 * A repeated import gives back the module already loaded, so calling this for every action costs
 * nothing more.
 */
const bulk = () => import('./bulk-actions.tsx');

/**
 * Keyed by the guest object itself: a guest that arrives as a new object gets a new text, and the
 * old text can be freed with the old object. A guest changed in place would keep its former text.
 */
const searchTexts = new WeakMap<Guest, Searchable>();

/**
 * Makes the text at the first request and keeps it, whether the request comes from the preparation
 * or from a search. A missing email adds nothing, where it would otherwise be searchable as "null"
 * or "undefined".
 */
function searchTextOf(guest: Guest): Searchable {
  let text = searchTexts.get(guest);
  if (!text) {
    text = searchable(`${guest.fullName} ${phoneSpellings(guest.phone)} ${guest.email ?? ''}`);
    searchTexts.set(guest, text);
  }
  return text;
}

/** They follow the filters but not the search. The family has its own count, unless its group is chosen. */
function Counters({ workspace }: InEvent) {
  const [group, status] = [groupChoice.value, statusChoice.value];
  // A chosen group replaces the family rule, so choosing the family's group counts the family.
  // Status and window then narrow the result. The paid card counts once more within this
  // selection, so it shows 0 while the status filter is "unpaid".
  const counted = workspace.guests
    .filter((guest) => (group ? inGroup(guest, group) : !isFamily(guest)) && hasStatus(guest, status))
    .filter(addedIn(addedChoice.value));
  return (
    <KpiStrip compact>
      <KpiCard label={TAB_NAMES.guests()} value={formatNumber(counted.length)} />
      <KpiCard label={EVENT_WORDS.pledged()} value={formatMoney(sumBy(counted, pledgeOf))} />
      <KpiCard label={EVENT_WORDS.collected()} value={formatMoney(sumBy(counted, paidOf))} />
      <KpiCard
        label={statusGroups.label('paid')}
        value={formatNumber(counted.filter((guest) => hasStatus(guest, 'paid')).length)}
      />
    </KpiStrip>
  );
}

function GuestTable({ workspace }: InEvent) {
  // The language is a dependency although the function does not take it: without it, the columns
  // would stay as they were built before a switch of language.
  const columns = useMemo(() => guestColumns(workspace), [workspace, language.value]);
  // Keeps the same function from one keystroke to the next, until the workspace changes.
  const rowActions = useMemo(() => (guest: Guest) => guestActions(workspace, guest), [workspace]);
  // Prepared ahead, so that the first keystroke is as quick as the next.
  useEffect(() => forEachInSlices(workspace.guests, searchTextOf), [workspace.guests]);
  // Built once for a render and then asked about one guest after another, so the search text is
  // not taken apart again for every row.
  const matches = searchTest(guestSearch.value);
  // This test has its window bound already, unlike those for status and group, which take the
  // chosen value as their second argument. It is made anew at each render, so it follows the
  // choice.
  const isInWindow = addedIn(addedChoice.value);
  const applyMinimum = lang('Set the committee minimum', 'Weka kima cha chini');
  return (
    <RecordList<Guest>
      source={workspace.guests}
      rowKey={(guest) => guest.id}
      columns={columns}
      search={false}
      filter={guestSearch.value ? (guest) => matches(searchTextOf(guest)) : undefined}
      filterKey={guestSearch.value}
      filters={[
        {
          label: WORDS.status(),
          all: EVENT_WORDS.allGuests(),
          options: statusGroups.options(),
          chosen: statusChoice,
          matches: hasStatus,
        },
        {
          label: EVENT_WORDS.group(),
          all: EVENT_WORDS.allGroups(),
          options: groupOptions(workspace.event),
          chosen: groupChoice,
          matches: inGroup,
        },
        {
          label: lang('Added', 'Waliosajiliwa'),
          all: lang('All time', 'Muda wote'),
          options: addedWindows.options(),
          chosen: addedChoice,
          matches: isInWindow,
        },
      ]}
      empty={lang(
        'No guests yet. Add one, or import your list.',
        'Bado hakuna waalikwa. Ongeza mmoja, au ingiza orodha yako.',
      )}
      selectAllLabel={lang('Select all listed guests', 'Chagua waalikwa wote walioonyeshwa')}
      onRowClick={editGuest}
      rowActions={rowActions}
      moreActions={(listed) => [
        {
          label: lang('Whole group', 'Kundi zima'),
          actions: [
            { label: applyMinimum, run: async () => (await bulk()).applyMinimumToGroup(workspace, listed) },
            {
              label: lang('Move the unpledged', 'Hamisha wasioahidi'),
              // The action ends once the move has been started: the import is awaited, but the
              // result of the move is dropped.
              run: async () => void (await bulk()).moveUnpledged(workspace),
            },
          ],
        },
        { label: 'Excel', icon: Download, actions: exportMenu(workspace, listed) },
      ]}
      bulkActions={(picked, untick) => [
        {
          label: applyMinimum,
          // The ticks are cleared only when the call answers with something truthy. Otherwise the
          // picked guests stay ticked for another try.
          run: async () => (await (await bulk()).applyMinimumToPicked(workspace, picked)) && untick(),
        },
        {
          label: lang('Move to group', 'Hamishia kundi'),
          // This action does not wait for the move to end, so the move itself is given the means
          // to clear the ticks.
          run: async () => void (await bulk()).movePicked(workspace, picked, untick),
        },
      ]}
    />
  );
}

function GuestList(props: InEvent) {
  return (
    <Screen
      title={TAB_NAMES.guests()}
      mainAction={{
        label: lang('Add guest', 'Mwalikwa mpya'),
        run: () => runPageAction('new-guest'),
      }}
      moreActions={[
        { label: EVENT_WORDS.sendReport(), icon: MessageCircle, run: () => runPageAction('wa-report') },
        {
          label: lang('Copy report', 'Nakili ripoti'),
          // Where forDialog gives back no module, nothing is opened.
          run: async () => (await forDialog(import('../sharing/share-report.tsx')))?.showShareReport('copy'),
        },
        { label: lang('New group', 'Kundi jipya'), run: () => runPageAction('new-group') },
        { label: WORDS.import(), run: () => runPageAction('import-guests') },
      ]}
    >
      <Counters {...props} />
      <GuestTable {...props} />
    </Screen>
  );
}

/**
 * The order matters: the selection is looked at only after the event list has loaded. Without a
 * selected event the workspace is not loaded at all. The selection is peeked at, so no
 * subscription arises from it.
 */
export async function load(): Promise<void> {
  await eventList.load();
  if (selectedEventId.peek()) await workspace.load();
}

export const View = eventView(GuestList);
