import { useSignal } from '@preact/signals';
import { ACTION_WORDS, COFFEE_ACTION_WORDS } from '#contract/manufacturing/action-words.ts';
import type { ManufacturingAction } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import { type Joined, joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import { actionList, actionsOf } from '#features/manufacturing-records/action-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { ActionList } from '../corrections/correctable-list.tsx';
import { plantMode } from '../frame/plant-mode.ts';
import { detailLine } from './action-words.ts';
import { actorName, feed, feedWithCancelled, recordTitle, typeLabel } from './feed.ts';

const lists = new Map<string, Joined<ManufacturingAction[]>>();

/** Every record of one type, newest first, however old. */
function allOf(type: string, withCancelled: boolean): Joined<ManufacturingAction[]> {
  const key = `${type}:${withCancelled}`;
  const known = lists.get(key);
  if (known) return known;
  const records = withCancelled ? actionList({ type, includeVoided: '1' }) : actionsOf(type);
  const list = joined([records], () => records.data?.toReversed() ?? []);
  lists.set(key, list);
  return list;
}

/** Those that the mode can have, and those of the latest records. */
function typeOptions() {
  const mode = plantMode.value?.id;
  const isOfMode = (type: string) => !type.startsWith('crushing-') || mode === 'crushing-minerals';
  const types = new Set([
    ...Object.keys(ACTION_WORDS).filter(isOfMode),
    ...(mode === 'coffee' ? Object.keys(COFFEE_ACTION_WORDS) : []),
    ...(feedWithCancelled.data ?? feed.data ?? []).map(({ actionType }) => actionType),
  ]);
  const options = [...types].map((value) => ({ value, label: typeLabel(value) }));
  return options.toSorted((one, other) => one.label.localeCompare(other.label));
}

export function View() {
  const showsCancelled = useSignal(false);
  const type = useSignal('');
  const latest = showsCancelled.value ? feedWithCancelled : feed;
  const source = type.value ? allOf(type.value, showsCancelled.value) : latest;
  useFresh(source);
  return (
    <Screen
      title={lang('Actions', 'Matukio')}
      description={
        type.value
          ? lang('All records of this type.', 'Rekodi zote za aina hii.')
          : lang('The latest 500 records.', 'Rekodi 500 za karibuni.')
      }
    >
      <ActionList
        source={source}
        empty={lang('No activity yet.', 'Bado hakuna historia.')}
        controls={
          <CheckboxField
            id="mfActionsShowVoided"
            label={lang('Show cancelled', 'Onyesha zilizofutwa')}
            field={showsCancelled}
          />
        }
        // The source holds the chosen type alone, so the list has nothing left to narrow.
        filters={[{ label: WORDS.type(), all: lang('All types', 'Aina zote'), options: typeOptions(), chosen: type }]}
        columns={[
          textColumn<ManufacturingAction>(lang('Record', 'Rekodi'), recordTitle, { strong: true, detail: detailLine }),
          badgeColumn(WORDS.type(), ({ actionType }) => ({ label: typeLabel(actionType) })),
          textColumn(lang('By', 'Na'), ({ actorUserId }) => actorName(actorUserId)),
          dateColumn(WORDS.date(), ({ createdAt }) => createdAt, { withTime: true }),
        ]}
      />
    </Screen>
  );
}
