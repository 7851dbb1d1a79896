/*
 * Shows a list in a dialog with a filter box, where choosing a row or the add button closes the
 * dialog and then runs what belongs to it. The rows come from a loadable source and are filtered
 * here, unless the caller gives a search of its own. The typed text is the only state, and it
 * starts out empty with each opened sheet.
 */
import { Plus, Settings } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { holdsTyped } from '#contract/search-text.ts';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { type Loadable, Loaded } from '#ui/feedback/loaded.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';

/**
 * Limits how many rows are drawn, not how many are searched: of 500 rows the first 200 show, yet
 * typing can still find the 450th.
 */
const MOST_ROWS = 200;

export interface SheetRow {
  title: string;
  detail?: string;
  leading?: ComponentChildren;
  trailing?: ComponentChildren;
  /** Searched besides the title and the detail. */
  keywords?: string;
  selected?: boolean;
  /** Runs once the sheet has closed. */
  choose?: () => unknown;
}

interface ListSheetProps {
  title: string;
  source: Loadable<readonly SheetRow[]>;
  empty: string;
  placeholder?: string;
  /** In place of looking for the text in the rows. */
  find?: (query: string) => readonly SheetRow[];
  /** Leads on to a form. */
  add?: Action | false;
  /** Names a gear beside the title, which does the same. */
  gear?: string;
}

/**
 * The parts are joined into one text, so a query is held against title, detail and keywords at
 * once.
 */
const holding = (rows: readonly SheetRow[], query: string) =>
  rows.filter(({ title, detail = '', keywords = '' }) => holdsTyped(`${title} ${detail} ${keywords}`, query));

function ListSheet({
  title,
  source,
  empty,
  placeholder,
  find,
  add,
  gear,
  close,
}: ListSheetProps & { close: () => void }) {
  const [typed, setTyped] = useState('');
  // A caller's `find` gets this trimmed, lower-case form too, so it must compare without regard to
  // case.
  const query = typed.trim().toLowerCase();
  // Closing goes first, so that a dialog opened by `run` does not come up while this one is still
  // open.
  const afterClosing = (run: () => unknown) => () => {
    close();
    run();
  };

  function list(rows: readonly SheetRow[]) {
    // With `find` an empty source does not end the matter, since the results may come from
    // elsewhere, so the search box stays.
    if (!find && rows.length === 0) return <EmptyState compact>{empty}</EmptyState>;
    // `find` is also called with an empty query, and its answer is shown uncut. The caller decides
    // what to show at first and how much.
    const shown = find ? find(query) : holding(rows, query).slice(0, MOST_ROWS);
    return (
      <Stack gap="small">
        <SearchBox value={typed} onInput={setTyped} placeholder={placeholder ?? lang('Filter…', 'Chuja…')} />
        {query && shown.length === 0 && (
          <EmptyState compact>{lang('No matches.', 'Hakuna kilichopatikana.')}</EmptyState>
        )}
        <ItemList>
          {shown.map((row) => (
            <Item {...row} onClick={row.choose && afterClosing(row.choose)} />
          ))}
        </ItemList>
      </Stack>
    );
  }

  const footer = (
    <>
      <CancelButton>{WORDS.close()}</CancelButton>
      {add && (
        <Button variant="primary" icon={Plus} onClick={afterClosing(add.run)}>
          {add.label}
        </Button>
      )}
    </>
  );
  // The gear needs `add` as well, because it runs the same action. A `gear` alone shows nothing.
  return (
    <Dialog
      title={title}
      footer={footer}
      actions={add && gear && <IconButton icon={Settings} label={gear} onClick={afterClosing(add.run)} />}
    >
      <Loaded resource={source}>{list}</Loaded>
    </Dialog>
  );
}

/** A dialog that lists things under a filter box, and records nothing. */
export function openListSheet(sheet: ListSheetProps): void {
  void openDialog((close) => <ListSheet {...sheet} close={close} />);
}
