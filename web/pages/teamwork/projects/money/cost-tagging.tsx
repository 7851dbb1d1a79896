/*
 * Opens a dialog that lists cost entries and moves the ticked ones to another project, or takes
 * their tag away. The set of ticked ids is created with the dialog and shared by the table, which
 * changes it, and the submit step, which sends it. A new search fetches a new list and empties the
 * set, so a move covers only rows from the list on screen. UNTAGGED stands for "no project" on
 * both sides, as the list to read and as the target.
 */
import { type Signal, signal, useSignal } from '@preact/signals';
import { type CostEntry, UNTAGGED } from '#contract/teamwork/project.ts';
import { lang } from '#core/language.ts';
import { useResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { dateColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { figureColumn } from '../project-columns.tsx';
import { openProject, projects } from '../project-data.ts';
import { refusedAs } from '../project-forms.tsx';

/**
 * Upper bound on the entries asked for in one request. The count line below the table tells the
 * user when more exist.
 */
const MOST_ENTRIES = 200;

/**
 * Falls back to the id itself when the project is not in the loaded list, so the text is not left
 * without a name.
 */
const nameOf = (projectId: string) =>
  projects.value.find((project) => project.projectId === projectId)?.name ?? projectId;

/**
 * The search is tested first because an empty result then says nothing about the project as a
 * whole. Only without a search does it mean that no cost is tagged, or that none is left untagged.
 */
function emptyText(projectId: string, search: string): string {
  if (search) return lang('No cost entry matches that search.', 'Hakuna gharama inayolingana na utafutaji huo.');
  return projectId === UNTAGGED
    ? lang('Every cost entry already carries a project.', 'Kila gharama tayari ina mradi.')
    : lang('No cost has been tagged to this project yet.', 'Bado hakuna gharama iliyowekwa kwenye mradi huu.');
}

/**
 * Describes how much of the result is on screen and, when it is cut short, how to reach the rest.
 */
function countText(shown: number, total: number): string {
  const narrow = lang(
    ' Search to narrow the list — only what is shown can be selected.',
    ' Tafuta ili kupunguza orodha — zinazoonekana tu ndizo huchaguliwa.',
  );
  // The advice is added only when rows are held back: 200 of 350 gets it, while 12 of 12 shows
  // just the count.
  return lang(`Showing ${shown} of ${total}.`, `Inaonyesha ${shown} kati ya ${total}.`) + (total > shown ? narrow : '');
}

/**
 * A missing count is treated as 0 and gives the "nothing changed" text. A count of 1 reads "1
 * entry moved" and 3 reads "3 entries moved".
 */
function movedText(count = 0): string {
  if (count === 0)
    return lang(
      'Those entries already carried that tag — nothing changed.',
      'Maingizo hayo yalikuwa huko tayari — hakuna kilichobadilika.',
    );
  return lang(
    `${count} ${count === 1 ? 'entry' : 'entries'} moved. The actual cost will reflect it on refresh.`,
    `Maingizo ${count} yamehamishwa. Gharama halisi itafuata.`,
  );
}

/**
 * The searchable table of the dialog. It writes the user's choice into the signal it was given and
 * does not submit anything itself.
 */
function Entries({ projectId, ticked }: { projectId: string; ticked: Signal<ReadonlySet<string>> }) {
  // Two signals keep typing apart from searching: this one follows the text in the box, the next
  // changes only when a search is carried out, so a keystroke alone sends no request.
  const typed = useSignal('');
  const search = useSignal('');
  // An empty search becomes undefined, so that no search term is asked for instead of an empty
  // one.
  const query = { projectId, limit: MOST_ENTRIES, search: search.value || undefined };
  // The request is repeated when the search changes. The project id is not a dependency, because
  // it stays fixed for as long as the dialog is open.
  const found = useResource(() => companyData.call('GET /teamwork/projects/cost-entries', { query }), [search.value]);
  function searchFor(text: string) {
    search.value = text;
    // Ticks from the previous list are dropped, as their rows may no longer be visible and would
    // otherwise still be moved on submit.
    ticked.value = new Set();
  }
  // Selection works on journal entry ids, the same ids that the submit step sends, so a row stands
  // for a whole journal entry.
  return (
    <>
      <SearchBox
        id="pmCostSearch"
        value={typed.value}
        onInput={(text) => (typed.value = text)}
        onSearch={searchFor}
        placeholder={lang('supplier, site, reference, account', 'msambazaji, eneo, kumbukumbu, akaunti')}
      />
      <Loaded
        resource={found}
        loading={<Text tone="neutral">{lang('Reading the ledger…', 'Inasoma leja…')}</Text>}
        failed={lang('Could not read the cost entries', 'Imeshindwa kusoma gharama')}
      >
        {({ entries, total }) => (
          <>
            <div style={{ maxHeight: '44vh', overflow: 'auto' }}>
              <Table<CostEntry>
                cards
                rows={entries}
                rowKey={(entry) => entry.journalEntryId}
                selection={ticked}
                selectAllLabel={lang('Select all shown', 'Chagua zote zinazoonekana')}
                empty={emptyText(projectId, search.value)}
                columns={[
                  dateColumn(WORDS.date(), (entry) => entry.postedAt),
                  textColumn(WORDS.description(), (entry) => entry.narration || entry.journalEntryNumber, {
                    phone: 'title',
                    // An entry with three lines shows that all three move together, since the tag
                    // is set per entry. A single line needs no remark.
                    detail: ({ lineCount }) =>
                      lineCount > 1
                        ? lang(`${lineCount} lines move together`, `Mistari ${lineCount} huhama pamoja`)
                        : '',
                  }),
                  textColumn(WORDS.account(), (entry) => `${entry.accountCode} ${shownAccountName(entry.accountName)}`),
                  figureColumn(WORDS.amount(), (entry) => entry.amount),
                  textColumn(
                    lang('Tagged to', 'Mradi'),
                    (entry) => (entry.projectId ? nameOf(entry.projectId) : lang('untagged', 'bila mradi')),
                    { phone: 'hidden' },
                  ),
                ]}
              />
            </div>
            <Text size="small" tone="neutral">
              {countText(entries.length, total)}
            </Text>
          </>
        )}
      </Loaded>
    </>
  );
}

/** Lists a project's cost, or with `UNTAGGED` the cost that carries none, and moves what is ticked. */
export function costTagModal(projectId: string): void {
  // Created outside the dialog body so that the submit step can read it too. It starts as a fresh
  // set for each opening, so no tick carries over from an earlier dialog.
  const ticked = signal<ReadonlySet<string>>(new Set());
  // The target starts as the open project, or as UNTAGGED when none is open. From the list of
  // untagged cost, that makes moving entries into the open project the default.
  void openFormDialog({
    title:
      projectId === UNTAGGED
        ? lang('Cost carrying no project', 'Gharama zisizo na mradi')
        : lang('Cost tagged to ', 'Gharama za ') + nameOf(projectId),
    size: 'wide',
    columns: 1,
    submitLabel: lang('Move selected', 'Hamisha zilizochaguliwa'),
    initial: { target: openProject.value?.projectId ?? UNTAGGED },
    // The ticks are not among the form's fields, so they are handed to the dialog separately as a
    // plain array.
    choice: () => [...ticked.value],
    submit({ target }) {
      // Without a tick the message is returned and no request is made.
      if (ticked.value.size === 0)
        return lang('Select at least one entry to move.', 'Chagua angalau ingizo moja la kuhamisha.');
      // The set is copied into an array for the request body, and the UNTAGGED choice is
      // translated to null, which is how the request expresses removal of the tag.
      const body = { journalEntryIds: [...ticked.value], projectId: target === UNTAGGED ? null : target };
      return companyData.call('POST /teamwork/projects/cost-entries/retag', { body });
    },
    // The message uses the count in the reply and not the number of ticks, so it can report that
    // nothing changed.
    success: ({ journalEntriesMatched }) => movedText(journalEntriesMatched),
    failure: refusedAs(lang('Could not move those entries', 'Imeshindwa kuhamisha maingizo hayo')),
    // The full project list is offered as a target, followed by the choice to remove the tag.
    body: ({ fields }) => (
      <>
        <Entries projectId={projectId} ticked={ticked} />
        <SelectField<string>
          id="pmCostTarget"
          field={fields.target}
          label={lang('Move the selected entries to', 'Hamishia maingizo yaliyochaguliwa kwenye')}
          options={[
            ...projects.value.map((project) => ({ value: project.projectId, label: project.name })),
            { value: UNTAGGED, label: lang('— Remove the tag (back to untagged) —', '— Ondoa mradi —') },
          ]}
        />
      </>
    ),
  });
}
