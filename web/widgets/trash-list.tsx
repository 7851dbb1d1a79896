import { ArchiveRestore, Trash2 } from 'lucide-preact';
import { trashDaysLeft } from '#contract/trash-days.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { dataOf, type Loadable } from '#ui/feedback/loaded.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { badgeColumn, dateColumn } from '#ui/table/columns.tsx';
import { RecordList, type RecordListProps } from '#ui/table/record-list.tsx';

const WARN_FROM_DAYS = 3;

/** Each sends its request, reports the outcome and reloads, as `runRequest` does. */
interface TrashWork<Entry> {
  restore: (entry: Entry) => unknown;
  /** Left out where nothing may be deleted for good by hand. The list asks first. */
  purge?: (entry: Entry) => unknown;
  /** Adds tick boxes. Each answers whether it worked, and the rows are then unticked. */
  ticked?: Record<'restore' | 'purge', (entries: Entry[]) => Promise<boolean>>;
  /** Adds a button that empties the trash. */
  purgeAll?: () => unknown;
}

interface TrashWords<Entry> {
  restore?: string;
  purge?: string;
  purgeQuestion?: string | ((entries: Entry[]) => string);
  purgeAll?: string;
  purgeAllQuestion?: string;
  timeLeft?: (days: number) => BadgeLook;
}

type ListProps<Entry> = Omit<RecordListProps<Entry>, 'source' | 'heading' | 'rowActions' | 'bulkActions' | 'actions'>;

interface TrashListProps<Entry> extends ListProps<Entry>, TrashWork<Entry> {
  source: Loadable<readonly Entry[]>;
  /** For one of several lists on a screen, which then goes without a search. */
  title?: string;
  description?: string;
  deletedAt: (entry: Entry) => string | undefined;
  deletedBy?: (entry: Entry) => string | undefined;
  /** How long entries are kept. Adds a column of the time left. */
  keptDays?: number;
  /** For a member who may look, but neither restore nor delete. */
  readOnly?: boolean;
  /** In place of the usual words. */
  words?: TrashWords<Entry>;
}

function timeLeft(days: number) {
  const label = lang(counted(days, 'day'), `siku ${days}`);
  return { label, tone: days <= WARN_FROM_DAYS ? 'warning' : 'neutral' } as const;
}

function confirmPurge(okText: string, question: string | undefined): Promise<boolean> {
  const usual = lang('Delete forever? This cannot be undone.', 'Futa kabisa? Hatua hii haiwezi kutenduliwa.');
  return vxConfirm(question ?? usual, { danger: true, okText });
}

function entryActions<Entry>(
  entries: Entry[],
  words: TrashWords<Entry>,
  restore: () => unknown,
  purge?: () => unknown,
) {
  const { purgeQuestion, purge: purgeLabel = lang('Delete forever', 'Futa kabisa') } = words;
  const question = () => (typeof purgeQuestion === 'function' ? purgeQuestion(entries) : purgeQuestion);
  return [
    { label: words.restore ?? WORDS.restore(), icon: ArchiveRestore, run: restore },
    purge && {
      label: purgeLabel,
      icon: Trash2,
      danger: true,
      run: async () => (await confirmPurge(purgeLabel, question())) && purge(),
    },
  ];
}

/** What was deleted, when and by whom, with the ways to restore it or to delete it for good. */
export function TrashList<Entry>(props: TrashListProps<Entry>) {
  const {
    title,
    description,
    deletedAt,
    deletedBy,
    keptDays,
    restore,
    purge,
    ticked,
    purgeAll,
    readOnly = false,
    words = {},
    ...list
  } = props;

  const heading = (
    <div>
      <h2>{title}</h2>
      {description && <p class="muted">{description}</p>}
    </div>
  );
  const purgeAllLabel = words.purgeAll ?? lang('Empty trash', 'Safisha Tupio');
  const purgeAllButton = purgeAll && !readOnly && Boolean(dataOf(list.source)?.length) && (
    <Button
      icon={Trash2}
      onClick={async () => (await confirmPurge(purgeAllLabel, words.purgeAllQuestion)) && purgeAll()}
    >
      {purgeAllLabel}
    </Button>
  );

  return (
    <RecordList<Entry>
      failed={lang('Could not load the trash.', 'Imeshindwa kupakia Tupio.')}
      empty={lang('Trash is empty.', 'Tupio ni tupu.')}
      {...(title && { label: title, search: false, heading })}
      emptyAction={false}
      {...list}
      actions={purgeAllButton}
      columns={[
        ...list.columns,
        dateColumn(lang('Deleted', 'Ilifutwa'), deletedAt, { detail: deletedBy }),
        keptDays !== undefined &&
          badgeColumn(lang('Time left', 'Muda uliobaki'), (entry) => {
            const since = deletedAt(entry);
            return (words.timeLeft ?? timeLeft)(since ? trashDaysLeft(since, keptDays) : keptDays);
          }),
      ]}
      rowActions={(entry) =>
        readOnly ? [] : entryActions([entry], words, () => restore(entry), purge && (() => purge(entry)))
      }
      bulkActions={
        ticked &&
        ((entries, untick) =>
          entryActions(
            entries,
            words,
            async () => (await ticked.restore(entries)) && untick(),
            async () => (await ticked.purge(entries)) && untick(),
          ))
      }
    />
  );
}
