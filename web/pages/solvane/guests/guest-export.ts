/*
 * Turns a selection of guests into an Excel workbook and builds the menu entries that offer such
 * selections. All the downloads go through one function, which sorts the guests, lays them out in
 * rows and hands the workbook on for delivery. The menu entries differ in their test and in the
 * part they give to the file name. Filters and language come from shared signals, read when the
 * menu is built or the export runs.
 */
import { today } from '#contract/calendar-day.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { addedIn } from '#contract/solvane/added-window.ts';
import { cardCutsFromSettings, contributionCardType } from '#contract/solvane/card-rule.ts';
import { owedBy } from '#contract/solvane/event-totals.ts';
import { byRankAndName, type Guest, guestAudienceTest, paidOf, pledgeOf, slugOf } from '#contract/solvane/guest.ts';
import { IMPORT_HEADERS } from '#contract/solvane/import-sample.ts';
import { dotted } from '#core/dotted.ts';
import { lang, language } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { withWorkspace, type Workspace } from '../event-data.ts';
import { guestSearch } from '../frame/tab-search.tsx';
import { audiences, EVENT_WORDS, groupNamer, groupOptions, statusGroups, statusLabel, TAB_NAMES } from '../words.ts';
import { addedChoice, addedWindows, groupChoice, inGroup, statusChoice } from './guest-filters.ts';

/** The first six columns are those of the import, so that a list can be edited and brought back. */
async function exportGuests({ event }: Workspace, guests: readonly Guest[], slug: string): Promise<void> {
  const groupName = groupNamer(event);
  // Cells and headings are matched by position alone: six under the import's headings, then
  // balance, status and email. Moving a cell means moving its heading too. Sorting makes a copy,
  // so the guests shared through the workspace keep their order.
  const rows = guests
    .toSorted(byRankAndName(language.value))
    .map((guest) => [
      guest.fullName,
      formatPhone(guest.phone),
      pledgeOf(guest),
      paidOf(guest),
      groupName(guest),
      guest.notes,
      owedBy(guest),
      statusLabel(guest),
      guest.email,
    ]);
  const headers = [...IMPORT_HEADERS[language.value], WORDS.balance(), WORDS.status(), WORDS.email()];
  // Fetched when an export runs, so that building the menu does not wait for it.
  const { deliverWorkbook } = await import('../sharing/deliver-file.ts');
  await deliverWorkbook(`solvane-waalikwa-${slug}-${today()}.xlsx`, [
    { name: TAB_NAMES.guests(), rows: [headers, ...rows], autoFilter: true },
  ]);
}

export const exportAllGuests = withWorkspace((workspace) => exportGuests(workspace, workspace.guests, 'wote'));

/**
 * Tells in the label what the visible list holds: its count, then the chosen filters and the
 * search. An unset choice is an empty string and comes through as one, so without filters dotted
 * gets the count and four empty strings.
 */
function viewNote({ event }: Workspace, listed: readonly Guest[]): string {
  const search = guestSearch.value.trim();
  return dotted(
    String(listed.length),
    statusChoice.value && statusGroups.label(statusChoice.value),
    groupChoice.value && groupNamer(event)(groupChoice.value),
    addedChoice.value && addedWindows.label(addedChoice.value),
    search && `“${search}”`,
  );
}

/** Only the first entry follows the list's filters. Every other picks from all the guests. */
export function exportMenu(workspace: Workspace, listed: readonly Guest[]): Action[] {
  const cuts = cardCutsFromSettings(workspace.event.settings);
  // The test runs at the click, over the guests of the workspace the menu was built with. Without
  // a slug of its own the file is named after the label, and so follows the language.
  const entry = (label: string, test: (guest: Guest) => boolean, slug = slugOf(label, '-')): Action => ({
    label,
    run: () => exportGuests(workspace, workspace.guests.filter(test), slug),
  });
  // An empty type stands for no card yet, and its file part becomes "kadi-bado". These slugs are
  // fixed, so they are the same in both languages.
  const card = (label: string, type: string) =>
    entry(label, (guest) => contributionCardType(guest, cuts) === type, `kadi-${type || 'bado'}`);
  // The heading goes on the first action of a group, so an empty group leaves no heading behind.
  const under = (heading: string, actions: Action[]) =>
    actions.map((action, place) => (place === 0 ? { ...action, heading } : action));
  // Window and group go into the file name, while status and search do not. Two views that differ
  // just in those get the same name on the same day.
  const viewSlug = slugOf(`${addedChoice.value || 'wote'} ${groupChoice.value}`, '-');

  return [
    {
      label: dotted(lang('Visible list', 'Orodha iliyoonyeshwa'), viewNote(workspace, listed)),
      run: () => exportGuests(workspace, listed, viewSlug),
    },
    ...under(
      WORDS.status(),
      audiences.options().map(({ value, label }) => entry(label, guestAudienceTest(value))),
    ),
    ...under(
      EVENT_WORDS.group(),
      groupOptions(workspace.event).map(({ value, label }) => entry(label, (guest) => inGroup(guest, value))),
    ),
    ...under(lang('Cards', 'Kadi'), [
      card(lang('Double card holders', 'Wenye kadi Double'), 'double'),
      card(lang('Single card holders', 'Wenye kadi Single'), 'single'),
      card(lang('No card yet', 'Bado hawana kadi'), ''),
    ]),
    ...under(
      WORDS.date(),
      addedWindows
        .options()
        .map(({ value, label }) => entry(`${lang('Added', 'Waliosajiliwa')} ${label.toLowerCase()}`, addedIn(value))),
    ),
  ];
}
