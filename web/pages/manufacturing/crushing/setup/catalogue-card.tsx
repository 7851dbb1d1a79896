/*
 * Provides the card for one list of the quarry's setup, and the shared ways to read and save the
 * settings. An edit is passed around as a Change, which settingsStore.patch applies. Forms use
 * submitChange, which hands back a text on failure, while buttons and switches use saveChange,
 * which leaves messages to runRequest.
 */
import { Plus } from 'lucide-preact';
import type { CrushingSettings } from '#contract/manufacturing/crushing/settings.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult, messageOr } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import type { OptionalItems } from '#ui/present.ts';
import type { Column } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { settingsStore } from '../frame/quarry.ts';

/**
 * Works from the settings it is given, not from those on the screen, so that an edit made
 * elsewhere in the meantime is kept. It returns only the fields to replace; a list among them must
 * be returned whole.
 */
export type Change = (stored: CrushingSettings) => Partial<CrushingSettings>;

/**
 * A function and not a constant, so that the text is in the language in use when the save fails.
 */
const notSaved = () => messageOr(lang('Could not save.', 'Imeshindikana kuhifadhi.'));

export const nameTaken = () => lang('Another one has this name.', 'Jina hili tayari linatumika.');

/** For a form's `record`: one of the quarry's lists as it now stands. */
export const readList =
  <Entry,>(listOf: (stored: CrushingSettings) => Entry[] | null | undefined) =>
  async () =>
    mapResult(await settingsStore.resource.reload({ quietly: true }), (stored) => listOf(stored) ?? []);

/** For a form, which stays open with this text when the save fails. */
export async function submitChange(change: Change) {
  const saved = await settingsStore.patch(change);
  return saved.ok ? saved : failureText(saved, notSaved());
}

/**
 * The patch sits inside a function, so nothing is sent until runRequest calls it. That leaves room
 * for a `confirm` text to be answered first.
 */
export const saveChange = (change: Change, words: { success?: string; confirm?: string } = {}) =>
  runRequest({ ...words, request: () => settingsStore.patch(change), failure: notSaved() });

interface CatalogueProps<Entry> {
  title: string;
  /** As it stands in a sentence. */
  noun: string;
  entries: readonly Entry[];
  columns: Column<Entry>[];
  /** Opens the form, for a new entry when given none. */
  edit: (entry?: Entry) => unknown;
  /**
   * Gives the change that removes the entry. It should filter the stored list that the Change
   * receives, not `entries`, which may be older.
   */
  without: (entry: Entry) => Change;
  /**
   * Extra row actions, placed between Edit and Delete. It may return nothing for an entry that has
   * none.
   */
  moreActions?: (entry: Entry) => OptionalItems<Action>;
}

/** One of the quarry's lists, with its Add, Edit and Delete. */
export function CatalogueCard<Entry extends { id: string }>(props: CatalogueProps<Entry>) {
  const { title, noun, entries, columns, edit, without, moreActions } = props;
  // The noun goes into both sentences as it is, so the caller passes it in the current language.
  const confirm = lang(`Remove this ${noun}? This cannot be undone.`, `Ondoa ${noun}? Hatua hii haiwezi kutenduliwa.`);
  // `edit` is wrapped so that the click event does not reach it as an entry, which would open the
  // form for an existing one.
  const add = (
    <Button size="small" icon={Plus} onClick={() => edit()}>
      {WORDS.add()} {noun}
    </Button>
  );
  return (
    <Card flush title={title} actions={add}>
      <Table<Entry>
        cards
        label={title}
        rows={entries}
        rowKey={({ id }) => id}
        columns={columns}
        empty={lang('None yet.', 'Bado hakuna.')}
        rowActions={(entry) => [
          { label: WORDS.edit(), run: () => edit(entry) },
          ...(moreActions?.(entry) ?? []),
          { label: WORDS.delete(), danger: true, run: () => saveChange(without(entry), { confirm }) },
        ]}
      />
    </Card>
  );
}
