/*
 * Lists the trashed farm records with a type filter, and lets those who may keep records restore
 * or purge them. Rows come from `entries`, derived from the farm store, so a change made by an
 * action shows up in the list again through that store. The actions live in a module that is
 * fetched on demand and run through `withFarms`. `TrashList` puts the first question before a
 * purge, and the action itself then asks a second time.
 */
import { Sparkles } from 'lucide-preact';
import type { FarmList } from '#contract/farming/manage/farm-records.ts';
import { type TrashEntry, trashOf } from '#contract/farming/manage/farm-trash.ts';
import { TRASH_DAYS } from '#contract/trash-days.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { WORDS } from '#ui/common-words.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { TrashList } from '#widgets/trash-list.tsx';
import { mayKeepRecords } from '../../oversight/rights.ts';
import { farmBlob, farmStore } from '../../store/farm-store.ts';
import { withFarms } from '../open.ts';

const groups = vocabulary<FarmList>({
  farms: ['Farms', 'Mashamba'],
  plots: ['Plots', 'Vitalu'],
  subPlots: ['Subplots', 'Vitalu vidogo'],
  activities: ['Activities', 'Shughuli'],
  vibarua: ['Workers', 'Wafanyakazi'],
  plants: ['Plants', 'Mazao'],
  revenues: ['Sales', 'Mauzo'],
  expenses: ['Expenses', 'Matumizi'],
});

/**
 * Used in the English purge question; the Swahili one does not name the kind. Being a full
 * `Record`, it must gain an entry whenever `FarmList` does.
 */
const SINGULAR: Record<FarmList, string> = {
  farms: 'farm',
  plots: 'plot',
  subPlots: 'subplot',
  activities: 'activity',
  vibarua: 'kibarua',
  plants: 'plant',
  revenues: 'sale',
  expenses: 'expense',
};

/**
 * Depends on `farmStore`, so the entries are worked out again from the blob after the records
 * change.
 */
const entries = joined([farmStore], () => trashOf(farmBlob()));
/**
 * Loads the module at the first action. Later calls get the same module, as the import is cached.
 */
const actions = () => import('./trash-actions.ts');

/**
 * The lists name their records in different fields, so the first one that is filled in wins. `||`
 * also passes over empty strings: a sale with nothing but a buyer shows the buyer, and a record
 * with none of these shows its id, such as "#42".
 */
function labelOf(record: { id: string; name?: string; action?: string; description?: string; buyer?: string }) {
  return record.name || record.action || record.description || record.buyer || `#${record.id}`;
}

/**
 * Offers only the types that are present, in the order they first occur, each with its count: two
 * plots and one farm give "Plots (2)" and "Farms (1)". Before the entries have loaded there are no
 * options.
 */
function groupOptions() {
  return [...Map.groupBy(entries.data ?? [], ({ list }) => list)].map(([list, { length }]) => ({
    value: list,
    label: `${groups.label(list)} (${length})`,
  }));
}

/**
 * Without the right to keep records the list is read-only. The retention period passed on as
 * `keptDays` comes from the shared `TRASH_DAYS`, and each row is dated by its own `deletedAt`.
 */
export function View() {
  const promise = lang(
    'When you delete something, it lands here so you can restore it within 30 days.',
    'Unachofuta huja hapa, ili uweze kukirejesha ndani ya siku 30.',
  );
  return (
    <Screen title={WORDS.trash()}>
      <TrashList<TrashEntry>
        source={entries}
        rowKey={({ record }) => record.id}
        columns={[
          textColumn(WORDS.name(), ({ record }) => labelOf(record), { strong: true }),
          textColumn(WORDS.type(), ({ list }) => groups.label(list)),
        ]}
        filters={[
          {
            label: WORDS.type(),
            all: lang('All types', 'Aina zote'),
            options: groupOptions(),
            value: (row) => row.list,
          },
        ]}
        deletedAt={({ record }) => record.deletedAt}
        keptDays={TRASH_DAYS}
        empty={
          <EmptyState icon={Sparkles} title={lang('Trash is empty', 'Tupio ni tupu')}>
            {promise}
          </EmptyState>
        }
        readOnly={!mayKeepRecords()}
        restore={({ record }) => withFarms(actions(), (trash) => trash.restoreFromTrash(record.id))}
        purge={({ record }) => withFarms(actions(), (trash) => trash.deleteForever(record.id))}
        purgeAll={() => withFarms(actions(), (trash) => trash.emptyTrash())}
        words={{
          // The question names the kind of the first entry it is given, and says "item" if there
          // is none.
          purgeQuestion: ([entry]) =>
            lang(
              `Permanently delete this ${entry ? SINGULAR[entry.list] : 'item'}? This cannot be undone.`,
              'Futa kabisa? Hatua hii haiwezi kutenduliwa.',
            ),
          purgeAll: lang('Empty Trash', 'Safisha Tupio'),
          purgeAllQuestion: lang(
            'Empty Trash and permanently delete EVERYTHING in it? This cannot be undone.',
            'Safisha Tupio na ufute kabisa KILA KITU kilichomo? Hatua hii haiwezi kutenduliwa.',
          ),
          timeLeft: (days) => ({ label: lang(`auto-purge in ${days}d`, `siku ${days} zimebaki`) }),
        }}
      />
    </Screen>
  );
}
