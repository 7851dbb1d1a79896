import { useSignal } from '@preact/signals';
import type { ManufacturingAction } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { ActionList } from '../corrections/correctable-list.tsx';
import { detailLine } from './action-words.ts';
import { actorName, feed, feedWithCancelled, recordTitle, typeLabel } from './feed.ts';

export function View() {
  const showsCancelled = useSignal(false);
  const source = showsCancelled.value ? feedWithCancelled : feed;
  const types = new Set(source.data?.map(({ actionType }) => actionType));
  useFresh(source);
  return (
    <Screen title={lang('Actions', 'Matukio')} description={lang('The latest 500 records.', 'Rekodi 500 za karibuni.')}>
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
        filters={[
          {
            label: WORDS.type(),
            all: lang('All types', 'Aina zote'),
            options: [...types].map((value) => ({ value, label: typeLabel(value) })),
            value: ({ actionType }) => actionType,
          },
        ]}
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
